#pragma once

#include "corvel/toolkit/HTEdTextEdit.h"

// A line to write in, in the game's look: a cursor that blinks while it is written in, and a background that shows while
// it is empty and idle.
class QVTextEdit : public HTEdTextEdit {
public:
    static engine::RefPtr<QVTextEdit> create(const std::string& placeholder, const std::string& font, float fontSize);

    // Both become its children. The cursor has the tracks "show" and "hide".
    void setCursorNode(engine::Node* cursor);
    void setBackgroundNode(engine::Node* background);
    void reset();

    void onTextEvent(engine::TextFieldEvent event) override;

private:
    void updateCursor();
    void updateCursorPosition();
    void updateBackground();

    engine::WeakPtr<engine::Node> cursor_, background_;
};
