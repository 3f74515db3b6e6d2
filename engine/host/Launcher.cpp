#include "engine/host/Launcher.h"

#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/core/Text.h"
#include "engine/files/Files.h"
#include "engine/host/JavaMachine.h"
#include "engine/host/Mixer.h"
#include "engine/host/TouchScript.h"
#include "engine/host/Window.h"
#include "engine/scene/Stage.h"

#include <malloc.h>
#include <sys/mman.h>

#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <thread>

namespace engine {

namespace {

LaunchOptions options;

constexpr struct Option {
    std::string_view name, value, help;
    void (*set)(const std::string& value);
} known[] = {
    {"--data", "DIR", "play the data in this folder instead of the sample", [](const std::string& v) { options.data = v; }},
    {"--home", "DIR", "keep what the game writes in this folder", [](const std::string& v) { options.home = v; }},
    {"--size", "WxH", "size of the window, 1280x591 by default", [](const std::string& v) {
         const auto sides = split(v, 'x');
         if (sides.size() == 2) options.window = {static_cast<float>(toInt(sides[0], 1280)), static_cast<float>(toInt(sides[1], 591))};
     }},
    {"--headless", "", "draw into memory, as fast as possible, in steps of 1/60 s", [](const std::string&) { options.headless = true; }},
    {"--frames", "N", "leave after so many frames", [](const std::string& v) { options.frames = toInt(v); }},
    {"--picture", "FILE", "write the last frame as a PNG", [](const std::string& v) { options.picture = v; }},
    {"--touches", "FILE", "play touches and keys from a file; engine/host/TouchScript.h tells how", [](const std::string& v) { options.touches = v; }},
    {"--seed", "N", "make chance repeatable", [](const std::string& v) { options.seed = static_cast<unsigned>(toInt(v)); }},
};

void printHelp() {
    std::printf("Options:\n");
    for (const Option& option : known)
        std::printf("  %-22s %s\n", (std::string(option.name) + " " + std::string(option.value)).c_str(), std::string(option.help).c_str());
    std::printf("  %-22s %s\n", "--help", "show this list");
}

// False where the program has nothing more to do; then the exit code is set.
bool parse(int argc, char** argv, int& exitCode) {
    for (int i = 1; i < argc; ++i) {
        const std::string_view argument = argv[i];
        if (argument == "--help") {
            printHelp();
            exitCode = 0;
            return false;
        }
        const auto option = std::find_if(std::begin(known), std::end(known), [&](const Option& o) { return o.name == argument; });
        if (option == std::end(known) || (!option->value.empty() && i + 1 >= argc)) {
            std::fprintf(stderr, "Unknown or incomplete option %s\n", argv[i]);
            printHelp();
            exitCode = 2;
            return false;
        }
        option->set(option->value.empty() ? "" : argv[++i]);
    }
    return true;
}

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
    // The build puts the sample data beside the program.
    if (options.data.empty()) options.data = (std::filesystem::read_symlink("/proc/self/exe").parent_path() / "data").string();
    Files& files = Files::get();
    if (!std::filesystem::is_directory(options.data)) {
        logError("[launch] there is no folder \"%s\"", options.data.c_str());
        return false;
    }
    files.setPackageFolder(options.data);
    const std::string home = options.home.empty() ? files.writableFolder() : options.home + "/";
    files.setWritableFolder(home);
    files.setDocumentsFolder(home + "documents");
    return true;
}

void play(Application& application, Stage& stage, TouchScript& script) {
    using Clock = std::chrono::steady_clock;
    auto last = Clock::now();
    for (int frame = 1; !stage.hasEnded(); ++frame) {
        Window* window = Window::current();
        if (window && !window->pump(&application)) break;

        double seconds = stage.frameInterval();
        if (!options.headless) {
            const auto now = Clock::now();
            seconds = std::chrono::duration<double>(now - last).count();
            last = now;
        }
        script.play(seconds, application);
        java::frame(seconds);
        Mixer::get().frame(seconds);
        application.onFrame(static_cast<float>(seconds));
        stage.frame(seconds);

        const bool isLast = frame == options.frames || stage.hasEnded();
        if (isLast && window && !options.picture.empty()) window->capture().save(options.picture);
        if (window) window->show();
        if (isLast) break;
        if (!options.headless) std::this_thread::sleep_until(last + std::chrono::duration_cast<Clock::duration>(std::chrono::duration<double>(stage.frameInterval())));
    }
}

} // namespace

const LaunchOptions& LaunchOptions::get() { return options; }

int launch(int argc, char** argv, const std::function<std::unique_ptr<Application>()>& create) {
    int exitCode = 0;
    if (!parse(argc, argv, exitCode)) return exitCode;

    keepMemory();
    if (options.headless) Window::setHeadless(true);
    Window::findDisplay();
    if (Window::isHeadless() && !options.headless) {
        log("No display here: running headless.");
        options.headless = true;
    }
    if (options.headless && options.frames == 0) options.frames = 600;
    if (options.seed) seedRandom(options.seed);
    TouchScript script;
    if (!setUpFolders() || (!options.touches.empty() && !script.load(options.touches))) return 2;
    if (options.headless) Mixer::get().followFrames();
    java::start({.properties = {options.headless ? "callbacks=frames" : "callbacks=threads"}});

    bool launched = false;
    {
        Stage stage;
        const auto application = create();
        launched = application->onLaunched();
        if (launched) {
            application->onActive();
            play(*application, stage, script);
        }
        java::stop();
        if (launched) application->onDestroying();
    }
    Window::close();
    return launched ? 0 : 1;
}

} // namespace engine
