#include "Classes/SceneTools/SessionElementDraggerNode.h"

#include "Classes/Data/DataManager.h"
#include "Classes/Gui/NodeHelper.h"
#include "Classes/Nodes/QVCatcherNode.h"
#include "Classes/Nodes/QVDragItemExt.h"
#include "Classes/SceneTools/SceneHelper.h"
#include "Classes/SceneTools/SessionParallaxerNode.h"
#include "Classes/SceneTools/SessionZoomerNode.h"
#include "Classes/Sessions/GameSession.h"
#include "corvel/game/BCommonHelper.h"
#include "corvel/view/BGDHelper.h"
#include "corvel/view/NModulePolygons.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Composites.h"
#include "engine/actions/Instants.h"

#include <cmath>

using engine::Node;
using engine::RefPtr;
using engine::Vec2;

namespace {

constexpr int flyingHomeTag = 8940;
constexpr const char* catcherWatch = "CATCHER_WATCH";
constexpr float secondsPerScreenHeight = 0.3f, oneFrame = 0.016f;

void setScales(Node& node, const Vec2& scale) {
    node.setScaleX(scale.x);
    node.setScaleY(scale.y);
}

} // namespace

bool SessionElementDraggerNode::init() {
    if (!BClippingNode::init()) return false;
    defaultOffset_ = DataManager::getInstance().getGameMainInfo().itemDragRoffsets * SceneHelper::getScreenSize().height;
    setIsSolidDraw(true);
    setIsDrawVisible(false);
    return true;
}

SessionElementDraggerNode::~SessionElementDraggerNode() {
    if (catcher()) catcher()->setCatcherNodeListener(drag_.catchersListener);
    clearDragger();
}

void SessionElementDraggerNode::setDragClippingStencil(const BDrawNode* stencil) {
    if (!stencil) return;
    setDrawType(stencil->getDrawType());
    setContentSize(stencil->getBoundingBox().size);
    setRelativeDrawInfo(stencil->getRelativeDrawInfo());
}

QVCatcherNode* SessionElementDraggerNode::catcher() const { return static_cast<QVCatcherNode*>(drag_.catcher.get()); }

// --- Picking up

void SessionElementDraggerNode::startDragNodeToDestPoly(const Vec2& touch, Node* node, QVCatcherNode* catcher, const std::string& destination,
                                                        eDragTrackingType tracking) {
    startDrag(touch, node, catcher, {.destinations = {destination}, .fakes = {}, .tracking = tracking, .multiple = false});
}

void SessionElementDraggerNode::startDragNodeToDestPolyVec(const Vec2& touch, Node* node, QVCatcherNode* catcher, const Names& destinations,
                                                           const Names& fakes, eDragTrackingType tracking) {
    startDrag(touch, node, catcher, {.destinations = destinations, .fakes = fakes, .tracking = tracking, .multiple = true});
}

void SessionElementDraggerNode::startDrag(const Vec2& touch, Node* node, QVCatcherNode* catcher, Task task) {
    if (!node || !node->getParent() || !catcher || !isDraggerEmpty()) return;
    drag_.task = std::move(task);
    drag_.node = node;
    drag_.homeParent = node->getParent();
    drag_.homePosition = node->getPosition();
    drag_.homeScale = {node->getScaleX(), node->getScaleY()};
    drag_.offset = calculateDragOffset();
    drag_.hold = NodeHelper::getGraphPoint(node, "DRAG_ANCHOR").value_or(node->getContentSize().toVec() / 2);
    drag_.catcher = catcher;
    drag_.catchersListener = catcher->getCatcherNodeListener();
    catcher->setCatcherNodeListener(this);
    // A room that pans would take a sideways finger away, and the drop would never be heard of.
    if (session_) panLocker_.addLockersTracker(session_->getSessionParallaxer());
    panLocker_.addUniqueLock("ELEMENT_DRAGGER");

    if (drag_.homeScale.x != 0) setScales(*node, drag_.homeScale * (calculateDragScale() / drag_.homeScale.x));
    BCommonHelper::changeParentNode(node, this);
    takeBounds();
    node->addNodeListener(this);
    follow(touch);
    schedule(catcherWatch, [this](float) { watchCatcher(); });
}

