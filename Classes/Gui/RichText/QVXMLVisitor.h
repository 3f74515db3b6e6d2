#pragma once

#include "Classes/Gui/RichText/WideRichText.h"
#include "engine/files/Xml.h"

#include <map>
#include <string>
#include <vector>

// Reads markup into the elements of a rich text. Styles nest, and tags that it doesn't know are ignored:
//     <font face size color>  <b>  <i>  <u>  <del>  <small>  <big>  <a href>  <br/>  <img src width height/>
//     <outline color size>  <shadow color offsetWidth offsetHeight blurRadius>  <glow color>
class QVXMLVisitor : public engine::XmlDelegate, private WideRichTextKeys {
public:
    explicit QVXMLVisitor(WideRichText& owner);

    // Besides its own tags, which nobody can change.
    static void setTagDescription(const std::string& tag, bool fontElement, WideRichText::TagHandler handler);
    static void removeTagDescription(const std::string& tag) { _tagTables.erase(tag); }

    void startElement(const char* name, const char** attributes) override;
    void endElement(const char* name) override;
    void textHandler(const char* text, size_t length) override;

private:
    // The look of the text at one depth, with all that it inherits.
    struct Attributes : sWideRichTextStyle {
        engine::Color3 fontColor;
    };
    struct TagBehavior {
        bool fontElement = false;
        WideRichText::TagHandler enterHandler;
    };

    using Tags = std::map<std::string, TagBehavior, std::less<>>;

    static const Tags& ownTags();
    // Without a handler where nobody knows the tag.
    static TagBehavior behaviorOf(const char* tag);
    static engine::Value::Map tagAttrMapWithXMLElement(const char** attributes);
    void pushBackFontElement(const engine::Value& styles);
    void applyLinkLook(Attributes& look) const;
    static void applyEffect(Attributes& look, const engine::Value& styles);

    static inline Tags _tagTables;

    WideRichText& owner_;
    std::vector<Attributes> styleStack_; // never empty
};
