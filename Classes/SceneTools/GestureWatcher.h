#pragma once

#include "engine/input/EventListenerTouchesMaster.h"

// For nodes that must see every finger before the catchers and buttons below them do, and perhaps the mouse wheel.
// The application has room for one such watcher: the last to begin takes the place.
class GestureWatcher : protected engine::EventListenerTouchesMasterListener {
public:
    ~GestureWatcher() override { stopWatching(); }

    // Withholds the rest of the gesture from what lies below, or lets it through again.
    void lockTouchEventsPropagade(bool locked);

protected:
    using Master = engine::EventListenerTouchesMaster;

    void watchTouches(engine::Node& node);
    void watchWheel(std::function<void(engine::MouseEvent&)> onScroll);
    void stopWatching();

    // Of the first two fingers.
    static engine::Vec2 pinchCenter(const engine::Touches& touches) { return (touches[0]->location + touches[1]->location) / 2; }
    // How far they have spread since the pinch began, or since it was last taken.
    float pinchSpread(const engine::Touches& touches);
    void takePinch(const engine::Touches& touches) { pinchDistance_ = touches[0]->location.distance(touches[1]->location); }
    void forgetPinch() { pinchDistance_ = 0; }

private:
    engine::RefPtr<Master> touchesMaster_;
    engine::RefPtr<engine::MouseListener> wheel_;
    float pinchDistance_ = 0;
};
