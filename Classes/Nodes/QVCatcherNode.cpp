#include "Classes/Nodes/QVCatcherNode.h"

#include "Classes/Nodes/GameAdapters.h"
#include "corvel/view/BGDHelper.h"
#include "corvel/view/NModulePolygons.h"
#include "engine/input/EventDispatcher.h"
#include "engine/render/DrawNode.h"
#include "engine/scene/Plane.h"
#include "engine/scene/Stage.h"

#include <cmath>
#include <utility>

using engine::Event;
using engine::RefPtr;
using engine::Size;
using engine::Touch;
using engine::Vec2;

namespace {

constexpr float catcherMoveThreshold = 5;

constexpr std::pair<std::string_view, eQVCatcherType> catcherTypeNames[] = {
    {"UNDEFINED", eQVCatcherType::UNDEFINED}, {"CLICK", eQVCatcherType::CLICK}, {"CLOSEUP", eQVCatcherType::CLOSEUP},
    {"ITEM", eQVCatcherType::ITEM}, {"ITEM_CONSUMER", eQVCatcherType::ITEM_CONSUMER}, {"ITEM_CHECKER", eQVCatcherType::ITEM_CHECKER},
    {"INTERACTION", eQVCatcherType::INTERACTION}, {"DIALOG", eQVCatcherType::DIALOG}, {"BBT", eQVCatcherType::BBT},
};

engine::Rect rectOf(const sQVCatcherGesturePoint& point) { return {point.position - point.size.toVec() / 2, point.size}; }

} // namespace

bool QVCatcherNode::init() {
    if (!BDrawNode::init()) return false;
    if (touches_) return true;
    touches_ = engine::TouchListener::create();
    touches_->setSwallowing(true);
    touches_->setEnabled(touchEnabled_);
    touches_->onBegan = [this](Touch& touch, Event& event) { return began(touch, event); };
    touches_->onMoved = [this](Touch& touch, Event& event) { moved(touch, event); };
    touches_->onEnded = [this](Touch& touch, Event& event) { ended(touch, event); };
    touches_->onCancelled = [this](Touch& touch, Event& event) { cancelled(touch, event); };
    engine::Stage::get().events().add(touches_, *this);
    return true;
}

void QVCatcherNode::onNodeSetup() {
    if (auto* polygons = BGDHelper::getModulePolygons(this, false)) {
        polygons->convertPercentToOriginalPolyMap(true);
        setupGesturesPointsInfo();
        scheduleUpdate();
    }
    if (enableAllGestures_) enableAllGestures();
}

eQVCatcherType QVCatcherNode::getQVCatcherTypeFromString(std::string_view name) {
    for (const auto& [known, type] : catcherTypeNames)
        if (known == name) return type;
    return eQVCatcherType::UNDEFINED;
}

std::string QVCatcherNode::getStringFromQVCatcherType(eQVCatcherType type) {
    for (const auto& [name, known] : catcherTypeNames)
        if (known == type) return std::string(name);
    return "UNDEFINED";
}

std::vector<std::string> QVCatcherNode::getStringListFromQVCatcherTypeEnum() {
    std::vector<std::string> names;
    for (const auto& [name, type] : catcherTypeNames) names.emplace_back(name);
    return names;
}

// --- The shape

void QVCatcherNode::setContentSize(const Size& size) {
    BDrawNode::setContentSize(size);
    if (!checkDrawType(DNT_RECT)) return;
    resetRect();
    redrawRenderer();
}

std::vector<Vec2> QVCatcherNode::getRectDrawPoints() const {
    if (!checkDrawType(DNT_RECT) || !getDrawInfo().checkType(BValue::INT_MAP)) return {};
    const BValue::IntMap& corners = getDrawInfo().getValueIntMap();
    if (!std::ranges::all_of(std::array{0, 1, 2, 3}, [&](int key) { return corners.contains(key); })) return {};
    const auto [left, right] = std::minmax({corners.at(0).getFloat(), corners.at(2).getFloat()});
    const auto [bottom, top] = std::minmax({corners.at(1).getFloat(), corners.at(3).getFloat()});
    return {{left, bottom}, {right, bottom}, {left, top}, {right, top}};
}

