#include "Classes/SceneTools/SessionZoomerNode.h"

#include "Classes/Audio/AudioManager.h"
#include "Classes/Data/DataManager.h"
#include "Classes/Gui/ScaleOffset.h"
#include "Classes/SceneTools/SceneHelper.h"
#include "Classes/Sessions/GameSession.h"
#include "engine/actions/Easing.h"
#include "engine/actions/Instants.h"

#include <cfloat>
#include <cmath>

using engine::Node;
using engine::RefPtr;
using engine::Touch;
using engine::Touches;
using engine::Vec2;

namespace {

constexpr int zoomGuardTag = 8932;                       // on the zoomer
constexpr int zoomMoveTag = 8934, zoomScaleTag = 8935; // on the session's node

constexpr float zoomTime = 0.2f;
constexpr float pinchToZoom = 20, travelToPan = 40;
constexpr float scalePerPinchedPoint = 0.002f, scalePerWheelStep = 0.1f;

RefPtr<engine::IntervalAction> gathering(RefPtr<engine::IntervalAction> action) { return engine::eased({engine::Ease::PowerIn, 1.5}, std::move(action)); }

} // namespace

SessionZoomerNode::SessionZoomerNode() : AudioProvider(AudioManager::getInstance()) {}

RefPtr<SessionZoomerNode> SessionZoomerNode::create(GameSession* session, const engine::Rect& zoomRect) {
    const auto zoomer = engine::make<SessionZoomerNode>();
    zoomer->scheduleUpdate();
    zoomer->setSession(session);
    zoomer->setZoomRect(zoomRect);
    return zoomer;
}

void SessionZoomerNode::setSession(GameSession* session) {
    session_ = session;
    updateNodePosAndScale();
    baseScale_ = sessionScale_;
}

void SessionZoomerNode::setEnableEvents(bool enabled) {
    if (!enabled) return stopWatching();
    watchTouches(*this);
    watchWheel([this](engine::MouseEvent& event) { onMouseScroll(event); });
}

void SessionZoomerNode::setIsZoomerActive(bool active) {
    if (std::exchange(active_, active) && !active) stopAllMove();
}

bool SessionZoomerNode::isSessionZoomed() const { return !atBase_ && std::fabs(sessionScale_ - baseScale_) > FLT_EPSILON; }
bool SessionZoomerNode::isZoomerInScale() const { return getActionByTag(zoomGuardTag); }

// --- Where the scene may be

Vec2 SessionZoomerNode::getMoveRangeMinWithScale(float scale) const { return zoomRect_.origin - zoomRect_.size.toVec() * ((magnification(scale) - 1) / 2); }
Vec2 SessionZoomerNode::getMoveRangeMaxWithScale(float scale) const { return zoomRect_.origin * magnification(scale); }

Vec2 SessionZoomerNode::clampPosition(const Vec2& position, float scale) const {
    const Vec2 low = getMoveRangeMinWithScale(scale), high = getMoveRangeMaxWithScale(scale);
    return {position.x > high.x ? high.x : std::max(position.x, low.x), position.y > high.y ? high.y : std::max(position.y, low.y)};
}

float SessionZoomerNode::clampScaleStep(float step) const { return std::max(std::min(step, maxScale_ - sessionScale_), minScale_ - sessionScale_); }

Vec2 SessionZoomerNode::withSessionsSigns(float scale) const { return {session_->getScaleX() > 0 ? scale : -scale, session_->getScaleY() > 0 ? scale : -scale}; }

void SessionZoomerNode::updateNodePosAndScale() {
    if (!session_) return;
    sessionPosition_ = session_->getPosition();
    sessionScale_ = std::fabs(session_->getScale());
}

// --- Zooming

void SessionZoomerNode::notifyZoomStarted(bool up) {
    if (up) atBase_ = false;
    listeners_.each([up](auto& listener) { up ? listener.onSessionZoomerStartZoomUp() : listener.onSessionZoomerStartZoomDown(); });
}

void SessionZoomerNode::notifyZoomEnded(bool up) {
    if (!up) atBase_ = true;
    listeners_.each([up](auto& listener) { up ? listener.onSessionZoomerEndsZoomUp() : listener.onSessionZoomerEndsZoomDown(); });
}

