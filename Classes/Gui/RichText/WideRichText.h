#pragma once

#include "Classes/Gui/RichText/WideRichElement.h"
#include "Classes/Gui/RichText/WideRichTextKeys.h"
#include "engine/core/Value.h"
#include "engine/ui/Widget.h"

#include <functional>
#include <string>
#include <utility>
#include <vector>

namespace engine {
class Label;
}

// Styled text with pictures and links, laid out from the top left corner. Given a size of its own (setSizeFromContent(false))
// it wraps at spaces and zero-width spaces, and can leave its top left corner free for a photo.
// Usually filled from markup, whose tags QVXMLVisitor lists.
class WideRichText : public engine::Widget, public WideRichTextKeys {
public:
    enum WrapMode { WRAP_PER_WORD, WRAP_PER_CHAR };
    using OpenUrlHandler = std::function<void(const std::string& url)>;
    // From a tag's attributes: the styles that it gives, and what it inserts, if anything.
    using TagHandler = std::function<std::pair<engine::Value::Map, engine::RefPtr<WideRichElement>>(const engine::Value::Map& attributes)>;

    static engine::RefPtr<WideRichText> create() { return engine::make<WideRichText>(); }
    // Null for markup that isn't well formed.
    static engine::RefPtr<WideRichText> createWithXML(const std::string& markup, const engine::Value::Map& defaults = {}, OpenUrlHandler handler = {});
    WideRichText();
    // What came before a fault stays.
    bool initWithXML(const std::string& markup, const engine::Value::Map& defaults = {}, OpenUrlHandler handler = {});
    // For all rich texts. A font element's style ends with its end tag.
    static void setTagDescription(const std::string& tag, bool fontElement, TagHandler handler);
    static void removeTagDescription(const std::string& tag);

    void pushBackElement(engine::RefPtr<WideRichElement> element) { insertElement(std::move(element), static_cast<int>(elements_.size())); }
    void insertElement(engine::RefPtr<WideRichElement> element, int index);
    void removeElement(int index);
    void removeElement(const WideRichElement* element);

    // --- Laying out, which waits until the text is drawn or asked for its height
    void formatText();
    // Without the vertical space.
    float getWideRichTextHeight();
    void setWrapMode(WrapMode mode);
    WrapMode getWrapMode() const { return static_cast<WrapMode>(defaults_[KEY_WRAP_MODE].asInt()); }
    void setVerticalSpace(float space) { defaults_[KEY_VERTICAL_SPACE] = space; }
    // Nothing takes it away again.
    void setWrapTopLeftRectSize(const engine::Vec2& size);
    // Between the letters of bold text.
    void setAditionalKerning(int kerning) { aditionalKerning_ = kerning; }
    int getAditionalKerning() const { return aditionalKerning_; }

    // --- Defaults, for the markup that is read from now on
    void setDefaults(const engine::Value::Map& defaults);
    void setFontColor(const std::string& color) { defaults_[KEY_FONT_COLOR_STRING] = color; }
    // Once it is wrapped, that of its last piece.
    std::string getFontColor() const { return defaults_[KEY_FONT_COLOR_STRING].asText(); }
    engine::Color3 getFontColor3B() const { return colorOf(KEY_FONT_COLOR_STRING); }
    void setFontSize(float size) { defaults_[KEY_FONT_SIZE] = size; }
    float getFontSize() const { return numberOf(KEY_FONT_SIZE); }
    void setFontFace(const std::string& face) { defaults_[KEY_FONT_FACE] = face; }
    std::string getFontFace() const { return defaults_[KEY_FONT_FACE].asText(); }

    // --- Links. They have one kind of line and one effect at most.
    // Without a handler, the device opens them.
    void setOpenUrlHandler(OpenUrlHandler handler) { openUrlHandler_ = std::move(handler); }
    void openUrl(const std::string& url);
    using Widget::canBeTouchedAt; // its links ask
    void setAnchorFontColor(const std::string& color) { defaults_[KEY_ANCHOR_FONT_COLOR_STRING] = color; }
    std::string getAnchorFontColor() const { return defaults_[KEY_ANCHOR_FONT_COLOR_STRING].asText(); }
    engine::Color3 getAnchorFontColor3B() const { return colorOf(KEY_ANCHOR_FONT_COLOR_STRING); }
    void setAnchorTextBold(bool bold) { defaults_[KEY_ANCHOR_TEXT_BOLD] = bold; }
    bool isAnchorTextBoldEnabled() const { return defaults_[KEY_ANCHOR_TEXT_BOLD].asBool(); }
    void setAnchorTextItalic(bool italic) { defaults_[KEY_ANCHOR_TEXT_ITALIC] = italic; }
    bool isAnchorTextItalicEnabled() const { return defaults_[KEY_ANCHOR_TEXT_ITALIC].asBool(); }
    void setAnchorTextUnderline(bool on) { choose(KEY_ANCHOR_TEXT_LINE, VALUE_TEXT_LINE_UNDER, VALUE_TEXT_LINE_NONE, on); }
    bool isAnchorTextUnderlineEnabled() const { return defaults_[KEY_ANCHOR_TEXT_LINE] == VALUE_TEXT_LINE_UNDER; }
    void setAnchorTextDel(bool on) { choose(KEY_ANCHOR_TEXT_LINE, VALUE_TEXT_LINE_DEL, VALUE_TEXT_LINE_NONE, on); }
    bool isAnchorTextDelEnabled() const { return defaults_[KEY_ANCHOR_TEXT_LINE] == VALUE_TEXT_LINE_DEL; }

