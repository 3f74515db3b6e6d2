#include "Classes/SceneTools/SessionParallaxerNode.h"

#include "Classes/Data/DataManager.h"
#include "Classes/Director/GameDirector.h"
#include "Classes/Nodes/GameTypes.h"
#include "Classes/Nodes/QVCatcherNode.h"
#include "Classes/Nodes/QVParallaxUnit.h"
#include "Classes/SceneTools/SceneHelper.h"
#include "Classes/SceneTools/Tapping.h"
#include "Classes/Sessions/GameSession.h"
#include "corvel/scenes/BScene.h"
#include "engine/actions/Easing.h"
#include "engine/input/EventDispatcher.h"
#include "engine/scene/Stage.h"

#include <algorithm>
#include <cfloat>
#include <cmath>

using engine::Node;
using engine::Rect;
using engine::RefPtr;
using engine::Touch;
using engine::Touches;
using engine::Vec2;

namespace {

constexpr float linearSpeed = 300;

const sGameMainInfo& tuning() { return DataManager::getInstance().getGameMainInfo(); }
float screenWidth() { return SceneHelper::getScreenSize().width; }
float screenHeight() { return SceneHelper::getScreenSize().height; }

// The room doesn't move under a tap.
float dragged(float way) {
    const float roll = tapping::longestRoll();
    return way - std::clamp(way, -roll, roll);
}

int depthOf(int z) { return std::max(z % 10000 / 100, 0); }

bool isStrokingSomething() {
    return std::ranges::any_of(engine::Stage::get().events().getTouchedNodes(), [](const Node* touched) {
        const auto* catcher = dynamic_cast<const QVCatcherNode*>(touched);
        return catcher && catcher->isTrackingGesture();
    });
}

bool isParallaxUnit(const Node& node) { return node.getTypeID() == NT_PARALLAX_SPRITE || node.getTypeID() == NT_PARALLAX_SPINE; }

} // namespace

SessionParallaxerNode::SessionParallaxerNode() { addLockersTracker(this); }

SessionParallaxerNode::~SessionParallaxerNode() {
    destroying_ = true;
    delLockersTracker(this);
}

RefPtr<SessionParallaxerNode> SessionParallaxerNode::create(GameSession* session) {
    const auto parallaxer = engine::make<SessionParallaxerNode>();
    parallaxer->setGameSession(session);
    return parallaxer;
}

void SessionParallaxerNode::initParallaxer() {
    setupParallax();
    scheduleUpdate();
    moveThreshold_ = screenHeight() * 0.005f;
    if (session_ && parallaxEnabled_)
        for (const auto& child : session_->getChildren())
            if (isParallaxUnit(*child)) addUnit(*child, 0);
    setEnableEvents(true);
}

void SessionParallaxerNode::setupParallax() {
    if (!session_) return;
    calculateParallaxDelimiter();
    sensitivity_ = tuning().sessionParallaxSensitive;
    const float overhang = std::max(session_->getContentSize().width - screenWidth(), 0.0f) / 2;
    leftBorder_ = screenWidth() / 2 - overhang;
    rightBorder_ = screenWidth() / 2 + overhang;
    if (overhang < FLT_EPSILON) parallaxEnabled_ = false;
}

// On every screen the layers have parted as far at the room's ends as they do on the widest, for which rooms are drawn.
void SessionParallaxerNode::calculateParallaxDelimiter() {
    delimiter_ = 500;
    GameDirector& director = GameDirector::getInstance();
    if (director.getNearestScreenRatio() == GameDirector::SR_19_5X9) return;
    const float width = session_->getContentSize().width;
    const float overhangOnWidest = width - screenWidth() * 19.5f / (director.getScreenRatioValue() * 9);
    delimiter_ = overhangOnWidest > 0 && width > screenWidth() ? delimiter_ * (width - screenWidth()) / overhangOnWidest : INFINITY;
}

// --- Layers

float SessionParallaxerNode::parallaxFactor(int z) const { return parallaxEnabled_ ? static_cast<float>(depthOf(z)) * sensitivity_ / delimiter_ : 0; }

float SessionParallaxerNode::distanceFromMiddle() const { return session_->getPositionX() - screenWidth() / 2; }

void SessionParallaxerNode::addUnit(Node& node, float shift) {
    auto* unit = dynamic_cast<QVParallaxUnit*>(&node);
    if (!unit || std::ranges::any_of(units_, [&](const auto& known) { return known.first == &node; })) return;
    unit->initUnit(depthOf(node.getLocalZ()) == 0 ? 1 : parallaxFactor(node.getLocalZ()), (rightBorder_ - leftBorder_) / 2);
    unit->setParallaxNodePosX(node.getPositionX() - shift);
    units_.emplace_back(&node, unit);
}

