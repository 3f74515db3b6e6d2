/*
 * Cleans text for the tools' fields and puts nodes and short messages over the current scene. The
 * filters take the whole text and return a new one, and the stricter ones are chains: unwanted
 * bytes are dropped first, then the case is changed, which also turns spaces into "_". The scene
 * helpers look up the current scene at each call and do nothing if there is none.
 */
#include "corvel/toolkit/HTEditHelper.h"

#include "corvel/game/BGameManager.h"
#include "corvel/scenes/BSceneManager.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Easing.h"
#include "engine/actions/Instants.h"
#include "engine/core/Text.h"
#include "engine/scene/Stage.h"
#include "engine/ui/Text.h"

namespace {

// Null while there is no scene manager or no scene; callers must check.
BScene* currentScene() {
    const BSceneManager* scenes = BGameManager::getInstance()->getSceneManager();
    return scenes ? scenes->getCurrentScene() : nullptr;
}

// Plain comparisons don't depend on the locale. The bytes of a non-ASCII UTF-8 letter fail them
// all, so the case filters leave such a letter as it is and keepWords drops it.
bool isUpper(char c) { return c >= 'A' && c <= 'Z'; }
bool isLower(char c) { return c >= 'a' && c <= 'z'; }
bool isLetter(char c) { return isUpper(c) || isLower(c); }

// Letters, joiners as "_", and whatever else is named.
std::string keepWords(std::string text, std::string_view others = {}) {
    // Joiners must be replaced before the erasing, which would otherwise drop them. "a-b c!1"
    // gives "a_b_c", or "a_b_c1" if digits are named in others.
    std::ranges::replace_if(text, [](char c) { return c == ' ' || c == '-'; }, '_');
    std::erase_if(text, [&](char c) { return !isLetter(c) && c != '_' && others.find(c) == std::string_view::npos; });
    return text;
}

std::string keepDigitsAndDots(std::string text) {
    // checkIsDigit counts the dot as a digit, so dots stay: "1a.2" becomes "1.2".
    std::erase_if(text, std::not_fn(HTEditHelper::checkIsDigit));
    return text;
}

constexpr std::string_view digits = "0123456789", digitsAndDot = "0123456789.";

} // namespace

std::string HTEditHelper::filterSpaceString(const std::string& text) {
    std::string filtered = text;
    std::ranges::replace_if(filtered, checkIsSpace, '_');
    return filtered;
}

std::string HTEditHelper::filterLowerCaseString(const std::string& text) {
    std::string filtered = filterSpaceString(text);
    for (char& c : filtered)
        if (isUpper(c)) c += 'a' - 'A';
    return filtered;
}

std::string HTEditHelper::filterUpperCaseString(const std::string& text) {
    std::string filtered = filterSpaceString(text);
    for (char& c : filtered)
        if (isLower(c)) c -= 'a' - 'A';
    return filtered;
}

std::string HTEditHelper::filterLowerAlphabetic(const std::string& text) { return filterLowerCaseString(keepWords(text)); }
std::string HTEditHelper::filterUpperAlphabetic(const std::string& text) { return filterUpperCaseString(keepWords(text)); }
std::string HTEditHelper::filterLowerAlphabeticDigit(const std::string& text) { return filterLowerCaseString(keepWords(text, digits)); }
std::string HTEditHelper::filterUpperAlphabeticDigit(const std::string& text) { return filterUpperCaseString(keepWords(text, digits)); }

std::string HTEditHelper::filterFileName(const std::string& text) {
    // All before the first letter is cut, so "12-My File.TXT" becomes "my_file.txt". A text
    // without letters becomes empty.
    return filterLowerCaseString(keepWords({std::ranges::find_if(text, isLetter), text.end()}, digitsAndDot));
}

// Takes off one leading zero per call: "05" becomes "5", and a lone "0" becomes empty.
std::string HTEditHelper::filterIntString(const std::string& text) { return keepDigitsAndDots(text.substr(text.starts_with('0') ? 1 : 0)); }

// The sign is read from the original text because keepDigitsAndDots drops every "-". "-1.2.3"
// becomes "-1.23", and a lone "-" stays, so that a negative number can be begun.
std::string HTEditHelper::filterFloatString(const std::string& text) { return (text.starts_with('-') ? "-" : "") + filterDotString(keepDigitsAndDots(text)); }

std::string HTEditHelper::filterDotString(const std::string& text) {
    std::string filtered;
    bool dotted = false;
    // The exchange is reached only by dots and returns the old flag: the first dot finds false and
    // is kept, later ones find true and are skipped.
    for (const char c : text)
        if (!checkIsDot(c) || !std::exchange(dotted, true)) filtered += c;
    return filtered;
}

std::vector<std::string> HTEditHelper::splitByDelimiter(const std::string& text, char delimiter) {
    std::vector<std::string> pieces = engine::split(text, delimiter);
    // Relies on engine::split giving at least one piece. Only one empty end piece goes: "a,b,"
    // gives "a", "b", but "a,," still gives "a" and an empty piece.
    if (pieces.back().empty()) pieces.pop_back();
    return pieces;
}

engine::Size HTEditHelper::designSize() { return engine::Stage::get().screen().getDesignSize(); }

void HTEditHelper::addOverScene(engine::RefPtr<engine::Node> node, int localZ) {
    if (BScene* scene = currentScene()) scene->addToTopNode(std::move(node), localZ);
}

void HTEditHelper::createPopUpMessage(const std::string& text, float seconds, const engine::Vec2& anchor) {
    BScene* scene = currentScene();
    if (!scene) return;
    const auto message = engine::Text::create(text, "Helvetica", 30);
    // One fraction serves text and scene, so a message narrower than the scene stays wholly inside
    // it, even at 0.98.
    message->setAnchorPoint(anchor);
    message->setPosition(scene->getContentSize().width * anchor.x, scene->getContentSize().height * anchor.y);
    scene->addToTopNode(message, 1000);
    // The shares add up to the given time: of 0.7 seconds the text stands for 0.245 and fades for
    // 0.455, then removes itself.
    message->runAction(engine::sequence(engine::delay(0.35f * seconds), engine::eased({engine::Ease::PowerOut, 0.5}, engine::fadeOut(0.65f * seconds)),
                                        engine::removeSelf()));
}