// One that is switched off or taken away hears no more of its touch.
void SessionElementDraggerNode::watchCatcher() {
    if (!catcher() || (catcher()->getCatcherNodeListener() == this && !catcher()->isTouchEnabled())) forcedStopDragNode();
}

float SessionElementDraggerNode::calculateDragScale() const {
    const float scale = drag_.homeScale.x * dragScale_;
    if (!session_) return scale;
    const SessionZoomerNode* zoomer = session_->getSessionZoomerNode();
    if (!zoomer) return scale * session_->getLastContainer()->getContainerNode()->getScale();
    if (drag_.homeParent == getParent()) return scale;
    // What is seen only while it is carried has a scale that was made for this.
    return dragScale_ * std::copysign(zoomer->getSessionBaseScale() + 1 - std::fabs(drag_.homeScale.x), drag_.homeScale.x);
}

Vec2 SessionElementDraggerNode::calculateDragOffset() const {
    Vec2 offset = defaultOffset_;
    for (const auto& child : drag_.node->getChildren())
        if (const auto* extension = dynamic_cast<const QVDragItemExt*>(child.get())) offset = extension->getOffsets();
    return offset;
}

void SessionElementDraggerNode::takeBounds() {
    NModulePolygons* area = BGDHelper::getModulePolygons(catcher(), false);
    NModulePolygons* shape = BGDHelper::getModulePolygons(drag_.node.get(), false);
    if (!area || !shape || !area->isPolyExists("DRAG_BOUNDS")) return;
    shape->convertPercentToOriginalPolyMap(true);
    if (!shape->isPolyExists("DRAG_BODY")) return;

    std::optional<engine::Rect> bounds;
    for (const Vec2& corner : area->getPoly("DRAG_BOUNDS")) {
        const engine::Rect point(convertToNodeSpace(catcher()->convertToWorldSpace(corner)), {});
        bounds = bounds ? bounds->unionWith(point) : point;
    }
    if (!bounds) return;
    drag_.bounds = *bounds;
    drag_.body = shape->getPoly("DRAG_BODY");
}

// --- Carrying

void SessionElementDraggerNode::onQVCatcherNodeTouchMoved(QVCatcherNode*, eQVCatcherType, engine::Touch* touch, engine::Event*) {
    if (!isDraggerEmpty()) follow(touch->location);
}

void SessionElementDraggerNode::follow(const Vec2& touch) {
    const RefPtr<Node> node = drag_.node;
    const auto fromPosition = [&](const Vec2& point) { return node->getNodeToParentTransform().apply(point) - node->getPosition(); };
    Vec2 position = convertToNodeSpace(touch + drag_.offset) - fromPosition(drag_.hold);
    for (const Vec2& corner : drag_.body) {
        const Vec2 place = position + fromPosition(corner);
        const engine::Rect& bounds = drag_.bounds;
        position += Vec2(std::clamp(place.x, bounds.minX(), bounds.maxX()), std::clamp(place.y, bounds.minY(), bounds.maxY())) - place;
    }
    node->setPosition(position);
}

void SessionElementDraggerNode::onNodePositionChanged(Node* node, const Vec2& position) {
    if (listener_ && !drag_.success) listener_->onDragNodePositionChanged(node, position);
}

// --- Dropping. Whoever is told may stop the drag, or close what the dragger lies in.

void SessionElementDraggerNode::drop(const engine::Touch& touch) {
    if (isDraggerEmpty() || !catcher()) return;
    const RefPtr<Node> alive(this), node = drag_.node;
    catcher()->setCatcherNodeListener(nullptr);

    if (const auto destination = reachedDestination(touch.location)) {
        const bool multiple = drag_.task.multiple;
        drag_.success = true;
        returnDragNodeToParent();
        if (listener_ && multiple) listener_->onMultipleDraggerSuccessDragNodeToDestPoly(node.get(), *destination);
        else if (listener_) listener_->onDraggerSuccessDragNodeToDest(node.get());
        return clearDragger();
    }

    const auto fake = reachedFake(touch.location);
    lockTouches();
    if (listener_ && fake) listener_->onMultipleDraggerFakedDrag(node.get(), *fake);
    else if (listener_) listener_->onDraggerFailDragNodeToDest(node.get());
    unlockTouches(returnDragNodeToOriginAnimated());
}

