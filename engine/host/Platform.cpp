/*
 * Opens links and keeps the clipboard; when headless, addresses are only recorded and copied text
 * stays in ownClipboard. The lists and that text are shared without a lock, so calls must not
 * overlap. allowAppOf() has to come before the openUrl() that needs it.
 */
#include "engine/host/Platform.h"

#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/host/Window.h"

#include <SDL.h>

#include <algorithm>

namespace engine::platform {

namespace {
std::vector<std::string> openedSchemes{"https://", "http://", "mailto:"};
std::vector<std::string> opened;
std::string ownClipboard;
} // namespace

bool openUrl(const std::string& url) {
    const std::string lower = lowerCase(url);
    if (std::none_of(openedSchemes.begin(), openedSchemes.end(), [&](const std::string& s) { return lower.starts_with(s); })) {
        logError("[openUrl] \"%s\" is neither web nor mail nor a known app", url.c_str());
        return false;
    }
    log("Opening %s", url.c_str());
    // Noted before the attempt, so openedUrls() also holds addresses that SDL then fails to open.
    opened.push_back(url);
    return Window::isHeadless() || SDL_OpenURL(url.c_str()) == 0;
}

void allowAppOf(const std::string& link) {
    const size_t colon = link.find("://");
    if (colon == std::string::npos || colon == 0) return;
    const std::string scheme = lowerCase(link.substr(0, colon + 3));
    if (std::find(openedSchemes.begin(), openedSchemes.end(), scheme) == openedSchemes.end()) openedSchemes.push_back(scheme);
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
    // SDL allocated this text, so SDL must free it.
    SDL_free(text);
    return copy;
}

} // namespace engine::platform
