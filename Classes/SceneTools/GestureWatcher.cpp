/*
 * Registers a touch master and a wheel listener with the stage's dispatcher, takes them away
 * again, and measures pinches. Both listeners are kept here from the first watch until
 * stopWatching, which the destructor calls too.
 */
#include "Classes/SceneTools/GestureWatcher.h"

#include "engine/input/EventDispatcher.h"
#include "engine/scene/Stage.h"

#include <cfloat>

void GestureWatcher::watchTouches(engine::Node& node) {
    // A master that has lost its place to another watcher is kept and put back below, not made
    // anew.
    if (touchesMaster_ && touchesMaster_->isRegistered()) return;
    if (!touchesMaster_) touchesMaster_ = Master::create(&node, this);
    engine::Stage::get().events().setEventListenerTouchesMaster(touchesMaster_.get());
}

void GestureWatcher::watchWheel(std::function<void(engine::MouseEvent&)> onScroll) {
    if (wheel_) return;
    wheel_ = engine::MouseListener::create();
    wheel_->onScroll = std::move(onScroll);
    engine::Stage::get().events().add(wheel_, 1);
}

void GestureWatcher::stopWatching() {
    // The members are emptied first, so a second call finds nothing left to undo.
    if (const auto master = std::exchange(touchesMaster_, nullptr)) {
        // Cuts the way back to this watcher, which may be in the middle of its destruction while
        // others still hold the master.
        master->setEventListenerTouchesMasterListener(nullptr);
        setEventListenerTouchesMaster(nullptr);
        // Another watcher may have the place by now.
        if (master->isRegistered()) engine::Stage::get().events().clearEventListenerTouchesMaster();
    }
    if (const auto wheel = std::exchange(wheel_, nullptr); wheel && wheel->isRegistered()) engine::Stage::get().events().remove(wheel.get());
}

void GestureWatcher::lockTouchEventsPropagade(bool locked) {
    if (!touchesMaster_) return;
    touchesMaster_->setSkipTouchesBegan(locked);
    touchesMaster_->setSkipTouchesMoved(locked);
    touchesMaster_->setSkipTouchesEnded(locked);
    touchesMaster_->setSkipTouchesCanceled(locked);
}

float GestureWatcher::pinchSpread(const engine::Touches& touches) {
    // Zero means that no pinch has been measured yet. The start is then taken from the previous
    // positions, so the very first move counts: fingers 100 apart before and 110 now give 10. It
    // needs two touches.
    if (pinchDistance_ < FLT_EPSILON) pinchDistance_ = touches[0]->previous.distance(touches[1]->previous);
    return touches[0]->location.distance(touches[1]->location) - pinchDistance_;
}
