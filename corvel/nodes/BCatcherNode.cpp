/*
 * Turns engine touch events into calls on a subclass hook and then on the registered listener.
 * init connects one engine listener to the private handlers. A touch starts only inside the shape
 * that BDrawNode keeps, and how it ends depends on where it is lifted and how far it has
 * travelled. Reports to the listener go through tell, which does nothing when there is none.
 */
#include "corvel/nodes/BCatcherNode.h"

#include "engine/input/EventDispatcher.h"
#include "engine/scene/Stage.h"

#include <cmath>

using engine::Event;
using engine::Touch;
using engine::Vec2;
using Listener = BCatcherNodeListener;

bool BCatcherNode::init() {
    const bool sound = BDrawNode::init();
    if (touches_) return sound;
    touches_ = engine::TouchListener::create();
    touches_->setSwallowing(true);
    // Carries over a setIsTouchEnabled call made before init.
    touches_->setEnabled(touchEnabled_);
    touches_->onBegan = [this](Touch& touch, Event& event) { return began(touch, event); };
    touches_->onMoved = [this](Touch& touch, Event& event) {
        onTouchMoved(&touch, &event);
        tell(&Listener::onCatcherNodeTouchMoved, touch, event);
    };
    touches_->onEnded = [this](Touch& touch, Event& event) { ended(touch, event); };
    touches_->onCancelled = [this](Touch& touch, Event& event) { cancelled(touch, event); };
    engine::Stage::get().events().add(touches_, *this);
    return sound;
}

void BCatcherNode::setIsTouchEnabled(bool enabled) {
    touchEnabled_ = enabled;
    if (touches_) touches_->setEnabled(enabled);
}

void BCatcherNode::setIsSwallowTouches(bool swallow) {
    if (touches_) touches_->setSwallowing(swallow);
}

// --- Touches

void BCatcherNode::tell(Heard heard, Touch& touch, Event& event) {
    // A copy, so the listener's id stays the same even if the node's id is changed during the
    // call.
    const std::string id = getCustomID();
    if (listener_) (listener_->*heard)(this, id, &touch, &event);
}

bool BCatcherNode::began(Touch& touch, Event& event) {
    if (!checkTouchWorldPos(touch.location) || !onTouchBegan(&touch, &event)) return false;
    tell(&Listener::onCatcherNodeTouchBegan, touch, event);
    return true;
}

void BCatcherNode::ended(Touch& touch, Event& event) {
    // A touch lifted outside the shape is a cancel, whatever the shift says.
    if (!checkTouchWorldPos(touch.location)) return cancelled(touch, event);
    const Vec2 travelled = touch.location - touch.start;
    const engine::Size& size = getContentSize();
    // With a size of 200 by 100 and a shift of (0.5, 0.5), a sideways drag of 100 still counts as
    // an end and one of 101 does not.
    if (shiftEnabled_ && (std::fabs(travelled.x) > size.width * shift_.x || std::fabs(travelled.y) > size.height * shift_.y)) return;
    onTouchEnded(&touch, &event);
    tell(&Listener::onCatcherNodeTouchEnded, touch, event);
}

void BCatcherNode::cancelled(Touch& touch, Event& event) {
    onTouchCancelled(&touch, &event);
    tell(&Listener::onCatcherNodeTouchCancelled, touch, event);
}
