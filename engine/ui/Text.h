#pragma once

#include "engine/scene/Protocols.h"
#include "engine/text/Label.h"
#include "engine/ui/Widget.h"

namespace engine {

// A label that can be pressed. As large as its text, or of a given size in which the text wraps.
class Text : public Widget, public LabelProtocol {
public:
    static RefPtr<Text> create() { return make<Text>(); }
    // The font is a file or, where there is none of that name, a family of the device.
    static RefPtr<Text> create(const std::string& text, const std::string& font, float size);
    bool init() override;

    void setString(const std::string& text) override;
    const std::string& getString() const override { return label_->getString(); }
    void setFont(const std::string& name, float size);
    const std::string& getFontName() const { return label_->getFontName(); }
    void setFontSize(float size) { setFont(getFontName(), size); }
    float getFontSize() const { return label_->getFontSize(); }
    void setTextColor(const Color4& color) { label_->setTextColor(color); }
    const Color4& getTextColor() const { return label_->getTextColor(); }
    void setAlignment(HorizontalAlign horizontal, VerticalAlign vertical);
    // For its effects.
    Label& getLabel() const { return *label_; }

protected:
    Size getOwnSize() const override { return ownSize_; }
    void fitContent() override;
    RefPtr<Widget> createEmptyClone() const override { return create(); }
    void copyFrom(const Widget& other) override;

private:
    void measure();

    RefPtr<Label> label_;
    Size ownSize_;
};

} // namespace engine