void SessionParallaxerNode::onChildAdded(Node* node) {
    if (!node || !session_ || !parallaxEnabled_) return;
    if (isParallaxUnit(*node)) addUnit(*node, calcNodeParallaxShift(node->getLocalZ(), distanceFromMiddle()));
    else actualizePositionForChild(node);
}

void SessionParallaxerNode::onChildDeleted(Node* node) {
    std::erase_if(units_, [&](const auto& unit) { return !unit.first || unit.first == node; });
    heldBack_.erase(node);
}

void SessionParallaxerNode::actualizePositionForChild(Node* node) {
    if (!node || !session_) return;
    if (const float shift = calcNodeParallaxShift(node->getLocalZ(), distanceFromMiddle()); shift != 0) node->setPositionX(node->getPositionX() - shift);
}

void SessionParallaxerNode::addParallaxWithSceneNode(Node* node, float minFactor) {
    if (!node || !session_ || !SceneHelper::getCurrentScene()) return;
    const Rect visible = getSessionVisibleRect();
    const float width = node->getContentSize().width * node->getScaleX();
    const float left = node->getPositionX() - node->getAnchorPoint().x * width;
    const float gap = std::max(std::min(left - visible.minX(), visible.maxX() - left - width), 0.0f);
    const float overhang = (session_->getBoundingBox().size.width - visible.size.width) / 2;
    heldBack_[node] = std::max(overhang > 0 ? 1 - gap / overhang : 1, minFactor);
}

void SessionParallaxerNode::shiftLayers(float step) {
    for (const auto& child : session_->getChildren()) {
        if (isParallaxUnit(*child)) continue;
        const auto held = heldBack_.find(child.get());
        const float factor = held != heldBack_.end() ? -held->second : parallaxFactor(child->getLocalZ());
        if (factor != 0) child->setPositionX(child->getPositionX() + step * factor);
    }
    for (const auto& [node, unit] : units_)
        if (node) unit->setParallaxNodePosX(node->getPositionX() + step * parallaxFactor(node->getLocalZ()));
}

// --- Moving

Rect SessionParallaxerNode::getSessionVisibleRect() const { return session_ ? SceneHelper::getVisibleRectIn(*session_) : Rect(); }

// Only the border that lies ahead counts: rounding may leave the room a hair beyond the one behind it.
float SessionParallaxerNode::clampDeltaByCheckingBorders(float delta) const {
    if (!session_) return delta;
    const float x = session_->getPositionX();
    return std::clamp(delta, std::min(leftBorder_ - x, 0.0f), std::max(rightBorder_ - x, 0.0f));
}

bool SessionParallaxerNode::sessionParallaxMove(float step) {
    const bool arrives = std::fabs(pending_) <= screenHeight() * 0.00065f || std::fabs(step) >= std::fabs(pending_);
    const float wanted = arrives ? pending_ : step;
    step = clampDeltaByCheckingBorders(wanted);
    const bool goesOn = !arrives && step == wanted;
    if (!session_) return goesOn;

    pending_ -= step;
    session_->setPositionX(session_->getPositionX() + step);
    if (parallaxEnabled_) shiftLayers(step);
    const Rect visible = getSessionVisibleRect();
    listeners_.each([&](auto& listener) { listener.onsessionParallaxerUpdateVisibleRect(visible); });
    return goesOn;
}

float SessionParallaxerNode::nextStep(float seconds) {
    const float time = timeScale_ * seconds;
    switch (interpolation_) {
    case EASE_IN_OUT:
        easedRemaining_ -= seconds;
        if (easedRemaining_ <= 0) return pending_;
        return pending_ - easedTotal_ * static_cast<float>(engine::Curve(engine::Ease::QuarticInOut)(easedRemaining_ / easedDuration_));
    case LINEAR: return std::copysign(time * linearSpeed, pending_);
    case EASE_OUT: break;
    }
    // A share of what is left, and an even pace for the last bit, which would never end otherwise.
    if (std::fabs(pending_) > moveThreshold_) return time * pending_;
    return std::copysign(time * moveThreshold_ * 0.002f * screenHeight(), pending_);
}

void SessionParallaxerNode::update(float seconds) {
    if (!isMoving()) return;
    moving_ = true;
    const RefPtr<Node> alive(this);
    if (!sessionParallaxMove(nextStep(seconds)) && moving_) finishMove();
}