    void setAnchorTextOutline(bool on, const engine::Color3& color, int size);
    bool isAnchorTextOutlineEnabled() const { return defaults_[KEY_ANCHOR_TEXT_STYLE] == VALUE_TEXT_STYLE_OUTLINE; }
    engine::Color3 getAnchorTextOutlineColor3B() const { return colorOf(KEY_ANCHOR_TEXT_OUTLINE_COLOR); }
    int getAnchorTextOutlineSize() const { return defaults_[KEY_ANCHOR_TEXT_OUTLINE_SIZE].asInt(); }
    void setAnchorTextShadow(bool on, const engine::Color3& color, const engine::Size& offset, int blur);
    bool isAnchorTextShadowEnabled() const { return defaults_[KEY_ANCHOR_TEXT_STYLE] == VALUE_TEXT_STYLE_SHADOW; }
    engine::Color3 getAnchorTextShadowColor3B() const { return colorOf(KEY_ANCHOR_TEXT_SHADOW_COLOR); }
    engine::Size getAnchorTextShadowOffset() const { return {numberOf(KEY_ANCHOR_TEXT_SHADOW_OFFSET_WIDTH), numberOf(KEY_ANCHOR_TEXT_SHADOW_OFFSET_HEIGHT)}; }
    int getAnchorTextShadowBlurRadius() const { return defaults_[KEY_ANCHOR_TEXT_SHADOW_BLUR_RADIUS].asInt(); }
    void setAnchorTextGlow(bool on, const engine::Color3& color);
    bool isAnchorTextGlowEnabled() const { return defaults_[KEY_ANCHOR_TEXT_STYLE] == VALUE_TEXT_STYLE_GLOW; }
    engine::Color3 getAnchorTextGlowColor3B() const { return colorOf(KEY_ANCHOR_TEXT_GLOW_COLOR); }

    // "#abc", "#aabbcc" or "#aabbccdd"; any other length is white.
    static engine::Color3 color3BWithString(std::string_view text);
    static std::string stringWithColor3B(const engine::Color3& color);
    static std::string stringWithColor4B(const engine::Color4& color);

    std::string getDescription() const override { return "RichText"; }
    void setSizeFromContent(bool fromContent) override;
    void visit(engine::Renderer& renderer, const engine::Mat4& parentTransform) override;

protected:
    engine::Size getOwnSize() const override { return isSizeFromContent() ? ownSize_ : engine::Size(); }

private:
    // Holds every key that is a default.
    struct Defaults {
        engine::Value& operator[](std::string_view key) { return values.find(key)->second; }
        const engine::Value& operator[](std::string_view key) const { return values.find(key)->second; }
        engine::Value::Map values;
    };
    struct sLine {
        Children nodes;
        float indent = 0, width = 0, height = 0;
    };

    engine::Color3 colorOf(const char* key) const { return color3BWithString(defaults_[key].asText()); }
    float numberOf(const char* key) const { return static_cast<float>(defaults_[key].asDouble()); }
    void choose(const char* key, const char* value, const char* none, bool on);

    void addNewLine();
    void pushToContainer(engine::RefPtr<engine::Node> node);
    float getLeftSpaceWidth() const;
    engine::RefPtr<engine::Label> createLabel(const WideRichElementText& piece, const std::string& text, int boldKerning);
    void makeLink(engine::Node& node, const std::string& url);
    void handleTextRenderer(const WideRichElementText& piece);
    void wrapText(const WideRichElementText& piece, const std::string& text);
    // How many letters stay on the line; the label is used for measuring.
    size_t findSplitPositionForWord(engine::Label& label, const std::u32string& text) const;
    size_t findSplitPositionForChar(engine::Label& label, const std::u32string& text) const;
    void handleImageRenderer(const WideRichElementImage& image);
    void handleCustomRenderer(engine::RefPtr<engine::Node> node, const WideRichElement& element);
    float calcWideRichTextHeight() const;
    void formarRenderers();

    Defaults defaults_;
    OpenUrlHandler openUrlHandler_;
    std::vector<engine::RefPtr<WideRichElement>> elements_;
    engine::Vec2 wrapRectSize_;
    int aditionalKerning_ = 5;
    bool formatDirty_ = true;
    std::vector<sLine> lines_; // of the latest layout
    engine::Size ownSize_;
};
