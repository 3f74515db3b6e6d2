#include "Classes/Sessions/TutorialGameSessionProxy.h"

#include "Classes/Director/GameDirector.h"
#include "Classes/HiddenObjects/HOSessionLogic.h"
#include "Classes/Nodes/QVCatcherNode.h"
#include "Classes/Nodes/Story/QVStoryLineBBT.h"
#include "Classes/SceneTools/SessionParallaxerNode.h"
#include "Classes/SceneTools/SessionZoomerNode.h"
#include "Classes/Sessions/GameSession.h"
#include "Classes/Sessions/Scripts/LCSessionLogic.h"
#include "Classes/Sessions/SessionServices.h"
#include "Classes/Sessions/TeleportsController.h"

using engine::Vec2;

namespace {

const std::string lockName = "GS_TUTORIAL_PROXY";
constexpr float alignmentTimeScaleFactor = 1.5f;

} // namespace

TutorialGameSessionProxy::TutorialGameSessionProxy(TutorialGameSessionProxyListener& listener) : listener_(&listener) {}

TutorialGameSessionProxy::~TutorialGameSessionProxy() = default;

void TutorialGameSessionProxy::attach(GameSession* session) {
    if (aligning_) endAlignment();
    while (parallaxLockCount_ > 0) setPrallaxActive(true);
    unlockAllCatchers();
    unlockAllCharacters();
    unlockAllCollectibles();
    setStoryLineBBTsLocked(false);
    unlockTouches();
    if (zoomerLocked_) setSessionZoomerEnabled(true);

    if (session_) session_->setTutorialProxy(nullptr);
    session_ = session;
    if (session) session->setTutorialProxy(this);
}

bool TutorialGameSessionProxy::hasSession() const { return bool(session_); }
HOSessionLogic* TutorialGameSessionProxy::getHOSessionLogic() const { return session_ ? dynamic_cast<HOSessionLogic*>(session_->getSessionLogic()) : nullptr; }
LCSessionLogic* TutorialGameSessionProxy::getLCSessionLogic() const { return session_ ? dynamic_cast<LCSessionLogic*>(session_->getSessionLogic()) : nullptr; }
engine::Node* TutorialGameSessionProxy::getContainerNode() const { return session_.get(); }
bool TutorialGameSessionProxy::isSessionPaused() const { return session_ && session_->isSessionPaused(); }
bool TutorialGameSessionProxy::isTouchLocked() const { return session_ && session_->isLocksExists(); }
bool TutorialGameSessionProxy::isAnyTouchLayerExists() const { return getLCSessionLogic() && getLCSessionLogic()->isAnyTouchLayerExists(); }

void TutorialGameSessionProxy::openCloseUp(const std::string& closeup, const std::string& catcher) {
    if (session_) session_->openCloseup(closeup, GameContainer::calculateCatcherStartPos(session_->getCatcherNode(catcher)));
}

void TutorialGameSessionProxy::sendUniformEventToSessionLogic(const std::string& name, const BValue& value) {
    if (session_) session_->onReciveUniformEventFromTutorialProxy(name, value);
}

// --- Locks

// Under a name of its own, so that tutorial and script don't lift each other's.
void TutorialGameSessionProxy::lockTouches() {
    if (!session_) return;
    if (sessions::hud()) sessions::hud()->cancelInventoryItemDragging();
    session_->addUniqueTouchLock(lockName);
}

void TutorialGameSessionProxy::unlockTouches() { if (session_) session_->delUniqueTouchLock(lockName); }

void TutorialGameSessionProxy::lockAllCatchers() {
    if (!session_) return;
    catchersLocked_ = true;
    for (const std::string& name : session_->getCatcherNodesNames()) setCatcherLocked(name, true);
}

void TutorialGameSessionProxy::unlockAllCatchers() {
    catchersLocked_ = false;
    for (const auto& [name, enabled] : std::exchange(catcherStates_, {}))
        if (QVCatcherNode* catcher = session_ ? session_->getCatcherNode(name) : nullptr) catcher->setIsTouchEnabled(enabled);
}

