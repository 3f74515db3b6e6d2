/*
 * Edits a single line of text through the shared keyboard and shows a placeholder while it is
 * empty. Typed and deleted letters pass through setString, which applies the length limit, and
 * show, which updates the label. While the keyboard is attached, a listener watches for touches
 * outside the field and detaches it; onTextInputDetached removes that listener again.
 */
#include "engine/ui/TextField.h"

#include "engine/core/Text.h"
#include "engine/input/EventDispatcher.h"
#include "engine/scene/Stage.h"
#include "engine/ui/Fonts.h"
#include "engine/ui/Look.h"

namespace engine {

namespace {
// Before everyone else, who may keep the touch to themselves.
constexpr int beforeOthers = -1000;
} // namespace

RefPtr<TextField> TextField::create(const std::string& placeholder, const std::string& font, float size) {
    auto field = create();
    field->setFont(font, size);
    field->setPlaceholder(placeholder);
    return field;
}

TextField::~TextField() {
    // The listener's lambda holds a bare pointer to this field, so it must not outlive it.
    if (elsewhere_ && Stage::exists()) Stage::get().events().remove(elsewhere_.get());
}

bool TextField::init() {
    label_ = Label::create();
    label_->setAnchorPoint({0.5f, 0.5f});
    if (!Widget::init()) return false;
    addProtectedChild(label_, lookZ);
    setTouchEnabled(true);
    return true;
}

// --- Text

void TextField::setString(const std::string& text) {
    text_ = text;
    const std::u32string letters = utf32FromUtf8(text);
    const auto most = static_cast<size_t>(std::max(maxLength_, 0));
    // Counted in code points, not bytes, so no letter is split: with a limit of 3, "añbc" becomes
    // "añb", which is 4 bytes. A negative limit counts as 0.
    if (maxLengthEnabled_ && letters.size() > most) text_ = utf8FromUtf32(std::u32string_view(letters).substr(0, most));
    show();
}

void TextField::setPlaceholder(const std::string& text) {
    placeholder_ = text;
    show();
}

void TextField::setFont(const std::string& name, float size) {
    engine::setFont(*label_, name, size);
    show();
}

void TextField::setTextColor(const Color4& color) {
    textColor_ = color;
    show();
}

void TextField::setPlaceholderColor(const Color4& color) {
    placeholderColor_ = color;
    show();
}

void TextField::setMaxLength(int length) {
    maxLength_ = length;
    // A copy, so that setString's argument is not the member it rewrites. Letters cut earlier
    // don't return when the limit grows.
    setString(std::string(text_));
}

void TextField::setMaxLengthEnabled(bool enabled) {
    maxLengthEnabled_ = enabled;
    setString(std::string(text_));
}

void TextField::show() {
    label_->setString(text_.empty() ? placeholder_ : text_);
    label_->setTextColor(text_.empty() ? placeholderColor_ : textColor_);
    refreshSize();
}

void TextField::fitContent() { label_->setPosition(getContentSize().toVec() / 2); }

bool TextField::hitTest(const Vec2& world) const {
    if (touchArea_ == Size()) return Widget::hitTest(world);
    const auto place = toOwnSpace(world);
    const Vec2 middle = getContentSize().toVec() / 2;
    // The area lies around the field's middle: 300 wide on a field of 200, it reaches from -50 to
    // 250.
    return place && Rect(middle - touchArea_.toVec() / 2, touchArea_).contains(*place);
}

// --- Keyboard

void TextField::attachKeyboard() {
    if (isKeyboardAttached()) return;
    // Callbacks run during the attaching may drop the last other reference to this field.
    const RefPtr<TextField> alive(this);
    TextInput::get().attach(this);
    // The field that lost the keyboard may have taken it back, or closed this one.
    if (!isKeyboardAttached() || elsewhere_) return;
    elsewhere_ = TouchListener::create();
    elsewhere_->onBegan = [this](Touch& touch, Event&) {
        if (!hitTest(touch.location)) detachKeyboard();
        // The touch is not claimed, so whatever lies under the finger can still take it.
        return false;
    };
    Stage::get().events().add(elsewhere_, beforeOthers);
    notifyField(TextFieldEvent::Attached);
}

void TextField::detachKeyboard() { TextInput::get().detach(this); }

void TextField::onTextInputDetached() {
    const RefPtr<TextField> alive(this);
    // The member is emptied before the callback runs, because attachKeyboard gives up while it is
    // set and the handler may attach again.
    if (Stage::exists()) Stage::get().events().remove(std::exchange(elsewhere_, nullptr).get());
    notifyField(TextFieldEvent::Detached);
}

void TextField::onExit() {
    detachKeyboard();
    Widget::onExit();
}

void TextField::insertText(std::string_view utf8) {
    std::string typed(utf8);
    std::erase_if(typed, [](char c) { return c == '\n' || c == '\r'; });
    if (typed.empty()) return;
    const std::string before = text_;
    setString(text_ + typed);
    // In a full field the added letters are cut off again, and nothing is told.
    if (text_ != before) notifyField(TextFieldEvent::Inserted);
}

void TextField::deleteBackward() {
    if (text_.empty()) return;
    std::u32string letters = utf32FromUtf8(text_);
    // Takes one code point: an "e" followed by a combining accent loses only the accent.
    letters.pop_back();
    setString(utf8FromUtf32(letters));
    notifyField(TextFieldEvent::Deleted);
}

void TextField::notifyField(TextFieldEvent event) {
    const RefPtr<TextField> alive(this);
    const EventCallback callback = callback_;
    if (callback) callback(*this, event);
}

void TextField::copyFrom(const Widget& other) {
    const auto& field = static_cast<const TextField&>(other);
    if (field.label_->getKind() != Label::Kind::None) setFont(field.getFontName(), field.getFontSize());
    textColor_ = field.textColor_;
    placeholderColor_ = field.placeholderColor_;
    maxLength_ = field.maxLength_;
    maxLengthEnabled_ = field.maxLengthEnabled_;
    touchArea_ = field.touchArea_;
    callback_ = field.callback_;
    placeholder_ = field.placeholder_;
    // Comes after the limit, which setString applies.
    setString(field.text_);
    Widget::copyFrom(other);
}

} // namespace engine
