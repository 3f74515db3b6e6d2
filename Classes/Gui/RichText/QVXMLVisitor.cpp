#include "Classes/Gui/RichText/QVXMLVisitor.h"

using engine::Color3;
using engine::RefPtr;
using engine::Value;
using Keys = WideRichTextKeys;

namespace {

// A tag that only changes the look: by what it is, and by those of its attributes that are there.
struct StyleTag {
    const char* name;
    Value::Map styles;
    std::map<std::string, const char*> attributes = {};
};

const StyleTag styleTags[] = {
    {"font", {}, {{"size", Keys::KEY_FONT_SIZE}, {"color", Keys::KEY_FONT_COLOR_STRING}, {"face", Keys::KEY_FONT_FACE}}},
    {"b", {{Keys::KEY_TEXT_BOLD, true}}},
    {"i", {{Keys::KEY_TEXT_ITALIC, true}}},
    {"del", {{Keys::KEY_TEXT_LINE, Keys::VALUE_TEXT_LINE_DEL}}},
    {"u", {{Keys::KEY_TEXT_LINE, Keys::VALUE_TEXT_LINE_UNDER}}},
    {"small", {{Keys::KEY_FONT_SMALL, true}}},
    {"big", {{Keys::KEY_FONT_BIG, true}}},
    {"a", {}, {{"href", Keys::KEY_URL}}},
    {"outline", {{Keys::KEY_TEXT_STYLE, Keys::VALUE_TEXT_STYLE_OUTLINE}}, {{"color", Keys::KEY_TEXT_OUTLINE_COLOR}, {"size", Keys::KEY_TEXT_OUTLINE_SIZE}}},
    {"shadow", {{Keys::KEY_TEXT_STYLE, Keys::VALUE_TEXT_STYLE_SHADOW}},
     {{"color", Keys::KEY_TEXT_SHADOW_COLOR}, {"offsetWidth", Keys::KEY_TEXT_SHADOW_OFFSET_WIDTH},
      {"offsetHeight", Keys::KEY_TEXT_SHADOW_OFFSET_HEIGHT}, {"blurRadius", Keys::KEY_TEXT_SHADOW_BLUR_RADIUS}}},
    {"glow", {{Keys::KEY_TEXT_STYLE, Keys::VALUE_TEXT_STYLE_GLOW}}, {{"color", Keys::KEY_TEXT_GLOW_COLOR}}},
};

using Entered = std::pair<Value::Map, RefPtr<WideRichElement>>;

Entered enterStyleTag(const StyleTag& tag, const Value::Map& attributes) {
    Value::Map styles = tag.styles;
    for (const auto& [name, value] : attributes)
        if (tag.attributes.contains(name)) styles[tag.attributes.at(name)] = value;
    return {styles, nullptr};
}

Entered enterImage(const Value& attributes) {
    if (attributes["src"].asText().empty()) return {};
    const auto image = WideRichElementImage::create(0, {}, 255, attributes["src"].asText());
    image->setWidth(std::max(attributes["width"].asInt(-1), -1));
    image->setHeight(std::max(attributes["height"].asInt(-1), -1));
    return {{}, image};
}

Color3 colorOrBlack(const Value& color) { return color.isNull() ? Color3{0, 0, 0} : WideRichText::color3BWithString(color.asText()); }
float floatOf(const Value& number) { return static_cast<float>(number.asDouble()); }

} // namespace

QVXMLVisitor::QVXMLVisitor(WideRichText& owner) : owner_(owner), styleStack_(1) {
    styleStack_[0].fontName = "fonts/Marker Felt.ttf";
}

const QVXMLVisitor::Tags& QVXMLVisitor::ownTags() {
    static const Tags tags = [] {
        Tags own = {{"img", {false, enterImage}}, {"br", {false, [](const Value::Map&) { return Entered({}, WideRichElementNewLine::create(0, {}, 255)); }}}};
        for (const StyleTag& tag : styleTags) own[tag.name] = {true, [&tag](const Value::Map& attributes) { return enterStyleTag(tag, attributes); }};
        return own;
    }();
    return tags;
}

QVXMLVisitor::TagBehavior QVXMLVisitor::behaviorOf(const char* tag) {
    for (const Tags* tags : {&ownTags(), &std::as_const(_tagTables)})
        if (const auto found = tags->find(tag); found != tags->end()) return found->second;
    return {};
}

void QVXMLVisitor::setTagDescription(const std::string& tag, bool fontElement, WideRichText::TagHandler handler) {
    _tagTables[tag] = {fontElement, std::move(handler)};
}

Value::Map QVXMLVisitor::tagAttrMapWithXMLElement(const char** attributes) {
    Value::Map values;
    for (; attributes && attributes[0]; attributes += 2)
        if (attributes[1]) values[attributes[0]] = attributes[1];
    return values;
}

// --- The pieces of the markup

