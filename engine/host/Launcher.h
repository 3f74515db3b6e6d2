#pragma once

#include "engine/core/Geometry.h"
#include "engine/host/Application.h"

#include <functional>
#include <memory>
#include <string>

namespace engine {

// What the command line asked for.
struct LaunchOptions {
    std::string data;        // the app package's folder
    std::string home;        // where the game writes; empty: the user's own folder
    std::string touches;     // a script of touches and keys
    std::string picture;     // a PNG of the last frame
    Size window{1280, 591};
    int frames = 0;          // 0: until the window is closed
    unsigned seed = 0;       // 0: different each time
    bool headless = false;
    bool threads = false;    // headless or not, Java's answers and the sound come on threads of their own
    std::vector<std::string> device; // "name=value" for the phone that Java pretends to be

    static const LaunchOptions& get();
};

// A word of the command line. One that takes a value names it, for the help.
struct LaunchOption {
    std::string_view name, value, help;
    std::function<void(const std::string& value)> set;
};

// Runs an application from the command line to its end and answers the process's exit code. Where none is created, that is 1.
int launch(int argc, char** argv, const std::function<std::unique_ptr<Application>()>& create, const std::vector<LaunchOption>& ownOptions = {});

} // namespace engine
