#pragma once

#include "engine/core/RefCounted.h"

#include <functional>

namespace engine {
class Node;
class TouchListener;
} // namespace engine

// A slider of the security system. It is swiped by a tap, or once its knob, "swipe_init_node" beside it, is dragged a quarter of the way.
class DoorSlider {
public:
    DoorSlider();
    ~DoorSlider();

    // To one at a time: others are passed over until this one is forgotten.
    void listen(engine::Node* slider, const std::function<void()>& onSwiped);
    void forget();

private:
    engine::RefPtr<engine::TouchListener> touches_;
    struct Drag {
        float startX = 0;
        bool isActive = false, isTap = true;
    } drag_;
};
