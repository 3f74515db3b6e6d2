#include "engine/host/Application.h"

#include "engine/host/Launcher.h"
#include "engine/input/EventDispatcher.h"
#include "engine/scene/Stage.h"

#include <cstdlib>
#include <iterator>
#include <string_view>
#include <utility>

namespace engine {

namespace {
// In the order of Language.
constexpr std::string_view codes[] = {"en", "zh", "fr", "it", "de", "es", "nl", "ru", "ko", "ja",
                                      "hu", "pt", "ar", "no", "pl", "tr", "uk", "ro", "bg"};
}

void Application::goToBackground() {
    if (std::exchange(inBackground_, true)) return;
    onLosingFocus();
    onToBackground();
    Stage::get().events().dispatchCustomEvent("event_come_to_background");
}

void Application::comeToForeground() {
    if (!std::exchange(inBackground_, false)) return;
    onToForeground();
    Stage::get().events().dispatchCustomEvent("event_come_to_foreground");
    onActive();
}

std::string Application::currentLanguageCode() const {
    // A Norwegian's locale may name either of the two written forms.
    const char* locale = std::getenv("LANG");
    for (const std::string& setting : LaunchOptions::get().device)
        if (setting.starts_with("language=")) locale = setting.c_str() + setting.find('=') + 1;
    const std::string_view code = std::string_view(locale ? locale : "en").substr(0, 2);
    if (code == "nb" || code == "nn") return "no";
    for (const auto known : codes)
        if (code == known) return std::string(code);
    return "en";
}

Language Application::currentLanguage() const {
    const std::string code = currentLanguageCode();
    for (size_t i = 0; i < std::size(codes); ++i)
        if (code == codes[i]) return static_cast<Language>(i);
    return Language::English;
}

} // namespace engine