std::optional<std::string> SessionElementDraggerNode::reachedDestination(const Vec2& touch) const {
    Node& node = *drag_.node;
    const Vec2 anchor = node.convertToWorldSpace(NodeHelper::getGraphPoint(&node, "DRAG_ANCHOR").value_or(node.getAnchorInPoints()));
    switch (drag_.task.tracking) {
    case eDragTrackingType::TOUCH_POINT: return firstPolygonHolding(drag_.task.destinations, {touch});
    case eDragTrackingType::NODE_ANCHOR: return firstPolygonHolding(drag_.task.destinations, {anchor});
    case eDragTrackingType::NODE_ANCHOR_OR_TOUCH: break;
    }
    return firstPolygonHolding(drag_.task.destinations, {anchor, touch});
}

std::optional<std::string> SessionElementDraggerNode::reachedFake(const Vec2& touch) const {
    return firstPolygonHolding(drag_.task.fakes, {convertToWorldSpace(drag_.node->getPosition()), touch});
}

// None counts unless the catcher has them all.
std::optional<std::string> SessionElementDraggerNode::firstPolygonHolding(const Names& names, std::initializer_list<Vec2> worldPoints) const {
    const NModulePolygons* polygons = BGDHelper::getModulePolygons(catcher(), false);
    if (!polygons || !std::ranges::all_of(names, [&](const std::string& name) { return polygons->isPolyExists(name); })) return std::nullopt;
    for (const std::string& name : names)
        for (const Vec2& point : worldPoints)
            if (polygons->isPointInPoly(name, catcher()->convertToNodeSpace(point))) return name;
    return std::nullopt;
}

void SessionElementDraggerNode::unlockTouches(float delay) {
    if (delay <= 0) return unlockMainGui();
    runAction(engine::sequence(engine::delay(delay), engine::call([this] { unlockMainGui(); })));
}

// --- Going home

float SessionElementDraggerNode::returnDragNodeToOriginAnimated() {
    if (isDraggerEmpty()) return 0;
    // Asked now, for the scene may have zoomed out since the element left.
    const Vec2 here = drag_.node->getPosition();
    const Vec2 home = drag_.homeParent ? convertToNodeSpace(drag_.homeParent->convertToWorldSpace(drag_.homePosition)) : here;
    const float seconds = home.distance(here) / SceneHelper::getScreenSize().height * secondsPerScreenHeight;
    drag_.node->runAction(engine::moveTo(seconds, home))->setTag(flyingHomeTag);
    runAction(engine::sequence(engine::delay(seconds), engine::call([this] { forcedStopDragNode(); })))->setTag(flyingHomeTag);
    return seconds + oneFrame;
}

void SessionElementDraggerNode::forcedStopDragNode() {
    if (isDraggerEmpty() || drag_.success) return;
    const RefPtr<Node> alive(this), node = drag_.node;
    node->stopAllActionsByTag(flyingHomeTag);
    stopAllActionsByTag(flyingHomeTag);
    returnDragNodeToOrigin();
    clearDragger();
    if (listener_) listener_->onDraggerReturnDragNodeToOrigin(node.get());
}

void SessionElementDraggerNode::returnDragNodeToOrigin() {
    const Drag drag = drag_;
    returnDragNodeToParent();
    drag.node->setPosition(drag.homePosition);
}

void SessionElementDraggerNode::returnDragNodeToParent() {
    const Drag drag = drag_;
    setScales(*drag.node, drag.homeScale);
    if (catcher()) catcher()->setCatcherNodeListener(drag.catchersListener);
    if (drag.homeParent) SceneHelper::changeParentNodeWithPositionRecalc(drag.node.get(), drag.homeParent.get());
    else drag.node->removeFromParent();
}

void SessionElementDraggerNode::clearDragger() {
    if (drag_.node) drag_.node->delNodeListener(this);
    unschedule(catcherWatch);
    drag_ = {};
    panLocker_.delUniqueLock("ELEMENT_DRAGGER");
}