std::vector<Vec2> QVCatcherNode::getPolyDrawPoints() const { return checkDrawType(DNT_POLY) ? polygon() : std::vector<Vec2>(); }

std::vector<Vec2> QVCatcherNode::getCatcherShapeWorldPoints() const {
    std::vector<Vec2> points = checkDrawType(DNT_RECT) ? getRectDrawPoints() : getPolyDrawPoints();
    for (Vec2& point : points) point = convertToWorldSpace(point);
    return points;
}

// --- Touches. Whoever is told may remove the catcher or change its gestures.

void QVCatcherNode::setIsTouchEnabled(bool enabled) {
    if (touchEnabled_ == enabled) return;
    touchEnabled_ = enabled;
    trackingGesture_ = false;
    resetGestures();
    if (touches_) touches_->setEnabled(enabled);
}

void QVCatcherNode::setIsSwallowTouches(bool swallow) {
    if (touches_) touches_->setSwallowing(swallow);
}

void QVCatcherNode::resume() {
    BDrawNode::resume();
    resetGestures();
}

void QVCatcherNode::tell(Heard heard, Touch& touch, Event& event) {
    if (listener_) (listener_->*heard)(this, catcherType_, &touch, &event);
}

bool QVCatcherNode::began(Touch& touch, Event& event) {
    const auto place = engine::placeOn(*this, touch.location);
    if (!place) return false;
    const RefPtr<Node> alive(this);
    // The last touch may have ended unheard, as when the room took it for panning.
    if (trackingGesture_) resetGestures();
    trackingGesture_ = gestureCompleted_ = false;
    bool claimed = checkTouchPos(*place) && onTouchBegan(&touch, &event);
    if (hasLiveGestures()) {
        for (auto& [name, gesture] : activeGestures_) {
            if (!checkTouchInGesturePoint(*place, gesture.point)) continue;
            gesture.completed = false;
            trackingGesture_ = claimed = true;
        }
        redrawRenderer();
    }
    if (claimed) tell(&QVCatcherNodeListener::onQVCatcherNodeTouchBegan, touch, event);
    lastPlace_ = touch.location;
    return claimed;
}

void QVCatcherNode::moved(Touch& touch, Event& event) {
    const auto place = engine::placeOn(*this, touch.location);
    if (!place) return;
    if (std::fabs(touch.location.x - lastPlace_.x) <= catcherMoveThreshold && std::fabs(touch.location.y - lastPlace_.y) <= catcherMoveThreshold) return;
    const RefPtr<Node> alive(this);
    Touch sinceLastTold = touch;
    sinceLastTold.previous = std::exchange(lastPlace_, touch.location);
    onTouchMoved(&sinceLastTold, &event);
    tell(&QVCatcherNodeListener::onQVCatcherNodeTouchMoved, sinceLastTold, event);
    // A quick finger is heard of so far apart that it has left some points behind by now.
    constexpr float stride = 20;
    const Vec2 before = engine::placeOn(*this, sinceLastTold.previous).value_or(*place), way = *place - before;
    for (float gone = 0; gone < way.length(); gone += stride) followGestures(before + way * (gone / way.length()), *place, false, sinceLastTold, event);
    followGestures(*place, *place, false, sinceLastTold, event);
}

void QVCatcherNode::ended(Touch& touch, Event& event) {
    const RefPtr<Node> alive(this);
    const auto place = engine::placeOn(*this, touch.location);
    if (place) followGestures(*place, *place, true, touch, event);
    if (gestureCompleted_ || touchDelegated_ || !place || !checkTouchPos(*place)) return cancelled(touch, event);
    onTouchEnded(&touch, &event);
    tell(&QVCatcherNodeListener::onQVCatcherNodeTouchEnded, touch, event);
    resetGestures();
    trackingGesture_ = false;
}

void QVCatcherNode::cancelled(Touch& touch, Event& event) {
    const RefPtr<Node> alive(this);
    onTouchCancelled(&touch, &event);
    tell(&QVCatcherNodeListener::onQVCatcherNodeTouchCancelled, touch, event);
    resetGestures();
    trackingGesture_ = gestureCompleted_ = false;
}

// --- Gestures

bool QVCatcherNode::checkTouchInGesturePoint(const Vec2& place, const sQVCatcherGesturePoint& point) {
    return point.isRect ? rectOf(point).contains(place) : place.distance(point.position) < point.radius;
}

