/*
 * Logs an error's title and text, then shows them in a blocking SDL box unless the window is
 * headless.
 */
#include "engine/host/MessageBox.h"

#include "engine/core/Log.h"
#include "engine/host/Window.h"

#include <SDL.h>

namespace engine {

void showMessageBox(const std::string& text, const std::string& title) {
    logError("%s %s", title.c_str(), text.c_str());
    if (!Window::isHeadless()) SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, title.c_str(), text.c_str(), nullptr);
}

} // namespace engine
