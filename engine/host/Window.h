#pragma once

#include "engine/core/Geometry.h"
#include "engine/host/Application.h"
#include "engine/render/Image.h"

#include <memory>
#include <string>

struct SDL_Window;

namespace engine {

// The place the game is shown in, with its GL context: a window on a desktop, memory without one.
class Window {
public:
    // Opens the one window there is. The zoom multiplies its size. Null, with a log line, where there is no way to draw.
    static Window* create(const std::string& title, const Size& size, float zoom = 1, const GlAttributes& attributes = {});
    static Window* current() { return current_.get(); }
    // The stage must be gone by then: its textures live in the window's context.
    static void close() { current_ = nullptr; }
    ~Window();

    // Chooses drawing into memory for the windows to come; done by itself where there is no display.
    static void setHeadless(bool headless);
    // Tries the display that the environment names, which may not answer.
    static void findDisplay();
    static bool isHeadless();

    void setDelegate(WindowDelegate* delegate) { delegate_ = delegate; }
    // In pixels; the screen follows.
    void setFrameSize(const Size& pixels);

    // Hands what the player did since the last call to the stage. False when the window was closed.
    bool pump(Application* application);
    void show();
    // What is on the screen, read after drawing and before showing.
    Image capture() const;

private:
    Window() = default;
    void followSize();

    static inline std::unique_ptr<Window> current_;
    SDL_Window* window_ = nullptr;
    void* context_ = nullptr;
    WindowDelegate* delegate_ = nullptr;
    bool pinching_ = false; // with the right button: a second finger mirrors the mouse
};

} // namespace engine
