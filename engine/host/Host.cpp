#include "engine/host/Host.h"

#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/files/Files.h"
#include "engine/host/Alerts.h"
#include "engine/host/JavaMachine.h"
#include "engine/host/Mixer.h"
#include "engine/host/Window.h"
#include "engine/scene/Stage.h"

#include <malloc.h>
#include <sys/mman.h>
#include <unistd.h>

#include <algorithm>
#include <cstdlib>
#include <filesystem>

namespace engine {

namespace {

LaunchOptions options;

// What comes after a frame that took long begins all the same where it should: a fade is over in a third of a second.
constexpr double longestStep = 0.1;

// Pictures are decoded one after another. Left to itself the C library takes fresh memory from the system for each, small
// page by small page, and gives it back, which costs more than the decoding.
void keepMemory() {
    constexpr int largest = 32 << 20, pageSize = 4096; // as much as the library allows
    mallopt(M_MMAP_THRESHOLD, largest);
    mallopt(M_TRIM_THRESHOLD, 4 * largest);
    // Nothing is taken yet, but what will be comes in large pages.
    void* rooms[2];
    for (void*& room : rooms) {
        room = std::aligned_alloc(pageSize, largest - 4 * pageSize);
        madvise(room, largest - 4 * pageSize, MADV_HUGEPAGE);
    }
    for (void* room : rooms) std::free(room);
}

bool setUpFolders() {
    // The build puts the data beside the program.
    if (options.data.empty()) options.data = (std::filesystem::read_symlink("/proc/self/exe").parent_path() / "data").string();
    Files& files = Files::get();
    if (!std::filesystem::is_directory(options.data)) {
        logError("[launch] there is no folder \"%s\"", options.data.c_str());
        return false;
    }
    files.setPackageFolder(options.data);
    const std::string home = options.home.empty() ? files.writableFolder() : options.home + "/";
    std::error_code error;
    std::filesystem::create_directories(home, error);
    if (!error && access(home.c_str(), W_OK) != 0) error.assign(errno, std::generic_category());
    if (error) {
        logError("[launch] nothing can be kept in \"%s\": %s", home.c_str(), error.message().c_str());
        return false;
    }
    files.setWritableFolder(home);
    files.setDocumentsFolder(home + "documents");
    return true;
}

} // namespace

const LaunchOptions& LaunchOptions::get() { return options; }

Host::Host(const LaunchOptions& asked, const Creator& create) {
    options = asked;
    keepMemory();
    if (options.headless) Window::setHeadless(true);
    Window::findDisplay();
    if (Window::isHeadless() && !options.headless) {
        log("No display here: drawing into memory for a moment. --picture FILE keeps the last frame.");
        options.headless = true;
    }
    if (options.seed) seedRandom(options.seed);
    if (!setUpFolders()) return;
    const bool inFrames = options.headless && !options.threads;
    if (inFrames) Mixer::get().followFrames();
    options.device.push_back(inFrames ? "callbacks=frames" : "callbacks=threads");
    if (!java::start({.properties = options.device})) return;

    stage_ = std::make_unique<Stage>();
    application_ = create();
    launched_ = application_ && application_->onLaunched();
    if (launched_) application_->onActive();
}

Host::~Host() {
    if (!stage_) return;
    if (launched_) application_->onLeaving();
    java::stop();
    if (launched_) application_->onDestroying();
    application_ = nullptr;
    stage_ = nullptr;
    Window::close();
}

bool Host::frame(double seconds, bool draw) {
    Window* window = Window::current();
    if (window && !window->pump(application_.get())) return false;
    java::frame(seconds);
    Mixer::get().frame(seconds);
    Alerts::get().frame();
    application_->onFrame(static_cast<float>(seconds));
    stage_->advance(std::min(seconds, longestStep));
    if (draw) stage_->draw();
    releaseDeferred();
    return !stage_->hasEnded();
}

} // namespace engine
