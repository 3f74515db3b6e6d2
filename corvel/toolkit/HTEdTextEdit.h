#pragma once

#include "corvel/scenes/HTInputInterface.h"
#include "engine/ui/TextField.h"

class HTEdTextEdit;

namespace engine {
class DrawNode;
}

class HTEdTextEditListener {
public:
    virtual ~HTEdTextEditListener() = default;
    virtual void onHTEdTextEditTouch(HTEdTextEdit* field) {}
    // By typing, deleting or pasting.
    virtual void onHTEdTextEditUpdateText(HTEdTextEdit* field, const std::string& text) = 0;
    virtual void onHTEdTextEditAttached(HTEdTextEdit* field) {}
    virtual void onHTEdTextEditDetached(HTEdTextEdit* field) {}
    // Before the one above.
    virtual void onHTEdTextEditDetachedByEnter(HTEdTextEdit* field) {}
};

// The tools' line to write in: it filters what is typed, has all keys to itself meanwhile, and copies and pastes.
class HTEdTextEdit : public engine::TextField, public HTInputInterface {
public:
    enum eEditFilter : int {
        EF_NONE, EF_LOWER_CASE, EF_UPPER_CASE, EF_LOWER_ALPHABETIC, EF_UPPER_ALPHABETIC, EF_LOWER_ALPHABETIC_DIGIT,
        EF_UPPER_ALPHABETIC_DIGIT, EF_FILE_NAME, EF_INT, EF_FLOAT, EF_SPACE, EF_DOT,
    };

    static engine::RefPtr<HTEdTextEdit> create(const std::string& placeholder, const std::string& font, float fontSize);
    bool init() override;

    void addHTEdTextEditListener(HTEdTextEditListener* listener) { editListeners_.add(listener); }
    void delHTEdTextEditListener(HTEdTextEditListener* listener) { editListeners_.remove(listener); }

    void setFilter(eEditFilter filter) { filter_ = filter; }
    eEditFilter getFilter() const { return filter_; }
    void peformFilter();
    // Takes the zeros off the end of a float.
    void stripFilterString();

    // Of text and border; both are fainter while it is idle.
    void setDebugColor(const engine::Color4F& color);
    void setBorderVisible(bool visible) { borderVisible_ = visible; }
    void updateDebugDraw();

    bool onTouchBegan(engine::Touch& touch, engine::Event& event) override;
    virtual void onTextEvent(engine::TextFieldEvent event);
    void onHTInputKeyPressed(engine::KeyCode key, const Keys& pressed) override;
    void onHTInputKeyReleased(engine::KeyCode key, const Keys& pressed) override;

protected:
    ~HTEdTextEdit() override;
    bool isEditing() const { return attached_; }

private:
    void tell(void (HTEdTextEditListener::*heard)(HTEdTextEdit*));

    engine::ListenerList<HTEdTextEditListener> editListeners_;
    eEditFilter filter_ = EF_NONE;
    engine::DrawNode* border_ = nullptr; // a child
    engine::Color4F debugColor_;
    float borderMargin_ = 0;
    bool borderVisible_ = true, attached_ = false, leavingByEnter_ = false;
};