void SessionParallaxerNode::sessionParallaxMoveWithDelta(float delta) {
    if (std::fabs(delta) <= moveThreshold_) return notifyMoveFinished();
    pending_ = clampDeltaByCheckingBorders(delta);
    if (!savedInterpolation_) savedInterpolation_ = interpolation_;
    interpolation_ = GameDirector::getInstance().getAdaptiveScreenRatio() ? EASE_OUT : EASE_IN_OUT;
    easedTotal_ = pending_;
    const float speed = tuning().parallaxBezierRelativeSpeed * screenHeight();
    easedRemaining_ = easedDuration_ = speed > 0 ? std::fabs(pending_) / speed : 0;
    if (std::fabs(pending_) > moveThreshold_) return;
    sessionParallaxMove(pending_);
    finishMove();
}

void SessionParallaxerNode::stopParallaxMove() {
    if (moving_) finishMove();
}

void SessionParallaxerNode::finishMove() {
    moving_ = false;
    pending_ = 0;
    restoreInterpolation();
    notifyMoveFinished();
}

// A listener may answer with the next scroll, which is not the one that has ended.
void SessionParallaxerNode::notifyMoveFinished() {
    if (!session_) return;
    const RefPtr<Node> alive(this);
    const bool custom = isCustomSceneScrollActive();
    const Vec2 position = session_->getPosition();
    listeners_.each([&](auto& listener) { listener.onSessionParallaxerFinishMove(position); });
    if (custom && isCustomSceneScrollActive()) stopSceneCustomScroll();
}

void SessionParallaxerNode::alignSession(float percent) {
    if (!session_ || isMoving()) return;
    pending_ = -distanceFromMiddle() - percent * (rightBorder_ - leftBorder_) / 2;
    sessionParallaxMove(pending_);
    pending_ = 0;
}

void SessionParallaxerNode::runCustomSceneScrollWithAlignmentPercent(const std::string& name, float percent) {
    if (session_) runCustomSceneScrollWithDelta(name, -distanceFromMiddle() - percent * (session_->getContentSize().width - screenWidth()) / 2);
}

void SessionParallaxerNode::runCustomSceneScrollWithDelta(const std::string& name, float delta) {
    if (isCustomSceneScrollActive()) return;
    stopParallaxMove();
    customScroll_ = name;
    sessionParallaxMoveWithDelta(delta);
}

void SessionParallaxerNode::stopSceneCustomScroll() {
    const std::string name = std::exchange(customScroll_, {});
    restoreInterpolation();
    if (session_) listeners_.each([&](auto& listener) { listener.onSessionParallaxerCustomScrollFinished(name); });
}

void SessionParallaxerNode::setInterpolationType(eInterpolationType type) {
    interpolation_ = type;
    savedInterpolation_.reset();
}

void SessionParallaxerNode::restoreInterpolation() { setInterpolationType(savedInterpolation_.value_or(interpolation_)); }

// --- The finger only adds to the way still to go; the frames that follow use it up.

void SessionParallaxerNode::setEnableEvents(bool enabled) {
    followsFinger_ = false;
    // One whose room has closed must not take the next room's place when its last lock goes.
    if (enabled && !destroying_ && getParent() && !isLocked()) watchTouches(*this);
    else stopWatching();
}

// The room has come along with the finger: what lies there would take the end of the gesture for a tap.
void SessionParallaxerNode::onLocked() {
    if (followsFinger_) engine::Stage::get().events().cancelTouches();
    setEnableEvents(false);
}

void SessionParallaxerNode::onEventListenerTouchesMasterTouchesBegan(Master*, const Touches&, Touch*, engine::Event*) { lockTouchEventsPropagade(false); }

void SessionParallaxerNode::onEventListenerTouchesMasterTouchesMoved(Master*, const Touches&, Touch* touch, engine::Event*) {
    if (cameraLocked_ || touch->id != 0 || !session_) return;
    if (!followsFinger_ && isStrokingSomething()) return; // that doesn't take the room along
    const float way = dragged(touch->location.x - touch->start.x);
    pending_ += (way - dragged(touch->previous.x - touch->start.x)) * tuning().sceneScrollingSpeed;
    if (way == 0) return;
    followsFinger_ = true;
    lockTouchEventsPropagade(true);
}

void SessionParallaxerNode::onEventListenerTouchesMasterTouchesEnded(Master*, const Touches&, Touch* touch, engine::Event*) {
    if (touch->id != 0) return;
    followsFinger_ = false;
    if (!tapping::isTap(*touch)) return;
    if (session_) session_->showEnabledTeleportCatchersName();
    listeners_.each([](auto& listener) { listener.onSessionParallaxerReceivedTap(); });
}

void SessionParallaxerNode::onEventListenerTouchesMasterTouchesCanceled(Master* master, const Touches& touches, Touch* touch, engine::Event* event) {
    onEventListenerTouchesMasterTouchesEnded(master, touches, touch, event);
}
