/*
 * Puts a label into a widget and keeps the size of the unwrapped text apart from the size the
 * widget really has. A new string or font is measured first; fitContent then decides whether the
 * label must wrap.
 */
#include "engine/ui/Text.h"

#include "engine/ui/Fonts.h"
#include "engine/ui/Look.h"

namespace engine {

RefPtr<Text> Text::create(const std::string& text, const std::string& font, float size) {
    auto widget = create();
    widget->setFont(font, size);
    widget->setString(text);
    return widget;
}

bool Text::init() {
    label_ = Label::create();
    label_->setAnchorPoint({0.5f, 0.5f});
    if (!Widget::init()) return false;
    addProtectedChild(label_, lookZ);
    return true;
}

void Text::setString(const std::string& text) {
    if (label_->getString() == text) return;
    label_->setString(text);
    measure();
}

void Text::setFont(const std::string& name, float size) {
    engine::setFont(*label_, name, size);
    measure();
}

void Text::setAlignment(HorizontalAlign horizontal, VerticalAlign vertical) { label_->setAlignment(horizontal, vertical); }

void Text::measure() {
    // The old dimensions must go first, or the label would report the box it was last wrapped in.
    label_->setDimensions({});
    ownSize_ = label_->getContentSize();
    refreshSize();
}

void Text::fitContent() {
    const Size& size = getContentSize();
    // Text of 120 by 30 in a widget of that size stays free; in one of 80 by 60 it wraps at 80.
    label_->setDimensions(size == ownSize_ ? Size() : size);
    label_->setPosition(size.toVec() / 2);
}

void Text::copyFrom(const Widget& other) {
    const Label& from = *static_cast<const Text&>(other).label_;
    if (from.getKind() != Label::Kind::None) setFont(from.getFontName(), from.getFontSize());
    label_->setTextColor(from.getTextColor());
    label_->setAlignment(from.getHorizontalAlignment(), from.getVerticalAlignment());
    setString(from.getString());
    Widget::copyFrom(other);
}

} // namespace engine
