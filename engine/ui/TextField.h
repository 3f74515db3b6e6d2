#pragma once

#include "engine/input/TextInput.h"
#include "engine/scene/Protocols.h"
#include "engine/text/Label.h"
#include "engine/ui/Widget.h"

namespace engine {

// The numbers are known to the game's fields.
enum class TextFieldEvent { Attached, Detached, Inserted, Deleted };

// One line to write in. A tap attaches the keyboard, one elsewhere detaches it.
// As large as its text or, while there is none, as its placeholder.
class TextField : public Widget, public LabelProtocol, private TextInputTarget {
public:
    static RefPtr<TextField> create() { return make<TextField>(); }
    // The font is a file or, where there is none of that name, a family of the device.
    static RefPtr<TextField> create(const std::string& placeholder, const std::string& font, float size);
    bool init() override;

    // Cut to the maximum length, where there is one.
    void setString(const std::string& text) override;
    const std::string& getString() const override { return text_; }
    void setPlaceholder(const std::string& text);
    const std::string& getPlaceholder() const { return placeholder_; }

    void setFont(const std::string& name, float size);
    void setFontName(const std::string& name) { setFont(name, getFontSize()); }
    const std::string& getFontName() const { return label_->getFontName(); }
    void setFontSize(float size) { setFont(getFontName(), size); }
    float getFontSize() const { return label_->getFontSize(); }
    void setTextColor(const Color4& color);
    const Color4& getTextColor() const { return textColor_; }
    void setPlaceholderColor(const Color4& color);

    // In characters; counts only while it is enabled.
    void setMaxLength(int length);
    int getMaxLength() const { return maxLength_; }
    void setMaxLengthEnabled(bool enabled);
    // Around the field's middle, for fields whose text is too small a thing to hit. None: the field itself.
    void setTouchArea(const Size& area) { touchArea_ = area; }

    void attachKeyboard();
    void detachKeyboard();
    bool isKeyboardAttached() const { return TextInput::get().target() == this; }

    using EventCallback = std::function<void(TextField&, TextFieldEvent)>;
    void setEventCallback(EventCallback callback) { callback_ = std::move(callback); }

    bool hitTest(const Vec2& world) const override;
    void onExit() override;

protected:
    ~TextField() override;
    void onClicked() override { attachKeyboard(); }
    Size getOwnSize() const override { return label_->getContentSize(); }
    void fitContent() override;
    RefPtr<Widget> createEmptyClone() const override { return create(); }
    void copyFrom(const Widget& other) override;

private:
    void insertText(std::string_view utf8) override;
    void deleteBackward() override;
    void onTextInputDetached() override;
    void notifyField(TextFieldEvent event);
    void show();

    RefPtr<Label> label_;
    RefPtr<TouchListener> elsewhere_;
    EventCallback callback_;
    std::string text_, placeholder_;
    Color4 textColor_, placeholderColor_{127, 127, 127};
    Size touchArea_;
    int maxLength_ = 0;
    bool maxLengthEnabled_ = false;
};

} // namespace engine
