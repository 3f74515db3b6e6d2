/*
 * Reads the command line, starts the application in a Host and runs its frames until it ends. Each
 * option writes into the shared options through its own small function; play() and the Host work
 * from the result. With a window, frames follow the real clock, while a headless run advances by a
 * fixed step and waits only while the application loads.
 */
#include "engine/host/Launcher.h"

#include "engine/core/Text.h"
#include "engine/host/Host.h"
#include "engine/host/TouchScript.h"
#include "engine/host/Window.h"
#include "engine/scene/Stage.h"

#include <chrono>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <thread>

namespace engine {

namespace {

LaunchOptions options;

// One a line, for "play --help" reads them here.
std::vector<LaunchOption> known = {
    {"--data", "DIR", "play the data in this folder instead of the sample", [](const std::string& v) { options.data = v; }},
    {"--home", "DIR", "keep what the game writes in this folder", [](const std::string& v) { options.home = v; }},
    {"--size", "WxH", "size of the window, 1280x591 by default", [](const std::string& v) {
         // A value that doesn't split into exactly two sides, such as "1280", leaves the size as
         // it was.
         const auto sides = split(v, 'x');
         if (sides.size() == 2) options.window = {static_cast<float>(toInt(sides[0], 1280)), static_cast<float>(toInt(sides[1], 591))};
     }},
    {"--device", "NAME=VALUE", "say what the phone is like; see app/java/corvel/desktop/Setting.java", [](const std::string& v) { options.device.push_back(v); }},
    {"--headless", "", "draw into memory, as fast as possible, in steps of 1/60 s", [](const std::string&) { options.headless = true; }},
    {"--threads", "", "with --headless: let answers and sound come on threads of their own, as on a phone", [](const std::string&) { options.threads = true; }},
    {"--frames", "N", "leave after so many frames", [](const std::string& v) { options.frames = toInt(v); }},
    {"--picture", "FILE", "write the last frame as a PNG", [](const std::string& v) { options.picture = v; }},
    {"--touches", "FILE", "play touches and keys from a file; engine/host/TouchScript.h tells how", [](const std::string& v) { options.touches = v; }},
    {"--seed", "N", "make chance repeatable", [](const std::string& v) { options.seed = static_cast<unsigned>(toInt(v)); }},
};

void printHelp() {
    std::printf("Options:\n");
    for (const LaunchOption& option : known)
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
        // The first option of that name wins, which lets a program's own options stand in for
        // those listed above.
        const auto option = std::find_if(std::begin(known), std::end(known), [&](const LaunchOption& o) { return o.name == argument; });
        // An option that needs a value can't be the last argument. Whatever follows it is taken as
        // the value, even if it begins with "--".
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

// Whoever closes the terminal leaves the game as one does who closes its window.
void leaveWithTerminal() {
    // signal() returns the earlier handler. If the hangup was being ignored, as under nohup, that
    // is put back and the game outlives its terminal.
    if (std::signal(SIGHUP, [](int) { std::raise(SIGTERM); }) == SIG_IGN) std::signal(SIGHUP, SIG_IGN);
}

// A run without a display counts neither frames nor a script's time while the application loads, for a minute at most.
// False when it is told to end.
bool sitOutLoading(Host& host) {
    const double interval = Stage::get().frameInterval();
    // The minute is added up from frame intervals, about 3600 rounds at 1/60 s; the time that the
    // frames themselves take isn't counted.
    for (double waited = 0; waited < 60 && host.application().isLoading(); waited += interval) {
        if (!host.frame(interval, false)) return false;
        std::this_thread::sleep_for(std::chrono::duration<double>(interval));
    }
    return true;
}

void play(Host& host, TouchScript& script) {
    using Clock = std::chrono::steady_clock;
    const bool headless = LaunchOptions::get().headless;
    // A headless run has no window to close, so it stops after 600 frames unless told otherwise,
    // which is 10 s of game time at 1/60 s. With a window, 0 means no limit, as frame starts at 1
    // and doesn't match it.
    const int frames = headless && options.frames == 0 ? 600 : options.frames;
    const Stage& stage = Stage::get();
    auto last = Clock::now();
    for (int frame = 1;; ++frame) {
        // Asked before each frame but the first, so loading that begins later is sat out as well.
        const bool ended = headless && frame > 1 && !sitOutLoading(host);
        const auto now = Clock::now();
        const double seconds = headless ? stage.frameInterval() : std::chrono::duration<double>(now - last).count();
        last = now;
        // The script goes first, so its touches and keys are there for the frame that follows.
        script.play(seconds, host.application());
        // After an end during loading, host.frame() isn't called again, but the picture is still
        // written below.
        const bool isLast = ended || !host.frame(seconds) || frame == frames;

        Window* window = Window::current();
        if (isLast && window && !options.picture.empty()) window->capture().save(options.picture);
        if (window) window->show();
        if (isLast) break;
        // Sleeps until a time reckoned from the start of the frame, so work counts towards the
        // interval: 5 ms of 16.7 leave 11.7 to sleep. A frame that took longer is followed at once
        // by the next.
        if (!headless) std::this_thread::sleep_until(last + std::chrono::duration_cast<Clock::duration>(std::chrono::duration<double>(stage.frameInterval())));
    }
}

} // namespace

// Returns 0 after a game or --help, 1 if the application didn't launch, and 2 for a bad option or
// a script that can't be loaded. Both of the latter are found out before the Host is made.
int launch(int argc, char** argv, const std::function<std::unique_ptr<Application>()>& create, const std::vector<LaunchOption>& ownOptions) {
    // Put in front, so that they are found first and head the list in --help.
    known.insert(known.begin(), ownOptions.begin(), ownOptions.end());
    int exitCode = 0;
    if (!parse(argc, argv, exitCode)) return exitCode;
    TouchScript script;
    if (!options.touches.empty() && !script.load(options.touches)) return 2;

    leaveWithTerminal();
    Host host(options, create);
    if (!host.isLaunched()) return 1;
    play(host, script);
    return 0;
}

} // namespace engine