void SessionZoomerNode::setScaleForNode(float delta, const Vec2& focus, float duration) {
    // A scale that has been animated there and back is off by more than the smallest step of a float.
    constexpr float noStep = 1e-5f;
    if (!session_ || isZoomerInScale() || std::fabs(delta) <= noStep) return;
    const bool up = delta > 0;
    notifyZoomStarted(up);

    const float scale = up ? maxScale_ : baseScale_;
    const Vec2 position = clampPosition(sessionPosition_ + (focus - sessionPosition_) * (1 - scale / sessionScale_), scale);
    const Vec2 move = position - std::exchange(sessionPosition_, position);
    const Vec2 growth = withSessionsSigns(scale - std::exchange(sessionScale_, scale));
    if (duration <= FLT_EPSILON) {
        session_->setScaleX(withSessionsSigns(scale).x);
        session_->setScaleY(withSessionsSigns(scale).y);
        return session_->setPosition(position);
    }
    lockMainGui();
    incActionsCount();
    session_->runAction(engine::moveBy(duration, move))->setTag(zoomMoveTag);
    session_->runAction(ScaleOffset::create(duration, growth.x, growth.y))->setTag(zoomScaleTag);
    runAction(engine::sequence(engine::delay(duration), engine::call([this, up] { onZoomFinished(up); })))->setTag(zoomGuardTag);
}

void SessionZoomerNode::onZoomFinished(bool up) {
    const RefPtr<Node> alive(this);
    decActionsCount();
    if (!isInAction()) updateNodePosAndScale();
    unlockMainGui();
    notifyZoomEnded(up);
    pinchTotal_ = 0;
    forgetPinch();
}

void SessionZoomerNode::runSessionScaleAction(float duration, float scale) {
    if (!session_) return;
    const Vec2 scales = withSessionsSigns(scale);
    const bool up = std::fabs(scale - baseScale_) >= FLT_EPSILON;
    session_->runAction(gathering(engine::scaleTo(duration, scales.x, scales.y)));
    notifyZoomStarted(up);
    session_->runAction(engine::sequence(engine::delay(duration), engine::call([zoomer = engine::WeakPtr(this), up] {
        if (zoomer) zoomer->notifyZoomEnded(up);
    })));
}

void SessionZoomerNode::runSessionMoveAction(float duration, const Vec2& point) {
    if (session_) session_->runAction(gathering(engine::moveTo(duration, point)));
}

bool SessionZoomerNode::normalizeSessionPosAndScale(float duration, float delay, bool reactivate) {
    if (!session_ || session_->isCloseupOpened()) return false;
    const bool wasZoomed = !atBase_;
    setIsZoomerActive(false);
    runSessionScaleAction(duration / 2, baseScale_);
    runSessionMoveAction(duration / 2, SceneHelper::getScreenSize().toVec() / 2);
    runAction(engine::sequence(engine::delay(duration + delay), engine::call([this, reactivate] {
        const RefPtr<Node> alive(this);
        updateNodePosAndScale();
        notifyZoomEnded(false);
        if (reactivate) setIsZoomerActive(true);
    })));
    return wasZoomed;
}

void SessionZoomerNode::stopAllMove() {
    if (isZoomerInScale()) {
        unlockMainGui();
        stopActionByTag(zoomGuardTag);
        pinchTotal_ = 0;
        forgetPinch();
    }
    stopZoomNodeActionsStartedByZoomer();
    updateNodePosAndScale();
    actionsCount_ = 0;
    panVelocity_ = glideVelocity_ = {};
    gliding_ = false;
}

void SessionZoomerNode::stopZoomNodeActionsStartedByZoomer() {
    if (!session_) return;
    session_->stopAllActionsByTag(zoomMoveTag);
    session_->stopAllActionsByTag(zoomScaleTag);
}

SessionZoomerNode::sAnimScaleData SessionZoomerNode::calcualteAnimScaleData() const {
    const sGameMainInfo& tuning = DataManager::getInstance().getGameMainInfo();
    return {SceneHelper::getScreenSize().toVec() / 2, tuning.cuAppearanceScaleScene, tuning.cuAppearanceTime};
}

void SessionZoomerNode::pushAnimateScaleUp() {
    const sAnimScaleData step = scaleSteps_.emplace_back(calcualteAnimScaleData());
    runSessionScaleAction(step.duration, step.scale * baseScale_);
    runSessionMoveAction(step.duration, step.point);
}

