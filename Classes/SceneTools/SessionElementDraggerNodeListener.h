#pragma once

#include "engine/core/Geometry.h"

#include <string>

namespace engine {
class Node;
}

// What must lie in a destination for a drop to count.
enum class eDragTrackingType { TOUCH_POINT, NODE_ANCHOR, NODE_ANCHOR_OR_TOUCH };

class SessionElementDraggerNodeListener {
public:
    virtual ~SessionElementDraggerNodeListener() = default;
    virtual void onDraggerSuccessDragNodeToDest(engine::Node* node) {}
    virtual void onMultipleDraggerSuccessDragNodeToDestPoly(engine::Node* node, const std::string& polygon) {}
    virtual void onMultipleDraggerFakedDrag(engine::Node* node, const std::string& polygon) {}
    virtual void onDraggerFailDragNodeToDest(engine::Node* node) {}
    // After a miss, a fake or a forced stop.
    virtual void onDraggerReturnDragNodeToOrigin(engine::Node* node) {}
    virtual void onDragNodePositionChanged(engine::Node* node, const engine::Vec2& position) {}
};