void TutorialGameSessionProxy::setCatcherLocked(const std::string& name, bool locked) {
    QVCatcherNode* catcher = session_ ? session_->getCatcherNode(name) : nullptr;
    if (!catcher || catcher->isTouchEnabled() != locked) return;
    catcherStates_.try_emplace(name, catcher->isTouchEnabled());
    catcher->setIsTouchEnabled(!locked);
}

void TutorialGameSessionProxy::onCatcherSetEnable(const std::string& catcher, bool enabled) {
    catcherStates_[catcher] = enabled;
    if (catchersLocked_ && catcherLockEnabled_) setCatcherLocked(catcher, true);
}

void TutorialGameSessionProxy::lockAllCharacters() {
    LCSessionLogic* room = getLCSessionLogic();
    if (!room) return;
    for (const std::string& character : room->getCharactersSANames()) {
        if (room->isCharacterSAEnable(character)) lockedCharacters_.insert(character);
        room->setCharacterSAEnable(character, false);
    }
}

void TutorialGameSessionProxy::unlockAllCharacters() {
    for (const std::string& character : std::exchange(lockedCharacters_, {}))
        if (LCSessionLogic* room = getLCSessionLogic()) room->setCharacterSAEnable(character, true);
}

void TutorialGameSessionProxy::lockAllCollectibles() {
    collectiblesLocked_ = true;
    if (LCSessionLogic* room = getLCSessionLogic()) room->lockAllCollectibles();
}

void TutorialGameSessionProxy::unlockAllCollectibles() {
    if (LCSessionLogic* room = getLCSessionLogic(); std::exchange(collectiblesLocked_, false) && room) room->unlockAllCollectibles();
}

void TutorialGameSessionProxy::setStoryLineBBTsLocked(bool locked) {
    if (!session_) return;
    for (QVStoryLineBBT* text : session_->getStoryLineBBTVec()) text->setShowBBTLock(locked);
}

// --- The camera

SessionParallaxerNode* TutorialGameSessionProxy::parallaxer() const { return session_ ? session_->getSessionParallaxer() : nullptr; }
SessionZoomerNode* TutorialGameSessionProxy::zoomer() const { return session_ ? session_->getSessionZoomerNode() : nullptr; }

void TutorialGameSessionProxy::setPrallaxActive(bool active) {
    if (active && parallaxLockCount_ == 0) return;
    parallaxLockCount_ += active ? -1 : 1;
    if (parallaxer()) active ? parallaxer()->delLock(lockName) : parallaxer()->addLock(lockName);
}

void TutorialGameSessionProxy::alignSessionParallaxer(float delta) {
    if (!session_ || aligning_ || std::abs(delta) <= FLT_EPSILON) return;
    stopParallaxer(); // its end would pass for this one's
    aligning_ = true;
    lockTouches();
    listener_->onSessionParallaxerAlignStart();
    SessionParallaxerNode* camera = parallaxer();
    if (!camera) return onSessionParallaxerAlignFinish();
    camera->setParallaxerTimeScale(camera->getParallaxerTimeScale() * alignmentTimeScaleFactor);
    camera->setInterpolationType(GameDirector::getInstance().getAdaptiveScreenRatio() ? SessionParallaxerNode::EASE_OUT : SessionParallaxerNode::EASE_IN_OUT);
    camera->sessionParallaxMoveWithDelta(delta);
}

void TutorialGameSessionProxy::onSessionParallaxerAlignFinish() {
    if (!aligning_) return;
    endAlignment();
    listener_->onSessionParallaxerAlignFinish();
}

void TutorialGameSessionProxy::endAlignment() {
    aligning_ = false;
    unlockTouches();
    SessionParallaxerNode* camera = parallaxer();
    if (!camera) return;
    camera->setInterpolationType(SessionParallaxerNode::EASE_OUT);
    camera->setParallaxerTimeScale(camera->getParallaxerTimeScale() / alignmentTimeScaleFactor);
}

