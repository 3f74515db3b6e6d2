#include "Classes/Gui/Widgets/NotRestrictedScrollView.h"

#include "corvel/view/BGDTypes.h"

engine::RefPtr<NotRestrictedScrollView> NotRestrictedScrollView::create() {
    auto view = engine::make<NotRestrictedScrollView>();
    view->setTypeID(NT_UI_SCROLL_VIEW);
    return view;
}

void NotRestrictedScrollView::handlePressLogic(engine::Touch& touch) {
    state_ = MOVE;
    QVScrollView::handlePressLogic(touch);
    tell(touch, PRESS);
}

void NotRestrictedScrollView::handleMoveLogic(engine::Touch& touch) {
    if (state_ == NONE) return;
    const float y = touch.location.y;
    if ((state_ == STUCK_TOP && y > stuckY_) || (state_ == STUCK_BOTTOM && y < stuckY_)) state_ = MOVE;
    if (state_ == MOVE) QVScrollView::handleMoveLogic(touch);
    if (state_ == NONE) return; // the move has ended the touch
    if (sticks_) stickAtEnds(y);
    tell(touch, state_);
}

void NotRestrictedScrollView::stickAtEnds(float fingerY) {
    constexpr float hair = 0.001f;
    const float y = std::abs(getInnerContainerPosition().y), room = getInnerContainerSize().height - getContentSize().height;
    const eScrollEvent end = y <= hair ? STUCK_BOTTOM : room - y <= hair ? STUCK_TOP : state_;
    if (std::exchange(state_, end) != end) stuckY_ = fingerY;
}

void NotRestrictedScrollView::handleReleaseLogic(engine::Touch& touch) {
    QVScrollView::handleReleaseLogic(touch);
    state_ = NONE;
    tell(touch, RELEASE);
}

void NotRestrictedScrollView::tell(engine::Touch& touch, eScrollEvent event) {
    if (const ScrollEventHandler handler = handler_) handler(&touch, event);
}
