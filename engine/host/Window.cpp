#include "engine/host/Window.h"

#include "engine/core/Log.h"
#include "engine/host/KeyMap.h"
#include "engine/input/EventDispatcher.h"
#include "engine/input/TextInput.h"
#include "engine/render/Gl.h"
#include "engine/scene/Stage.h"

#include <SDL.h>

#include <cstdlib>
#include <string_view>

namespace engine {

namespace {
// Numbers under which the mouse's fingers reach the dispatcher; real fingers have their own.
constexpr long mouseFinger = -1, pinchFinger = -2;
bool headless = false;
} // namespace

void Window::setHeadless(bool h) { headless = h; }

bool Window::isHeadless() { return headless || (!std::getenv("DISPLAY") && !std::getenv("WAYLAND_DISPLAY")); }

void Window::findDisplay() {
    if (isHeadless()) return;
    // Where no display answers, the library may make do with drawing into memory itself.
    const bool found = SDL_InitSubSystem(SDL_INIT_VIDEO) == 0;
    const std::string_view driver = found ? SDL_GetCurrentVideoDriver() : "";
    headless = !found || driver == "offscreen" || driver == "dummy";
    if (found) SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

Window* Window::create(const std::string& title, const Size& size, float zoom, const GlAttributes& a) {
    if (isHeadless()) SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) {
        logError("[Window::create] %s", SDL_GetError());
        return nullptr;
    }
    const struct { SDL_GLattr name; int value; } attributes[] = {
        {SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES}, {SDL_GL_CONTEXT_MAJOR_VERSION, 2}, {SDL_GL_CONTEXT_MINOR_VERSION, 0},
        {SDL_GL_RED_SIZE, a.red}, {SDL_GL_GREEN_SIZE, a.green}, {SDL_GL_BLUE_SIZE, a.blue}, {SDL_GL_ALPHA_SIZE, a.alpha},
        {SDL_GL_DEPTH_SIZE, a.depth}, {SDL_GL_STENCIL_SIZE, a.stencil},
    };
    for (const auto& attribute : attributes) SDL_GL_SetAttribute(attribute.name, attribute.value);

    std::unique_ptr<Window> window(new Window);
    const int width = static_cast<int>(size.width * zoom), height = static_cast<int>(size.height * zoom);
    window->window_ = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height,
                                       SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
    if (window->window_) window->context_ = SDL_GL_CreateContext(window->window_);
    if (!window->context_) {
        logError("[Window::create] %s", SDL_GetError());
        return nullptr;
    }
    SDL_GL_SetSwapInterval(1);
    SDL_StopTextInput();
    TextInput::setKeyboard([](bool shown) { shown ? SDL_StartTextInput() : SDL_StopTextInput(); });
    current_ = std::move(window);
    current_->followSize();
    return current_.get();
}

Window::~Window() {
    if (context_) SDL_GL_DeleteContext(context_);
    if (window_) SDL_DestroyWindow(window_);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

void Window::followSize() {
    int width = 0, height = 0;
    SDL_GL_GetDrawableSize(window_, &width, &height);
    Stage::get().screen().setFrameSize({static_cast<float>(width), static_cast<float>(height)});
}

void Window::setFrameSize(const Size& pixels) {
    SDL_SetWindowSize(window_, static_cast<int>(pixels.width), static_cast<int>(pixels.height));
    followSize();
}

bool Window::pump(Application* application) {
    Stage& stage = Stage::get();
    EventDispatcher& events = stage.events();
    int windowWidth = 1, windowHeight = 1;
    SDL_GetWindowSize(window_, &windowWidth, &windowHeight);
    const Size frame = stage.screen().getFrameSize();
    const auto fromWindow = [&](int x, int y) {
        return stage.screen().toDesign({x * frame.width / windowWidth, y * frame.height / windowHeight});
    };

    SDL_Event e;
    while (SDL_PollEvent(&e)) {
        switch (e.type) {
        case SDL_QUIT: return false;

        case SDL_MOUSEBUTTONDOWN:
        case SDL_MOUSEBUTTONUP: {
            const bool down = e.type == SDL_MOUSEBUTTONDOWN;
            const Vec2 place = fromWindow(e.button.x, e.button.y);
            const TouchPhase phase = down ? TouchPhase::Began : TouchPhase::Ended;
            if (e.button.button == SDL_BUTTON_LEFT) events.touch(phase, mouseFinger, place);
            if (e.button.button == SDL_BUTTON_RIGHT) {
                // The first finger is under the mouse and takes hold there; the second mirrors it at the middle of the screen.
                if (down) events.touch(phase, mouseFinger, place);
                events.touch(phase, pinchFinger, stage.screen().getDesignSize().toVec() - place);
                if (!down) events.touch(phase, mouseFinger, place);
                pinching_ = down;
            }
            MouseEvent mouse;
            mouse.kind = down ? MouseEvent::Kind::Down : MouseEvent::Kind::Up;
            mouse.button = e.button.button == SDL_BUTTON_LEFT ? 0 : e.button.button == SDL_BUTTON_MIDDLE ? 1 : 2;
            mouse.location = place;
            events.dispatchMouse(mouse);
            break;
        }
        case SDL_MOUSEMOTION: {
            const Vec2 place = fromWindow(e.motion.x, e.motion.y);
            events.touch(TouchPhase::Moved, mouseFinger, place);
            if (pinching_) events.touch(TouchPhase::Moved, pinchFinger, stage.screen().getDesignSize().toVec() - place);
            MouseEvent mouse;
            mouse.location = place;
            events.dispatchMouse(mouse);
            break;
        }
        case SDL_MOUSEWHEEL: {
            MouseEvent mouse;
            mouse.kind = MouseEvent::Kind::Scroll;
            mouse.scroll = {e.wheel.preciseX, e.wheel.preciseY};
            int x = 0, y = 0;
            SDL_GetMouseState(&x, &y);
            mouse.location = fromWindow(x, y);
            events.dispatchMouse(mouse);
            break;
        }

        case SDL_FINGERDOWN:
        case SDL_FINGERMOTION:
        case SDL_FINGERUP: {
            const TouchPhase phase = e.type == SDL_FINGERDOWN ? TouchPhase::Began : e.type == SDL_FINGERUP ? TouchPhase::Ended : TouchPhase::Moved;
            events.touch(phase, static_cast<long>(e.tfinger.fingerId), stage.screen().toDesign({e.tfinger.x * frame.width, e.tfinger.y * frame.height}));
            break;
        }

        case SDL_KEYDOWN:
            if (TextInput::get().key(keyFromSdl(e.key.keysym.sym))) break;
            if (!e.key.repeat) events.dispatchKey(keyFromSdl(e.key.keysym.sym), true);
            break;
        case SDL_KEYUP: events.dispatchKey(keyFromSdl(e.key.keysym.sym), false); break;
        case SDL_TEXTINPUT: TextInput::get().insert(e.text.text); break;

        case SDL_DROPFILE: {
            const std::string path = e.drop.file;
            SDL_free(e.drop.file);
            if (delegate_) delegate_->onFilesDropped({path});
            break;
        }
        case SDL_WINDOWEVENT:
            if (e.window.event == SDL_WINDOWEVENT_SIZE_CHANGED) followSize();
            if (!application) break;
            if (e.window.event == SDL_WINDOWEVENT_SIZE_CHANGED) application->onWindowSizeChanged(e.window.data1, e.window.data2);
            if (e.window.event == SDL_WINDOWEVENT_FOCUS_GAINED) application->onWindowFocus(true);
            if (e.window.event == SDL_WINDOWEVENT_FOCUS_LOST) application->onWindowFocus(false);
            if (e.window.event == SDL_WINDOWEVENT_MINIMIZED) application->goToBackground();
            if (e.window.event == SDL_WINDOWEVENT_RESTORED) application->comeToForeground();
            if (e.window.event == SDL_WINDOWEVENT_ENTER) application->onWindowMouse(true);
            if (e.window.event == SDL_WINDOWEVENT_LEAVE) application->onWindowMouse(false);
            break;
        default: break;
        }
    }
    return true;
}

void Window::show() { SDL_GL_SwapWindow(window_); }

Image Window::capture() const {
    int width = 0, height = 0;
    SDL_GL_GetDrawableSize(window_, &width, &height);
    Image image(width, height);
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, image.pixels());
    image.flipRows();
    for (size_t i = 3; i < size_t(width) * height * 4; i += 4) image.pixels()[i] = 255;
    return image;
}

} // namespace engine
