#pragma once

#include "engine/scene/Node.h"

#include <string>
#include <vector>

// What text fields make of what is typed, byte by byte. Letters and digits are those of ASCII.
class HTEditHelper {
public:
    // Spaces become "_"; the rest stays.
    static std::string filterSpaceString(const std::string& text);
    static std::string filterLowerCaseString(const std::string& text);
    static std::string filterUpperCaseString(const std::string& text);
    // Spaces, "-" and "_" become "_"; what the name doesn't say is dropped.
    static std::string filterLowerAlphabetic(const std::string& text);
    static std::string filterUpperAlphabetic(const std::string& text);
    static std::string filterLowerAlphabeticDigit(const std::string& text);
    static std::string filterUpperAlphabeticDigit(const std::string& text);
    // From its first letter on, in lower case, with digits and dots.
    static std::string filterFileName(const std::string& text);
    // What may be typed on the way to a number; it needn't be one yet.
    static std::string filterIntString(const std::string& text);
    static std::string filterFloatString(const std::string& text);
    // Keeps the first dot only.
    static std::string filterDotString(const std::string& text);

    static bool checkIsDigit(char character) { return (character >= '0' && character <= '9') || checkIsDot(character); }
    static bool checkIsDot(char character) { return checkSymbol(character, '.'); }
    static bool checkIsSpace(char character) { return checkSymbol(character, ' '); }
    static bool checkSymbol(char character, char symbol) { return character == symbol; }

    // Empty pieces count, but for one at the end.
    static std::vector<std::string> splitByDelimiter(const std::string& text, char delimiter);

    // --- What the tools' widgets share
    static constexpr engine::Color3 grey{166, 166, 166};
    static engine::Size designSize();
    // From a size for a design width of 1200.
    static float scaledFontSize(float size) { return designSize().width / 1200 * size; }
    // Nothing without a scene.
    static void addOverScene(engine::RefPtr<engine::Node> node, int localZ);
    // A word that fades over the current scene. The anchor is a point of the text and of the scene.
    static void createPopUpMessage(const std::string& text, float seconds, const engine::Vec2& anchor);
};
