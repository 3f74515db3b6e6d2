/*
 * Turns pinches and wheel turns over the node's area into zoom amounts for one listener. Moves
 * with exactly two touches are measured against the last pinch taken, and the touch lock is held
 * while their centre lies inside. Lifting fingers or switching the node off forgets the pinch.
 */
#include "Classes/SceneTools/ZoomEventListenerNode.h"

using engine::Touches;
using engine::Vec2;

void ZoomEventListenerNode::setZoomEventListenerNodeEnable(bool enabled) {
    if (enabled) {
        watchTouches(*this);
        return watchWheel([this](engine::MouseEvent& event) { onMouseScroll(event); });
    }
    stopWatching();
    forgetPinch();
    touchesDown_ = 0;
}

bool ZoomEventListenerNode::isPointInZoomEventListenerNode(const Vec2& world) const {
    return getParent() && getBoundingBox().contains(getParent()->convertToNodeSpace(world));
}

void ZoomEventListenerNode::onMouseScroll(engine::MouseEvent& event) {
    if (active_ && listener_ && isPointInZoomEventListenerNode(event.location)) listener_->onZoomEventCatched(event.location, event.scroll.y * 0.05f);
}

void ZoomEventListenerNode::onEventListenerTouchesMasterTouchesBegan(Master*, const Touches& touches, engine::Touch*, engine::Event*) {
    lockTouchEventsPropagade(false);
    touchesDown_ += static_cast<int>(touches.size());
}

void ZoomEventListenerNode::onEventListenerTouchesMasterTouchesMoved(Master*, const Touches& touches, engine::Touch*, engine::Event*) {
    if (!active_ || touches.size() != 2) return forgetPinch();
    const Vec2 focus = pinchCenter(touches);
    const bool inside = isPointInZoomEventListenerNode(focus);
    lockTouchEventsPropagade(inside);
    if (!inside) return forgetPinch();

    // Smaller steps add up until they are worth telling.
    const float amount = pinchSpread(touches) * 0.002f;
    // Returning before takePinch keeps the old starting point. A spread of 4 gives 0.008 and
    // waits; 6 gives 0.012 and is told.
    if (std::abs(amount) <= 0.01f) return;
    takePinch(touches);
    if (listener_) listener_->onZoomEventCatched(focus, amount);
}

void ZoomEventListenerNode::lift(const Touches& touches) {
    // Switching off sets the count to 0 even with fingers still down, so a later lift must not
    // take it below that.
    touchesDown_ = std::max(0, touchesDown_ - static_cast<int>(touches.size()));
    // When a third finger leaves, the other two may go on pinching.
    if (touchesDown_ == 2) return;
    forgetPinch();
    lockTouchEventsPropagade(false);
}
