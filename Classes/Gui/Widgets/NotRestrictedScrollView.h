#pragma once

#include "Classes/Nodes/QVScrollView.h"

#include <functional>

// A list that tells of every step of a drag. It can stick at its ends: pulled further it stays, until the finger has come
// back to where it got stuck.
class NotRestrictedScrollView : public QVScrollView {
public:
    enum eScrollEvent { NONE, PRESS, MOVE, STUCK_TOP, STUCK_BOTTOM, RELEASE };
    using ScrollEventHandler = std::function<void(engine::Touch* touch, eScrollEvent event)>;

    static engine::RefPtr<NotRestrictedScrollView> create();

    void setScrollEventHandler(ScrollEventHandler handler) { handler_ = std::move(handler); }
    void setStuckCompensationMoveEnable(bool enabled) { sticks_ = enabled; }

protected:
    void handlePressLogic(engine::Touch& touch) override;
    void handleMoveLogic(engine::Touch& touch) override;
    void handleReleaseLogic(engine::Touch& touch) override;

private:
    void stickAtEnds(float fingerY);
    void tell(engine::Touch& touch, eScrollEvent event);

    ScrollEventHandler handler_;
    bool sticks_ = false;
    eScrollEvent state_ = NONE;
    float stuckY_ = 0; // of the finger
};
