#pragma once

#include "Classes/Gui/Locks/MSGTouchesLockProvider.h"
#include "Classes/Gui/Locks/TrackedLocker.h"
#include "Classes/Nodes/QVCatcherNodeListener.h"
#include "Classes/SceneTools/SessionElementDraggerNodeListener.h"
#include "corvel/nodes/BClippingNode.h"

#include <optional>
#include <vector>

class GameSession;

// Carries an element of the scene under the finger that a catcher has caught. Dropped on one of the catcher's polygons
// that count, the element stays; anywhere else it flies home.
// The element's graph "DRAG_ANCHOR" says where it is held, and its polygon "DRAG_BODY" stays within the catcher's "DRAG_BOUNDS".
class SessionElementDraggerNode : public BClippingNode, public QVCatcherNodeListener, public MSGTouchesLockProvider, private engine::NodeListener {
public:
    using eDragTrackingType = ::eDragTrackingType;
    using Names = std::vector<std::string>;

    static engine::RefPtr<SessionElementDraggerNode> create() { return engine::make<SessionElementDraggerNode>(); }
    bool init() override;
    void setGameSession(GameSession* session) { session_ = session; }
    void setSessionElementDraggerNodeListener(SessionElementDraggerNodeListener* listener) { listener_ = listener; }
    void setDragScale(float factor) { dragScale_ = factor; }
    // Takes over its shape.
    void setDragClippingStencil(const BDrawNode* stencil);

    // Ignored while another drag is under way. The touch is a place in the world.
    void startDragNodeToDestPoly(const engine::Vec2& touch, engine::Node* node, QVCatcherNode* catcher, const std::string& destination,
                                 eDragTrackingType tracking);
    void startDragNodeToDestPolyVec(const engine::Vec2& touch, engine::Node* node, QVCatcherNode* catcher, const Names& destinations,
                                    const Names& fakes, eDragTrackingType tracking);
    bool isDraggerEmpty() const { return !drag_.node; }
    // The element is home at once.
    void forcedStopDragNode();

    void lockTouches() { lockMainGui(); }
    void unlockTouches(float delay);

protected:
    ~SessionElementDraggerNode() override;

private:
    struct Task {
        Names destinations, fakes;
        eDragTrackingType tracking = eDragTrackingType::NODE_ANCHOR_OR_TOUCH;
        bool multiple = false;
    };
    struct Drag {
        Task task;
        engine::RefPtr<engine::Node> node;
        engine::WeakPtr<engine::Node> homeParent;
        engine::Vec2 homePosition, homeScale;
        engine::Vec2 offset; // from the finger to the point that it is held at, in the world
        engine::Vec2 hold;   // that point, in the node's space
        engine::WeakPtr<engine::Node> catcher;
        QVCatcherNodeListener* catchersListener = nullptr;
        engine::Rect bounds;
        std::vector<engine::Vec2> body;
        bool success = false;
    };

    void onQVCatcherNodeTouchMoved(QVCatcherNode*, eQVCatcherType, engine::Touch* touch, engine::Event*) override;
    void onQVCatcherNodeTouchEnded(QVCatcherNode*, eQVCatcherType, engine::Touch* touch, engine::Event*) override { drop(*touch); }
    void onQVCatcherNodeTouchCancelled(QVCatcherNode*, eQVCatcherType, engine::Touch* touch, engine::Event*) override { drop(*touch); }
    void onNodePositionChanged(engine::Node* node, const engine::Vec2& position) override;

    void startDrag(const engine::Vec2& touch, engine::Node* node, QVCatcherNode* catcher, Task task);
    QVCatcherNode* catcher() const;
    float calculateDragScale() const;
    engine::Vec2 calculateDragOffset() const;
    void takeBounds();
    void watchCatcher();
    // As far as the bounds allow.
    void follow(const engine::Vec2& touch);
    void drop(const engine::Touch& touch);
    std::optional<std::string> reachedDestination(const engine::Vec2& touch) const;
    std::optional<std::string> reachedFake(const engine::Vec2& touch) const;
    std::optional<std::string> firstPolygonHolding(const Names& names, std::initializer_list<engine::Vec2> worldPoints) const;
    // How long until the player may go on.
    float returnDragNodeToOriginAnimated();
    void returnDragNodeToOrigin();
    void returnDragNodeToParent();
    void clearDragger();

    GameSession* session_ = nullptr;
    SessionElementDraggerNodeListener* listener_ = nullptr;
    engine::Vec2 defaultOffset_;
    float dragScale_ = 1;
    Drag drag_;
    TrackedLocker panLocker_;
};
