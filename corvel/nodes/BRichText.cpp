/*
 * Splits a marked-up text into one label per word and places the labels line by line. rebuildParts
 * runs the text through the XML parser, whose callbacks keep the current style in style_ and add
 * the labels to parts_. rebuildText then only moves those labels, so it can run again whenever the
 * width or font size changes. Both need the font and space width that setLabelConfig provides.
 */
#include "corvel/nodes/BRichText.h"

#include "corvel/game/BCommonHelper.h"
#include "corvel/game/BGameManager.h"
#include "corvel/text/BStringManager.h"
#include "engine/core/Log.h"

#include <cmath>

using engine::Label;
using engine::RefPtr;

RefPtr<BRichText> BRichText::createWithLabelConfig(const sLabelConfig& config) {
    auto text = create();
    text->setLabelConfig(config);
    return text;
}

bool BRichText::init() {
    if (!Node::init()) return false;
    setAnchorPoint({0.5f, 0.5f});
    return true;
}

void BRichText::setLabelConfig(const sLabelConfig& config) {
    const BStringManager* strings = BGameManager::getInstance()->getStringManager();
    text_ = strings ? strings->getString(config.stringId) : std::string();
    fontFile_ = BStringManager::getFontPath(config.fontId);
    // Needs the font path set just before, as do the words made next.
    updateSpaceWidth();
    rebuildParts();
}

void BRichText::setString(const std::string& text) {
    if (text == text_) return;
    text_ = text;
    rebuildParts();
    rebuildText();
}

void BRichText::setFontSize(float size) {
    if (std::abs(size - fontSize_) <= 0.01f) return;
    fontSize_ = size;
    for (const auto& word : parts_) {
        engine::TrueTypeFont font = word->getTrueTypeFont();
        font.size = size;
        word->setFont(font);
    }
    // The labels were resized in place, so the gap between them has to be measured again before
    // the layout.
    updateSpaceWidth();
    rebuildText();
}

void BRichText::setContentSize(const engine::Size& size) {
    Node::setContentSize(size);
    rebuildText();
}

void BRichText::setBlendFunc(const engine::BlendFunc& blend) {
    blend_ = blend;
    for (const auto& word : parts_) word->setBlendFunc(blend);
}

// --- Words

RefPtr<Label> BRichText::createWord(const std::string& text) const { return Label::create(text, engine::TrueTypeFont{fontFile_, fontSize_}); }

void BRichText::updateSpaceWidth() {
    if (const auto space = createWord(" ")) spaceWidth_ = space->getContentSize().width;
    else fontFile_.clear(); // one complaint is enough
}

void BRichText::cleanupParts() {
    // Detaches only the words; other children of the node stay.
    for (const auto& word : parts_) word->removeFromParent();
    parts_.clear();
}

void BRichText::rebuildParts() {
    cleanupParts();
    style_ = 0;
    // The added tag gives the text the single root that XML asks for, so plain text parses too.
    if (!text_.empty() && !engine::parseMarkup("<rich>" + text_ + "</rich>", *this))
        engine::logError("[BRichText::rebuildParts] the tags don't fit together in \"%s\"", text_.c_str());
}

void BRichText::startElement(const char* name, const char**) {
    const std::string_view element = name;
    if (element == "rich") style_ = 0;
    if (element == "b") style_ |= Bold;
    if (element == "i") style_ |= Italic;
}

void BRichText::endElement(const char* name) {
    const std::string_view element = name;
    if (element == "rich") style_ = 0;
    if (element == "b") style_ ^= Bold;
    if (element == "i") style_ ^= Italic;
}

void BRichText::textHandler(const char* text, size_t length) {
    // A line feed is a word of its own.
    const std::string spaced = BCommonHelper::replaceString({text, length}, "\n", " \n ");
    // "one\ntwo" becomes "one", "\n" and "two". Repeated spaces leave empty pieces, which are
    // skipped, so they don't widen a gap.
    for (const std::string& word : BCommonHelper::getSplitStringsVecWithSeparator(spaced, " ")) {
        const auto label = word.empty() ? nullptr : createWord(word);
        if (!label) continue;
        // The pen marks the top left corner of the next word.
        label->setAnchorPoint({0, 1});
        label->setBold(style_ & Bold);
        label->setItalic(style_ & Italic);
        addChild(label);
        parts_.push_back(label);
    }
}

void BRichText::rebuildText() {
    const engine::Size& size = getContentSize();
    engine::Vec2 pen(0, size.height);
    for (const auto& word : parts_) {
        const engine::Size& taken = word->getContentSize();
        const bool endsLine = word->getString() == "\n";
        // With a width of 200 and the pen at 150, a word 50 wide still fits and one of 60 moves
        // down. A word at the start of a line stays there however wide it is, or it would leave an
        // empty line above.
        if (!endsLine && pen.x > 0 && size.width - pen.x < taken.width) pen = {0, pen.y - taken.height};
        word->setPosition(pen);
        if (endsLine) pen = {0, pen.y - word->getLineHeight()};
        else pen.x += spaceWidth_ + taken.width;
    }
}
