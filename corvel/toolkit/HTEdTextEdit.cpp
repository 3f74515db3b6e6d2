/*
 * Ties a text field's events and keys to filtering, listeners and looks. The field's events arrive
 * at onTextEvent, which keeps attached_, claims or gives up the exclusive key input, filters
 * insertions before listeners hear of them and redraws the border. A paste is sent down the same
 * path as typing. Enter and Escape only ask for the keyboard to be detached; the rest of the
 * leaving is done on the Detached event.
 */
#include "corvel/toolkit/HTEdTextEdit.h"

#include "corvel/game/BSystem.h"
#include "corvel/toolkit/HTEditHelper.h"
#include "engine/render/DrawNode.h"
#include "engine/scene/Stage.h"

using engine::KeyCode;
using engine::RefPtr;
using engine::TextFieldEvent;

namespace {

// From EF_LOWER_CASE on.
constexpr std::string (*editFilters[])(const std::string&) = {
    HTEditHelper::filterLowerCaseString, HTEditHelper::filterUpperCaseString, HTEditHelper::filterLowerAlphabetic, HTEditHelper::filterUpperAlphabetic,
    HTEditHelper::filterLowerAlphabeticDigit, HTEditHelper::filterUpperAlphabeticDigit, HTEditHelper::filterFileName, HTEditHelper::filterIntString,
    HTEditHelper::filterFloatString, HTEditHelper::filterSpaceString, HTEditHelper::filterDotString,
};

// The text's alpha is a byte and the border's a fraction: 175 of 255 is about 0.69, so an idle
// border is much fainter than its text.
constexpr uint8_t idleTextAlpha = 175;
constexpr float idleBorderAlpha = 0.2f;

void sayInCorner(const std::string& text) { HTEditHelper::createPopUpMessage(text, 0.7f, {0.98f, 0.01f}); }

} // namespace

RefPtr<HTEdTextEdit> HTEdTextEdit::create(const std::string& placeholder, const std::string& font, float fontSize) {
    const auto field = engine::make<HTEdTextEdit>();
    field->setFont(font, fontSize);
    field->setPlaceholder(placeholder);
    return field;
}

// border_ doubles as the mark of a finished set-up: a further call repeats the base's init but
// adds no second border. With a design height of 800 the margin is 2, so the border reaches from
// -1.6 to 2.4 beyond the content size.
bool HTEdTextEdit::init() {
    const bool sound = TextField::init();
    if (border_) return sound;
    setEventCallback([this](TextField&, TextFieldEvent event) { onTextEvent(event); });
    borderMargin_ = engine::Stage::get().screen().getDesignSize().height / 400;
    const auto border = engine::DrawNode::create(2);
    border->setPosition(-0.8f * borderMargin_, -0.8f * borderMargin_);
    addChild(border);
    border_ = border.get();
    return sound;
}

// The callback holds a bare this, so it goes first; otherwise an event during the base's
// destruction would reach a half-destroyed object.
HTEdTextEdit::~HTEdTextEdit() {
    setEventCallback(nullptr);
    deactivateSingleHTInputMode(this);
}

void HTEdTextEdit::tell(void (HTEdTextEditListener::*heard)(HTEdTextEdit*)) {
    editListeners_.each([&](HTEdTextEditListener& listener) { (listener.*heard)(this); });
}

// --- The text

void HTEdTextEdit::peformFilter() {
    // The table is indexed from EF_LOWER_CASE, so it must keep the enum's order: EF_FLOAT is 9 and
    // takes entry 8. EF_NONE leaves the text alone.
    if (filter_ >= EF_LOWER_CASE && filter_ <= EF_DOT) setString(editFilters[filter_ - EF_LOWER_CASE](getString()));
}

void HTEdTextEdit::stripFilterString() {
    std::string text = getString();
    // Without a dot the zeros count, and "100" would shrink to "1". With one, "1.500" becomes
    // "1.5", and "2.00" becomes "2." and then "2".
    if (filter_ != EF_FLOAT || text.find('.') == std::string::npos) return;
    text.erase(text.find_last_not_of('0') + 1);
    if (text.ends_with('.')) text.pop_back();
    setString(text);
}

void HTEdTextEdit::onTextEvent(TextFieldEvent event) {
    switch (event) {
    case TextFieldEvent::Attached:
        // Set before setDebugColor, which picks the text's alpha by it.
        attached_ = true;
        setDebugColor(debugColor_);
        claimSingleHTInputMode(this);
        tell(&HTEdTextEditListener::onHTEdTextEditAttached);
        break;
    case TextFieldEvent::Detached:
        attached_ = false;
        setDebugColor(debugColor_);
        stripFilterString();
        deactivateSingleHTInputMode(this);
        // The exchange resets the flag, so a later detachment without Enter isn't reported as one.
        if (std::exchange(leavingByEnter_, false)) tell(&HTEdTextEditListener::onHTEdTextEditDetachedByEnter);
        tell(&HTEdTextEditListener::onHTEdTextEditDetached);
        break;
    case TextFieldEvent::Inserted:
        peformFilter();
        [[fallthrough]];
    case TextFieldEvent::Deleted:
        // Each listener gets its own copy, which stays as it was even if a listener changes the
        // field's text.
        editListeners_.each([this](HTEdTextEditListener& listener) { listener.onHTEdTextEditUpdateText(this, std::string(getString())); });
        break;
    }
    updateDebugDraw();
}

// --- Its look

void HTEdTextEdit::setDebugColor(const engine::Color4F& color) {
    // The colour is kept with its own alpha, so the full strength returns on attaching. Only the
    // text changes here; the border follows at the next updateDebugDraw.
    debugColor_ = color;
    engine::Color4 textColor(color);
    if (!attached_) textColor.a = idleTextAlpha;
    setTextColor(textColor);
}

void HTEdTextEdit::updateDebugDraw() {
    if (!border_ || !borderVisible_) return;
    engine::Color4F color = debugColor_;
    if (!attached_) color.a = idleBorderAlpha;
    border_->clear();
    border_->drawRect({}, getContentSize().toVec() + engine::Vec2(2, 2) * borderMargin_, color);
}

// --- Fingers and keys

bool HTEdTextEdit::onTouchBegan(engine::Touch& touch, engine::Event& event) {
    if (!TextField::onTouchBegan(touch, event)) return false;
    tell(&HTEdTextEditListener::onHTEdTextEditTouch);
    return true;
}

void HTEdTextEdit::onHTInputKeyPressed(KeyCode key, const Keys& pressed) {
    // Left Ctrl must be the one other key held, so pressed is expected without the new key itself.
    // With Shift held too, nothing happens.
    if (pressed != Keys{KeyCode::LeftCtrl}) return;
    // Listeners called by a paste may let go of the field; this reference keeps it until the end.
    const RefPtr<Node> alive(this);
    if (key == KeyCode::C) {
        BSystem::getInstance()->copyToClipboard(getString());
        sayInCorner("COPY TO CLIPBOARD");
    }
    if (key == KeyCode::V) {
        setString(BSystem::getInstance()->copyFromClipboard().getString());
        onTextEvent(TextFieldEvent::Inserted);
        sayInCorner("PASTE FROM CLIPBOARD");
    }
}

void HTEdTextEdit::onHTInputKeyReleased(KeyCode key, const Keys&) {
    const bool enter = key == KeyCode::Enter || key == KeyCode::KeypadEnter;
    if (!attached_ || (!enter && key != KeyCode::Escape)) return;
    // Set before detaching, so that a Detached event raised within the call already finds it.
    // Escape sets it to false.
    leavingByEnter_ = enter;
    detachKeyboard();
}