void QVXMLVisitor::startElement(const char* name, const char** attributes) {
    const TagBehavior tag = behaviorOf(name);
    const auto [styles, element] = tag.enterHandler ? tag.enterHandler(tagAttrMapWithXMLElement(attributes)) : Entered();
    if (tag.fontElement || !styles.empty()) pushBackFontElement(styles);
    if (!element) return;

    const Attributes& look = styleStack_.back();
    auto* image = dynamic_cast<WideRichElementImage*>(element.get());
    if (image) image->setUrl(look.url);
    if (image || element->equalType(WideRichElement::Type::NEWLINE)) element->setColor(look.fontColor);
    owner_.pushBackElement(element);
}

void QVXMLVisitor::endElement(const char* name) {
    if (behaviorOf(name).fontElement && styleStack_.size() > 1) styleStack_.pop_back();
}

void QVXMLVisitor::textHandler(const char* text, size_t length) {
    const Attributes& look = styleStack_.back();
    owner_.pushBackElement(WideRichElementText::create(0, look.fontColor, 255, std::string(text, length), look));
}

// --- Styles

void QVXMLVisitor::pushBackFontElement(const Value& styles) {
    Attributes look = styleStack_.back();
    const auto gives = [&styles](const char* key) { return !styles[key].isNull(); };
    const float outerSize = look.fontSize;
    if (gives(KEY_FONT_SIZE)) look.fontSize = floatOf(styles[KEY_FONT_SIZE]);
    if (gives(KEY_FONT_SMALL)) look.fontSize = outerSize * 0.8f;
    if (gives(KEY_FONT_BIG)) look.fontSize = outerSize * 1.25f;
    if (gives(KEY_FONT_COLOR_STRING)) look.fontColor = colorOrBlack(styles[KEY_FONT_COLOR_STRING]);
    if (!styles[KEY_FONT_FACE].asText().empty()) look.fontName = styles[KEY_FONT_FACE].asText();
    if (gives(KEY_TEXT_BOLD)) look.flags |= look.BOLD;
    if (gives(KEY_TEXT_ITALIC)) look.flags |= look.ITALIC;
    if (styles[KEY_TEXT_LINE] == VALUE_TEXT_LINE_DEL) look.flags |= look.STRIKETHROUGH;
    if (styles[KEY_TEXT_LINE] == VALUE_TEXT_LINE_UNDER) look.flags |= look.UNDERLINE;
    if (gives(KEY_URL)) applyLinkLook(look);
    if (!styles[KEY_URL].asText().empty()) {
        look.url = styles[KEY_URL].asText();
        look.flags |= look.LINK;
    }
    applyEffect(look, styles);
    styleStack_.push_back(std::move(look));
}

void QVXMLVisitor::applyLinkLook(Attributes& look) const {
    look.fontColor = owner_.getAnchorFontColor3B();
    if (owner_.isAnchorTextBoldEnabled()) look.flags |= look.BOLD;
    if (owner_.isAnchorTextItalicEnabled()) look.flags |= look.ITALIC;
    if (owner_.isAnchorTextUnderlineEnabled()) look.flags |= look.UNDERLINE;
    if (owner_.isAnchorTextDelEnabled()) look.flags |= look.STRIKETHROUGH;
    if (owner_.isAnchorTextOutlineEnabled()) {
        look.flags |= look.OUTLINE;
        look.outlineColor = owner_.getAnchorTextOutlineColor3B();
        look.outlineSize = owner_.getAnchorTextOutlineSize();
    } else if (owner_.isAnchorTextShadowEnabled()) {
        look.flags |= look.SHADOW;
        look.shadowColor = owner_.getAnchorTextShadowColor3B();
        look.shadowOffset = owner_.getAnchorTextShadowOffset();
        look.shadowBlurRadius = owner_.getAnchorTextShadowBlurRadius();
    } else if (owner_.isAnchorTextGlowEnabled()) {
        look.flags |= look.GLOW;
        look.glowColor = owner_.getAnchorTextGlowColor3B();
    }
}

// An effect takes nothing over from one of its kind further out.
void QVXMLVisitor::applyEffect(Attributes& look, const Value& styles) {
    const Value& effect = styles[KEY_TEXT_STYLE];
    if (effect == VALUE_TEXT_STYLE_OUTLINE) {
        look.flags |= look.OUTLINE;
        look.outlineColor = colorOrBlack(styles[KEY_TEXT_OUTLINE_COLOR]);
        look.outlineSize = styles[KEY_TEXT_OUTLINE_SIZE].asInt(-1);
    } else if (effect == VALUE_TEXT_STYLE_SHADOW) {
        const Value &x = styles[KEY_TEXT_SHADOW_OFFSET_WIDTH], &y = styles[KEY_TEXT_SHADOW_OFFSET_HEIGHT];
        look.flags |= look.SHADOW;
        look.shadowColor = colorOrBlack(styles[KEY_TEXT_SHADOW_COLOR]);
        look.shadowOffset = x.isNull() || y.isNull() ? engine::Size() : engine::Size(floatOf(x), floatOf(y));
        look.shadowBlurRadius = styles[KEY_TEXT_SHADOW_BLUR_RADIUS].asInt();
    } else if (effect == VALUE_TEXT_STYLE_GLOW) {
        look.flags |= look.GLOW;
        look.glowColor = colorOrBlack(styles[KEY_TEXT_GLOW_COLOR]);
    }
}
