#pragma once

#include "engine/render/Sprite.h"

#include <vector>

// Numbered as views store them.
enum eQAAHideCondition : int { QHC_CATCHER_CLICK, QHC_TIMER, QHC_DRAG_SUCCESS, QHC_CUSTOM_ACTION };

// A chequered mark on what a hint points at, for test robots that look at the screen.
class QAAChessBoard : public engine::Sprite {
public:
    static engine::RefPtr<QAAChessBoard> create() { return engine::make<QAAChessBoard>(); }

    void initWithDefaultParams();
    // Becomes its child, in the middle of its shape.
    void setupForParent(engine::Node* parent);
    // The first picture of the boards' pack whose name contains the text.
    void setFrame(std::string_view text);
    // A board that waits for a tap or a drag stays until whoever showed it hides it.
    void show();

    void setHideCondition(eQAAHideCondition condition) { hideCondition_ = condition; }
    eQAAHideCondition getHideCondition() const { return hideCondition_; }
    void setShowTime(float seconds) { showTime_ = seconds; }
    float getShowTime() const { return showTime_; }
    static float getDefaultShowTime();

    static eQAAHideCondition getHideConditionFromString(std::string_view name);
    static std::string getStringFromHideCondition(eQAAHideCondition condition);
    static std::vector<std::string> getStringListFromHideConditionEnum();

private:
    float showTime_ = 1;
    eQAAHideCondition hideCondition_ = QHC_TIMER;
};
