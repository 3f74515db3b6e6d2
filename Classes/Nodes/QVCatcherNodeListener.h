#pragma once

#include "engine/core/Geometry.h"

#include <string>

class QVCatcherNode;

namespace engine {
class Event;
struct Touch;
}

// What a scene makes of a tap on a catcher. Views store the numbers.
enum class eQVCatcherType {
    UNDEFINED = 0, CLICK = 1, CLOSEUP = 3, ITEM = 4, ITEM_CONSUMER = 5, INTERACTION = 6, DIALOG = 7, BBT = 8, ITEM_CHECKER = 15,
};

// A place that the finger must pass, in the catcher's space: a circle or a rectangle around the position.
struct sQVCatcherGesturePoint {
    int index = 0;
    engine::Vec2 position;
    float radius = 0;
    bool isRect = false;
    engine::Size size;
};

class QVCatcherNodeListener {
public:
    virtual ~QVCatcherNodeListener() = default;
    virtual void onQVCatcherNodeTouchBegan(QVCatcherNode* catcher, eQVCatcherType type, engine::Touch* touch, engine::Event* event) {}
    virtual void onQVCatcherNodeTouchMoved(QVCatcherNode* catcher, eQVCatcherType type, engine::Touch* touch, engine::Event* event) {}
    // The tap: a finger lifted inside the shape, or a gesture completed where gestures count as taps.
    virtual void onQVCatcherNodeTouchEnded(QVCatcherNode* catcher, eQVCatcherType type, engine::Touch* touch, engine::Event* event) {}
    // Every other end of a touch, that after a completed gesture too.
    virtual void onQVCatcherNodeTouchCancelled(QVCatcherNode* catcher, eQVCatcherType type, engine::Touch* touch, engine::Event* event) {}
    virtual void onQVCatcherNodeGestureReachPoint(QVCatcherNode* catcher, eQVCatcherType type, const std::string& gesture,
                                                  const sQVCatcherGesturePoint& point, engine::Touch* touch, engine::Event* event) {}
    virtual void onQVCatcherNodeGestureCompleted(QVCatcherNode* catcher, eQVCatcherType type, const std::string& gesture,
                                                 engine::Touch* touch, engine::Event* event) {}
};
