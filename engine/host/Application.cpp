#include "engine/host/Application.h"

#include <cstdlib>
#include <iterator>
#include <string_view>

namespace engine {

namespace {
// In the order of Language.
constexpr std::string_view codes[] = {"en", "zh", "fr", "it", "de", "es", "nl", "ru", "ko", "ja",
                                      "hu", "pt", "ar", "no", "pl", "tr", "uk", "ro", "bg"};
}

std::string Application::currentLanguageCode() const {
    // A Norwegian's locale may name either of the two written forms.
    const char* locale = std::getenv("LANG");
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
