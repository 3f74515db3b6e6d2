#pragma once

#include "engine/input/KeyCode.h"

#include <functional>
#include <string_view>

namespace engine {

// A field that can be written in.
class TextInputTarget {
public:
    virtual ~TextInputTarget();
    virtual void insertText(std::string_view utf8) = 0;
    virtual void deleteBackward() = 0;
    // The keyboard was taken away, or given to another field.
    virtual void onTextInputDetached() {}
};

// The keyboard, which writes into one field at a time.
class TextInput {
public:
    static TextInput& get();

    void attach(TextInputTarget* target);
    void detach(TextInputTarget* target);
    TextInputTarget* target() const { return target_; }

    void insert(std::string_view utf8);
    // True when the key was meant for the field, not for the game.
    bool key(KeyCode key);

    // Shows and hides the keyboard of the platform.
    static void setKeyboard(std::function<void(bool shown)> keyboard);

private:
    TextInputTarget* target_ = nullptr;
};

} // namespace engine
