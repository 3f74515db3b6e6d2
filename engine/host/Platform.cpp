#include "engine/host/Platform.h"

#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/host/Window.h"

#include <SDL.h>

#include <algorithm>

namespace engine::platform {

namespace {
constexpr std::string_view openedSchemes[] = {"https://", "http://", "mailto:"};
std::vector<std::string> opened;
std::string ownClipboard;
} // namespace

bool openUrl(const std::string& url) {
    const std::string lower = lowerCase(url);
    if (std::none_of(std::begin(openedSchemes), std::end(openedSchemes), [&](std::string_view s) { return lower.starts_with(s); })) {
        logError("[openUrl] \"%s\" is neither web nor mail", url.c_str());
        return false;
    }
    log("Opening %s", url.c_str());
    opened.push_back(url);
    return Window::isHeadless() || SDL_OpenURL(url.c_str()) == 0;
}

const std::vector<std::string>& openedUrls() { return opened; }

void copyToClipboard(const std::string& text) {
    if (!Window::isHeadless() && SDL_SetClipboardText(text.c_str()) == 0) return;
    ownClipboard = text;
    log("Copied: %s", text.c_str());
}

std::string clipboardText() {
    if (Window::isHeadless()) return ownClipboard;
    char* text = SDL_GetClipboardText();
    const std::string copy = text ? text : "";
    SDL_free(text);
    return copy;
}

} // namespace engine::platform