void QVCatcherNode::followGestures(const Vec2& place, const Vec2& now, bool released, Touch& touch, Event& event) {
    if (!hasLiveGestures() || !trackingGesture_) return;
    for (const auto& [name, before] : std::map(activeGestures_)) {
        if (!isGestureActive(name) || before.completed || !checkTouchInGesturePoint(place, before.point)) continue;
        const sQVGestureInfo& gesture = gestures_[name];
        const size_t next = static_cast<size_t>(before.point.index) + 1;
        // What the finger is still on is reached there, and what it must be lifted on isn't reached in passing.
        const bool isPassing = place != now, mustBeLifted = gesture.completeOnRelease && next == gesture.points.size();
        if (isPassing && (mustBeLifted || checkTouchInGesturePoint(now, before.point))) continue;
        if (listener_ && !gesturesAsTaps_) listener_->onQVCatcherNodeGestureReachPoint(this, catcherType_, name, before.point, &touch, &event);
        if (!isGestureActive(name)) continue;
        if (next < gesture.points.size()) activeGestures_[name].point = gesture.points[next];
        else if (gesture.completeOnRelease == released) setGestureCompleted(name, touch, event);
        redrawRenderer();
    }
}

void QVCatcherNode::setGestureCompleted(const std::string& name, Touch& touch, Event& event) {
    gestureCompleted_ = activeGestures_[name].completed = true;
    if (gesturesAsTaps_) tell(&QVCatcherNodeListener::onQVCatcherNodeTouchEnded, touch, event);
    else if (listener_) listener_->onQVCatcherNodeGestureCompleted(this, catcherType_, name, &touch, &event);
}

void QVCatcherNode::enableAllGestures() {
    for (const auto& [name, gesture] : gestures_) enableGesture(name);
}

void QVCatcherNode::disableAllGestures() {
    activeGestures_.clear();
    gesturesToEnable_.clear();
    redrawRenderer();
}

void QVCatcherNode::resetGestures() {
    if (activeGestures_.empty()) return;
    for (auto& [name, active] : activeGestures_)
        if (const auto& points = gestures_[name].points; !points.empty()) active = {false, points.front()};
    redrawRenderer();
}

void QVCatcherNode::setIsSkipGestures(bool skip) {
    if (skipGestures_ == skip) return;
    skipGestures_ = skip;
    trackingGesture_ = false;
    resetGestures();
}

void QVCatcherNode::update(float) {
    if (gesturesToDisable_.empty() && gesturesToEnable_.empty()) return;
    for (const std::string& name : std::exchange(gesturesToDisable_, {})) activeGestures_.erase(name);
    for (const std::string& name : std::exchange(gesturesToEnable_, {})) {
        const auto gesture = gestures_.find(name);
        if (gesture != gestures_.end() && !gesture->second.points.empty()) activeGestures_.try_emplace(name, false, gesture->second.points.front());
    }
    redrawRenderer();
}

void QVCatcherNode::buildGesture(const std::string& name, const std::vector<Vec2>& corners, bool onRelease, const PointInitializer& initializer,
                                 const Size& size) {
    sQVGestureInfo& gesture = gestures_[name] = {onRelease, name, {}};
    for (const Vec2& corner : corners) {
        sQVCatcherGesturePoint point;
        point.index = static_cast<int>(gesture.points.size());
        point.position = corner;
        if (initializer) initializer(name, point, size == Size() ? getContentSize() : size);
        gesture.points.push_back(point);
    }
}

void QVCatcherNode::initAllGesturesFromPolies(const PointInitializer& initializer, const Size& size) {
    auto* polygons = BGDHelper::getModulePolygons(this, false);
    if (!polygons) return;
    for (const auto& [name, corners] : polygons->getPolyMap()) {
        const bool onReach = name.find("GE_") != std::string::npos;
        if (onReach || name.find("GER_") != std::string::npos) buildGesture(name, corners, !onReach, initializer, size);
    }
}

void QVCatcherNode::initGestureFromPoly(const std::string& name, const PointInitializer& initializer, const Size& size) {
    auto* polygons = BGDHelper::getModulePolygons(this, false);
    if (!polygons || !polygons->isPolyExists(name) || gestures_.contains(name)) return;
    buildGesture(name, polygons->getPoly(name), false, initializer, size);
    redrawRenderer();
}