void TutorialGameSessionProxy::stopParallaxer() { if (parallaxer()) parallaxer()->stopParallaxMove(); }

void TutorialGameSessionProxy::setSessionZoomerEnabled(bool enabled) {
    zoomerLocked_ = !enabled;
    if (zoomer()) zoomer()->setEnableEvents(enabled && !session_->isCloseupOpened());
}

void TutorialGameSessionProxy::runSessionZoomIn(float seconds) { if (zoomer()) zoomer()->runSessionScaleAction(seconds, zoomer()->getScaleRangeMax()); }
void TutorialGameSessionProxy::runSessionZoomOut(float seconds) { if (zoomer()) zoomer()->runSessionScaleAction(seconds, zoomer()->getSessionBaseScale()); }

void TutorialGameSessionProxy::normalizeSessionZoomerPosAndScale(float seconds, float delay) {
    if (zoomer()) zoomer()->normalizeSessionPosAndScale(seconds, delay, true);
}

// --- Places

engine::Rect TutorialGameSessionProxy::getSceneVisibleRect() const { return parallaxer() ? parallaxer()->getSessionVisibleRect() : engine::Rect(); }
Vec2 TutorialGameSessionProxy::convertToWorldPos(const Vec2& point) const { return session_ ? session_->convertToWorldSpace(point) : Vec2(); }
Vec2 TutorialGameSessionProxy::convertToSessionPos(const Vec2& point) const { return session_ ? session_->convertToNodeSpace(point) : Vec2(); }

Vec2 TutorialGameSessionProxy::getCatcherWorldPos(const std::string& name) const {
    const QVCatcherNode* catcher = session_ ? session_->getCatcherNode(name) : nullptr;
    return catcher && catcher->getParent() ? catcher->getParent()->convertToWorldSpace(catcher->getPosition()) : Vec2();
}

std::vector<Vec2> TutorialGameSessionProxy::getCatcherWorldPoints(const std::string& name) const {
    const QVCatcherNode* catcher = session_ ? session_->getCatcherNode(name) : nullptr;
    return catcher ? catcher->getCatcherShapeWorldPoints() : std::vector<Vec2>();
}

Vec2 TutorialGameSessionProxy::getTeleportWorldPos(const std::string& name) const {
    return getTeleportByName(name) ? session_->getTeleportsController()->getTeleportWorldPos(name) : Vec2();
}

std::vector<Vec2> TutorialGameSessionProxy::getTeleportWorldPoints(const std::string& name) const {
    return getTeleportByName(name) ? session_->getTeleportsController()->getTeleportWorldPosPointsByTeleportName(name) : std::vector<Vec2>();
}

QVSceneTeleport* TutorialGameSessionProxy::getTeleportToPrevScene() const { return session_ ? session_->getTeleportToPrevScene() : nullptr; }
QVSceneTeleport* TutorialGameSessionProxy::getTeleportByName(const std::string& name) const { return session_ ? session_->getTeleportByName(name) : nullptr; }

// --- Hidden objects

engine::Node* TutorialGameSessionProxy::getHONodeToHint(const std::string& name) const {
    return getHOSessionLogic() ? getHOSessionLogic()->getNodeToHint(name) : nullptr;
}

std::string TutorialGameSessionProxy::getNextReleatedObjectName(const std::string& name) const {
    return getHOSessionLogic() ? getHOSessionLogic()->getNextReleatedObjectName(name) : "";
}

std::vector<std::pair<std::string, std::string>> TutorialGameSessionProxy::getRecordedHOList() const {
    std::vector<std::pair<std::string, std::string>> listed;
    if (HOSessionLogic* search = getHOSessionLogic())
        for (const sGHObjInfo& object : search->getRecordedHOList()) listed.emplace_back(object.info.id, object.containerName);
    return listed;
}
