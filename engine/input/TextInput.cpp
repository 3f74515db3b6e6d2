/*
 * Passes typed text and the Backspace and Enter keys to the one field that holds the keyboard.
 * attach changes the holder, and calls the platform's function only when the change is between
 * some field and none.
 */
#include "engine/input/TextInput.h"

#include <utility>

namespace engine {

namespace {
std::function<void(bool)>& keyboard() {
    static std::function<void(bool)> show;
    return show;
}
} // namespace

TextInputTarget::~TextInputTarget() {
    // Not detach: the field can no longer be told.
    if (TextInput::get().target() == this) TextInput::get().attach(nullptr);
}

TextInput& TextInput::get() {
    static TextInput input;
    return input;
}

void TextInput::setKeyboard(std::function<void(bool)> show) { keyboard() = std::move(show); }

void TextInput::attach(TextInputTarget* target) {
    if (target_ == target) return;
    TextInputTarget* before = std::exchange(target_, target);
    // Only a field that loses to another is told here; detach tells its own.
    if (before && target) before->onTextInputDetached();
    if (keyboard() && (!before || !target)) keyboard()(target != nullptr);
}

void TextInput::detach(TextInputTarget* target) {
    if (!target || target_ != target) return;
    attach(nullptr);
    // target_ is null by now, so a field that attaches again from this call stays attached.
    target->onTextInputDetached();
}

void TextInput::insert(std::string_view utf8) {
    if (target_ && !utf8.empty()) target_->insertText(utf8);
}

bool TextInput::key(KeyCode key) {
    if (!target_) return false;
    if (key == KeyCode::Backspace) {
        target_->deleteBackward();
        return true;
    }
    if (key == KeyCode::Enter || key == KeyCode::KeypadEnter) {
        target_->insertText("\n");
        return true;
    }
    return false;
}

} // namespace engine