void QVCatcherNode::setupGesturesPointsInfo() { initAllGesturesFromPolies(std::bind_front(&QVCatcherNode::gestureDotsInitializer, this)); }

void QVCatcherNode::gestureDotsInitializer(const std::string&, sQVCatcherGesturePoint& point, const Size&) const {
    const Size& size = getContentSize();
    point.isRect = pointsRect_;
    point.radius = pointsRadius_ * size.toVec().length() / 2;
    point.size = {pointsWidth_ * size.width, pointsHeight_ * size.height};
}

// --- Drawing, for whoever inspects a scene

void QVCatcherNode::redrawRenderer() {
    BDrawNode::redrawRenderer();
    if (!hasLiveGestures() || !isDrawVisible() || !getDrawRenderer()) return;
    for (const auto& [name, active] : activeGestures_) {
        if (active.completed) continue;
        for (const auto& point : gestures_[name].points) drawGesturePoint(point, active.point.index);
    }
}

void QVCatcherNode::drawGesturePoint(const sQVCatcherGesturePoint& point, int current) {
    constexpr int segments = 20;
    engine::DrawNode& pen = *getDrawRenderer();
    engine::Color4F color = getDrawColor();
    if (point.index != current) color.a /= 2;
    const bool passed = point.index < current;
    const engine::Rect rect = rectOf(point);
    if (point.isRect && passed) pen.drawSolidRect(rect.origin, {rect.maxX(), rect.maxY()}, color);
    else if (point.isRect) pen.drawRect(rect.origin, {rect.maxX(), rect.maxY()}, color);
    else if (passed) pen.drawSolidCircle(point.position, point.radius, segments, color);
    else pen.drawCircle(point.position, point.radius, segments, color);
}

// --- In views

namespace {

ParamNames catcherTypeChoices() {
    ParamNames names;
    for (const auto& [name, type] : catcherTypeNames) names.emplace_back(name, static_cast<int>(type));
    return names;
}

const NTypeInfo catcherInfo{
    .type = NT_QV_CATCHER, .name = "QVCatcherNode", .schema = {NT_QV_CATCHER, NT_DRAW_NODE, NT_NODE},
    .edit = {2, 1, 0, 3, 4, 5, 6, 7, 8}, .save = {0, 1, 2, 3, 4, 5, 6, 7, 8}, .crossTarget = {0, 1, 2, 3, 4, 5, 6, 7, 8},
};
const std::vector<NParam<QVCatcherNode>> catcherParams{
    listParam("type", eQVCatcherType::CLICK, &QVCatcherNode::setQVCatcherType, &QVCatcherNode::getQVCatcherType, catcherTypeChoices()),
    param("is_touchable", false, &QVCatcherNode::setIsTouchEnabled, &QVCatcherNode::isTouchEnabled),
    param("swal_touches", true, &QVCatcherNode::setIsSwallowTouches, &QVCatcherNode::isSwallowTouches),
    param("is_gp_rect", true, &QVCatcherNode::setIsGesturesPointsRect, &QVCatcherNode::isGesturesPointsRect),
    param("gp_radius", 1.0f, &QVCatcherNode::setGesturesPointsRadius, &QVCatcherNode::getGesturesPointsRadius),
    param("gp_width", 1.0f, &QVCatcherNode::setGesturesPointsWidth, &QVCatcherNode::getGesturesPointsWidth),
    param("gp_height", 1.0f, &QVCatcherNode::setGesturesPointsHeight, &QVCatcherNode::getGesturesPointsHeight),
    param("enable_all_gestures", false, &QVCatcherNode::setIsEnableAllGestures, &QVCatcherNode::isEnableAllGestures),
    param("gestures_as_taps", false, &QVCatcherNode::setIsCountGesturesAsTaps, &QVCatcherNode::isCountGesturesAsTaps),
};

class NAQVCatcherNode : public NAGameNode<QVCatcherNode> {
public:
    NAQVCatcherNode() : NAGameNode(catcherInfo, catcherParams) {}
};
const GameNodeAdapter<NAQVCatcherNode> catcherAdapter;

} // namespace
