#include "Classes/Gui/RichText/WideRichText.h"

#include "Classes/Gui/RichText/QVXMLVisitor.h"
#include "corvel/game/BSystem.h"
#include "engine/core/Log.h"

#include <algorithm>
#include <charconv>
#include <cstdio>
#include <sstream>

using engine::Color3;
using engine::RefPtr;

WideRichText::WideRichText() {
    defaults_.values = {
        {KEY_VERTICAL_SPACE, 0}, {KEY_WRAP_MODE, static_cast<int>(WRAP_PER_WORD)},
        {KEY_FONT_COLOR_STRING, "#ffffff"}, {KEY_FONT_SIZE, 12}, {KEY_FONT_FACE, "Verdana"},
        {KEY_ANCHOR_FONT_COLOR_STRING, "#0000FF"}, {KEY_ANCHOR_TEXT_BOLD, false}, {KEY_ANCHOR_TEXT_ITALIC, false},
        {KEY_ANCHOR_TEXT_LINE, VALUE_TEXT_LINE_NONE}, {KEY_ANCHOR_TEXT_STYLE, VALUE_TEXT_STYLE_NONE},
        {KEY_ANCHOR_TEXT_OUTLINE_COLOR, "#000000"}, {KEY_ANCHOR_TEXT_OUTLINE_SIZE, -1}, {KEY_ANCHOR_TEXT_GLOW_COLOR, "#000000"},
        {KEY_ANCHOR_TEXT_SHADOW_COLOR, "#000000"}, {KEY_ANCHOR_TEXT_SHADOW_BLUR_RADIUS, 0},
        {KEY_ANCHOR_TEXT_SHADOW_OFFSET_WIDTH, 2}, {KEY_ANCHOR_TEXT_SHADOW_OFFSET_HEIGHT, -2},
    };
    setCascadeOpacity(true);
}

// --- Content

RefPtr<WideRichText> WideRichText::createWithXML(const std::string& markup, const engine::Value::Map& defaults, OpenUrlHandler handler) {
    const auto text = create();
    return text->initWithXML(markup, defaults, std::move(handler)) ? text : nullptr;
}

bool WideRichText::initWithXML(const std::string& markup, const engine::Value::Map& defaults, OpenUrlHandler handler) {
    if (!Widget::init()) return false;
    setDefaults(defaults);
    setOpenUrlHandler(std::move(handler));
    std::ostringstream whole;
    whole << "<font face=\"" << getFontFace() << "\" size=\"" << getFontSize() << "\" color=\"" << getFontColor() << "\">" << markup << "</font>";
    QVXMLVisitor visitor(*this);
    if (engine::parseMarkup(whole.str(), visitor)) return true;
    engine::logError("[WideRichText::initWithXML] the tags don't fit together in \"%s\"", markup.c_str());
    return false;
}

void WideRichText::setTagDescription(const std::string& tag, bool fontElement, TagHandler handler) {
    QVXMLVisitor::setTagDescription(tag, fontElement, std::move(handler));
}

void WideRichText::removeTagDescription(const std::string& tag) { QVXMLVisitor::removeTagDescription(tag); }

void WideRichText::insertElement(RefPtr<WideRichElement> element, int index) {
    if (!element || index < 0 || index > std::ssize(elements_)) return;
    elements_.insert(elements_.begin() + index, std::move(element));
    formatDirty_ = true;
}

void WideRichText::removeElement(int index) {
    if (index < 0 || index >= std::ssize(elements_)) return;
    elements_.erase(elements_.begin() + index);
    formatDirty_ = true;
}

void WideRichText::removeElement(const WideRichElement* element) {
    removeElement(static_cast<int>(std::find(elements_.begin(), elements_.end(), element) - elements_.begin()));
}

// --- Settings

void WideRichText::setDefaults(const engine::Value::Map& defaults) {
    for (const auto& [key, value] : defaults)
        if (defaults_.values.contains(key)) defaults_[key] = value;
}

void WideRichText::setWrapMode(WrapMode mode) {
    if (mode != getWrapMode()) formatDirty_ = true;
    defaults_[KEY_WRAP_MODE] = static_cast<int>(mode);
}

void WideRichText::setWrapTopLeftRectSize(const engine::Vec2& size) {
    if (size != engine::Vec2()) wrapRectSize_ = size;
}

void WideRichText::setSizeFromContent(bool fromContent) {
    if (fromContent == isSizeFromContent()) return;
    formatDirty_ = true;
    Widget::setSizeFromContent(fromContent);
}

// --- Links

void WideRichText::openUrl(const std::string& url) {
    if (const OpenUrlHandler handler = openUrlHandler_) handler(url);
    else if (!url.empty()) BSystem::getInstance()->openUrl(url);
}

// Switching one off leaves another alone.
void WideRichText::choose(const char* key, const char* value, const char* none, bool on) {
    if (on) defaults_[key] = value;
    else if (defaults_[key] == value) defaults_[key] = none;
}

void WideRichText::setAnchorTextOutline(bool on, const Color3& color, int size) {
    choose(KEY_ANCHOR_TEXT_STYLE, VALUE_TEXT_STYLE_OUTLINE, VALUE_TEXT_STYLE_NONE, on);
    setDefaults({{KEY_ANCHOR_TEXT_OUTLINE_COLOR, stringWithColor3B(color)}, {KEY_ANCHOR_TEXT_OUTLINE_SIZE, size}});
}

void WideRichText::setAnchorTextShadow(bool on, const Color3& color, const engine::Size& offset, int blur) {
    choose(KEY_ANCHOR_TEXT_STYLE, VALUE_TEXT_STYLE_SHADOW, VALUE_TEXT_STYLE_NONE, on);
    setDefaults({{KEY_ANCHOR_TEXT_SHADOW_COLOR, stringWithColor3B(color)}, {KEY_ANCHOR_TEXT_SHADOW_BLUR_RADIUS, blur},
                 {KEY_ANCHOR_TEXT_SHADOW_OFFSET_WIDTH, offset.width}, {KEY_ANCHOR_TEXT_SHADOW_OFFSET_HEIGHT, offset.height}});
}

void WideRichText::setAnchorTextGlow(bool on, const Color3& color) {
    choose(KEY_ANCHOR_TEXT_STYLE, VALUE_TEXT_STYLE_GLOW, VALUE_TEXT_STYLE_NONE, on);
    defaults_[KEY_ANCHOR_TEXT_GLOW_COLOR] = stringWithColor3B(color);
}

// --- Colours

Color3 WideRichText::color3BWithString(std::string_view text) {
    if (text.size() != 4 && text.size() != 7 && text.size() != 9) return {};
    const size_t digits = text.size() == 4 ? 1 : 2;
    const auto channel = [&](size_t index) {
        const char* first = text.data() + 1 + index * digits;
        uint8_t value = 0;
        std::from_chars(first, first + digits, value, 16);
        return static_cast<uint8_t>(digits == 1 ? value * 17 : value);
    };
    return {channel(0), channel(1), channel(2)};
}

std::string WideRichText::stringWithColor3B(const Color3& color) { return stringWithColor4B(color).substr(0, 7); }

std::string WideRichText::stringWithColor4B(const engine::Color4& color) {
    char text[10];
    std::snprintf(text, sizeof text, "#%02x%02x%02x%02x", color.r, color.g, color.b, color.a);
    return text;
}