void SessionZoomerNode::popAnimateScaleDown() {
    if (!session_ || scaleSteps_.empty()) return;
    float duration = scaleSteps_.back().duration;
    scaleSteps_.pop_back();
    const sAnimScaleData before = scaleSteps_.empty() ? sAnimScaleData{session_->getPosition(), baseScale_} : scaleSteps_.back();
    const float way = scaleSteps_.empty() ? baseScale_ - session_->getScale() : 1 - before.scale;
    if (duration == 0) duration = std::fabs(way) / DataManager::getInstance().getGameMainInfo().hoSceneScalingSpeed;
    runSessionScaleAction(duration, before.scale);
    runSessionMoveAction(duration, before.point);
}

// --- Fingers and the wheel

void SessionZoomerNode::onEventListenerTouchesMasterTouchesBegan(Master*, const Touches& touches, Touch*, engine::Event*) {
    lockTouchEventsPropagade(false);
    endGesture();
    if (!isListening()) return;
    pinchTotal_ = 0;
    panVelocity_ = glideVelocity_ = {};
    stopZoomNodeActionsStartedByZoomer();
    updateNodePosAndScale();
    if (touches.size() == 1 && touches[0]->id == 0) lastPanMove_ = {};
    else forgetPinch();
}

void SessionZoomerNode::onEventListenerTouchesMasterTouchesMoved(Master*, const Touches& touches, Touch*, engine::Event*) {
    if (!isListening()) return;
    if (!gestureStarted_) {
        if (touches.size() == 1 && !atBase_) travel_ += touches[0]->delta().length();
        gestureStarted_ = touches.size() == 2 || travel_ >= travelToPan;
        if (gestureStarted_) lockTouchEventsPropagade(true);
        return;
    }
    glideVelocity_ = {};
    if (touches.size() == 1) pan(*touches[0]);
    if (touches.size() == 2) pinch(touches);
}

void SessionZoomerNode::pan(const Touch& touch) {
    // A leap from rest is the other finger of a pinch taking over, not a wish to go there.
    constexpr float leap = 50;
    Vec2 way = touch.delta();
    if (lastPanMove_.length() < 1 && way.length() > leap) way = way / leap;
    const Vec2 position = clampPosition(sessionPosition_ + way / magnification(sessionScale_), sessionScale_);
    lastPanMove_ = position - std::exchange(sessionPosition_, position);
    session_->runAction(engine::moveBy(0.1, lastPanMove_))->setTag(zoomMoveTag);
    panVelocity_ = touch.delta() / 2;
    if (panVelocity_.length() < 3) panVelocity_ = {};
}

void SessionZoomerNode::pinch(const Touches& touches) {
    const float spread = pinchSpread(touches);
    takePinch(touches);
    panVelocity_ = {};
    pinchTotal_ += spread;
    if (std::fabs(pinchTotal_) > pinchToZoom) setScaleForNode(clampScaleStep(spread * scalePerPinchedPoint), pinchCenter(touches), zoomTime);
}

void SessionZoomerNode::onEventListenerTouchesMasterTouchesEnded(Master*, const Touches& touches, Touch*, engine::Event*) {
    endGesture();
    if (!isListening()) return;
    if (touches.size() == 1) {
        stopZoomNodeActionsStartedByZoomer();
        updateNodePosAndScale();
        glideVelocity_ = panVelocity_;
        lastPanMove_ = {};
        if (!std::exchange(gliding_, true)) incActionsCount();
    }
    if (touches.size() != 2) forgetPinch();
    panVelocity_ = {};
}

void SessionZoomerNode::endGesture() {
    gestureStarted_ = false;
    travel_ = 0;
}

void SessionZoomerNode::onMouseScroll(engine::MouseEvent& event) {
    if (!isActive() || !session_ || !active_ || !session_->getParent()) return;
    setScaleForNode(clampScaleStep(event.scroll.y * scalePerWheelStep), session_->getParent()->convertToNodeSpace(event.location), zoomTime);
    panVelocity_ = glideVelocity_ = {};
}

void SessionZoomerNode::update(float) {
    if (!gliding_ || !session_) return;
    if (std::fabs(glideVelocity_.x) <= 0.5f && std::fabs(glideVelocity_.y) <= 0.5f) {
        gliding_ = false;
        return decActionsCount();
    }
    sessionPosition_ = clampPosition(sessionPosition_ + glideVelocity_, std::fabs(session_->getScale()));
    session_->setPosition(sessionPosition_);
    glideVelocity_ *= 0.95f;
}
