#pragma once

#include "corvel/text/BLabelConfig.h"
#include "engine/files/Xml.h"
#include "engine/text/Label.h"

#include <string>
#include <vector>

// A text with <b> and <i> in it, laid out word by word from the top left corner and wrapped at its width.
// Font and first text come from a label configuration; without one there is nothing to see.
class BRichText : public engine::Node, public engine::LabelProtocol, public engine::BlendProtocol, private engine::XmlDelegate {
public:
    static engine::RefPtr<BRichText> create() { return engine::make<BRichText>(); }
    static engine::RefPtr<BRichText> createWithLabelConfig(const sLabelConfig& config);
    bool init() override;

    // The words are new but not laid out: rebuildText does that.
    void setLabelConfig(const sLabelConfig& config);
    void rebuildText();
    void setString(const std::string& text) override;
    const std::string& getString() const override { return text_; }
    void setFontSize(float size);
    float getFontSize() const { return fontSize_; }
    void setContentSize(const engine::Size& size) override;
    // Of the words there are now.
    void setBlendFunc(const engine::BlendFunc& blend) override;
    const engine::BlendFunc& getBlendFunc() const override { return blend_; }
    void cleanupParts();

private:
    enum Style { Bold = 1, Italic = 2 };

    void startElement(const char* name, const char** attributes) override;
    void endElement(const char* name) override;
    void textHandler(const char* text, size_t length) override;

    engine::RefPtr<engine::Label> createWord(const std::string& text) const;
    void rebuildParts();
    void updateSpaceWidth();

    std::string text_, fontFile_;
    std::vector<engine::RefPtr<engine::Label>> parts_; // a word each
    float spaceWidth_ = 5, fontSize_ = 25;
    int style_ = 0; // while the text is being read
    engine::BlendFunc blend_;
};
