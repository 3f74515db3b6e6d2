#pragma once

#include "engine/host/Launcher.h"

#include <memory>

namespace engine {

class Stage;

// An application's life on this machine, from its launch to its end, a frame at a time. One for a process: Java starts only once.
class Host {
public:
    using Creator = std::function<std::unique_ptr<Application>()>;

    Host(const LaunchOptions& options, const Creator& create);
    ~Host();

    bool isLaunched() const { return launched_; }
    Application& application() { return *application_; }

    // False once the window is closed or the game has ended. What was drawn waits for Window::show.
    bool frame(double seconds, bool draw = true);

private:
    std::unique_ptr<Stage> stage_;
    std::unique_ptr<Application> application_;
    bool launched_ = false;
};

} // namespace engine
