#include "Classes/Nodes/QVSceneTeleport.h"

#include "Classes/Audio/AudioManager.h"
#include "Classes/Audio/HoldSound.h"
#include "Classes/Data/DataManager.h"
#include "Classes/Profile/PlayerProfile.h"
#include "Classes/Resources/Packs/DlcGroupsManager.h"
#include "Classes/Resources/ViewsLoader.h"
#include "Classes/SceneTools/SceneHelper.h"
#include "Classes/Sessions/IGameSession.h"
#include "Classes/Story/StoryLine.h"
#include "corvel/files/BResourceManager.h"
#include "corvel/game/BGameManager.h"
#include "corvel/particles/BMagicParticle.h"
#include "corvel/view/BGDManager.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Composites.h"
#include "engine/render/Sprite.h"
#include "engine/text/Label.h"

using engine::Node;
using engine::RefPtr;
using engine::Vec2;

namespace {

// Of the actions on arrow and name.
enum SignAction { Showing, Announcing, Hiding };

constexpr int markZ = 1000;
constexpr float transitionSoundHold = 10; // it outlives the scene that starts it

BGDManager& viewManager() { return *BGameManager::getInstance()->getBGDManager(); }
const sGameMainInfo& signTimes() { return DataManager::getInstance().getGameMainInfo(); }

void discard(engine::WeakPtr<Node>& node) {
    if (Node* old = std::exchange(node, nullptr).get()) old->removeFromParent();
}

void stopFading(Node& sign, uint8_t opacity) {
    sign.stopAllActionsByTag(Showing);
    sign.stopAllActionsByTag(Hiding);
    sign.setOpacity(opacity);
}

} // namespace

QVSceneTeleport::QVSceneTeleport() : AudioProvider(AudioManager::getInstance()) {}

// Arrow and name may hang elsewhere by now, and the teleport may be a close-up's.
QVSceneTeleport::~QVSceneTeleport() {
    if (!session_) return;
    discard(arrow_);
    discard(nameLabel_);
}

bool QVSceneTeleport::init() {
    if (!QVCatcherNode::init()) return false;
    QVCatcherNode::setCatcherNodeListener(this);
    setAnchorPoint({0.5f, 0.5f});
    stormBegun_ = StoryLine::getInstance().isPointReached("CS_STORM_UPON_US@END");
    return true;
}

void QVSceneTeleport::onNodeAddChild(Node* child, const std::string& name, int) {
    if (name == "arrow" && dynamic_cast<engine::Sprite*>(child)) arrow_ = child;
    if (name != "name" || !dynamic_cast<engine::Label*>(child)) return;
    nameLabel_ = child;
    child->setOpacity(0);
    updateTeleportSceneNameLabel();
}

void QVSceneTeleport::onNodeRemoveChild(Node* child, const std::string&) {
    if (session_) return;
    if (arrow_ == child) arrow_ = nullptr;
    if (nameLabel_ == child) nameLabel_ = nullptr;
}

void QVSceneTeleport::onNodeSetup() {
    // The label was given the view's own text after it had been added.
    updateTeleportSceneNameLabel();
    if (nameLabel_) nameLabel_->setOpacity(0);
    arrowMarksOpenWay_ = arrow_ && arrow_->getOpacity() == 0;
    setSignsVisible(false);
    updateTeleport();
}

void QVSceneTeleport::setupWithGameSession(IGameSession* session, Node* parent) {
    if (!session || session_) return;
    session_ = session;
    const auto inSession = [&](const Vec2& place) { return session->convertWorldSpacePosToSessionSpace(convertToWorldSpace(place)); };
    if (nameLabel_) {
        const engine::Rect box = nameLabel_->getBoundingBox();
        signpost_.name = inSession(nameLabel_->getPosition());
        signpost_.nameLeft = signpost_.name.x - inSession(box.origin).x;
        signpost_.nameRight = inSession({box.maxX(), box.maxY()}).x - signpost_.name.x;
        SceneHelper::changeParentNodeWithPositionRecalc(nameLabel_.get(), parent);
    }
    if (arrow_) {
        const engine::Size& size = arrow_->getContentSize();
        const Vec2 tip = arrow_->getPosition() + Vec2(size.width, size.height / 2) - arrow_->getAnchorInPoints();
        signpost_.arrow = inSession(arrow_->getPosition());
        signpost_.tipDistance = signpost_.arrow.distance(inSession(tip));
        signpost_.angle = arrow_->getRotation();
        signpost_.arrowWidth = size.width;
        SceneHelper::changeParentNodeWithPositionRecalc(arrow_.get(), parent);
    } else {
        signpost_.arrow = signpost_.name;
    }
}

// --- Where it leads

void QVSceneTeleport::setTeleportSceneID(const std::string& id) {
    if (id.empty() || id == sceneID_) return;
    sceneID_ = id;
    modeID_.clear();
    updateTeleportSceneNameLabel();
    updateTeleport();
}

eSceneType QVSceneTeleport::getTeleportSceneType() const {
    const sSceneInfo* scene = DataManager::getInstance().getSceneInfo(sceneID_);
    return scene ? scene->type : ST_LOCATION;
}

void QVSceneTeleport::setIsTeleportEnabled(bool enabled) {
    if (std::exchange(enabled_, enabled) == enabled) return;
    updateTeleport();
    if (enabled) return showTeleportArrow(); // a script may open it while no padlock can be seen
    if (!arrowMarksOpenWay_) return;
    if (arrow_) arrow_->stopAllActionsByTag(Announcing); // the story may have turned while the way was being opened
    hideTeleportArrowAndName();
}

void QVSceneTeleport::onQVCatcherNodeTouchEnded(QVCatcherNode*, eQVCatcherType, engine::Touch*, engine::Event*) {
    const sSceneInfo* scene = DataManager::getInstance().getSceneInfo(sceneID_);
    if (!teleportListener_ || !session_ || !scene || !session_->isGameSceneIsReadyToOpenNewScene()) return;
    if (!enabled_) {
        if (scene->type == ST_LOCATION && !infoActionRunning_ && lockAnimation_ == LockAnimation::Idle) {
            playSpecSound(SSG_GUI, "PADLOCK_LOCK_GENERAL");
            playLockedAnimation();
        }
        return teleportListener_->onQVSceneTeleportDisabledClick(this);
    }
    if (!fakeItemID_.empty()) return teleportListener_->onQVSceneTeleportFakeOpenWithItem(this, fakeItemID_);
    teleportListener_->onQVSceneTeleportOpenSceneClick(this, sceneID_, modeID_);
    playTransitionSounds(scene->type);
}

// --- Sounds

void QVSceneTeleport::setTransitionSoundID(const std::string& id) {
    soundID_ = id;
    if (!transitionSound().empty()) cacheSpecSound(SSG_TRANSITIONS, transitionSound());
}

void QVSceneTeleport::setTransitionRainySoundID(const std::string& id) {
    rainySoundID_ = id;
    if (!id.empty() && !soundID_.empty() && DlcGroupsManager::getInstance().isDLCGroupReady("DLC5_reuse")) cacheSpecSound(SSG_TRANSITIONS, id);
}

void QVSceneTeleport::playTransitionSounds(eSceneType target) {
    stopSpecSound(SSG_HO_ITEMS, "HOS_SPARKLE");
    if (const std::string& sound = transitionSound(); !sound.empty()) {
        playSpecSound(SSG_TRANSITIONS, sound);
        runSpecSoundAction(SSG_TRANSITIONS, sound, HoldSound::create(transitionSoundHold).get());
    }
    if (target == ST_MINIGAME || target == ST_HIDDEN) playSpecSound(SSG_TRANSITIONS, "TRANSITION_DEFAULT");
}

void QVSceneTeleport::enablePlayHOSparksSound() {
    if (!std::exchange(playSparksSound_, true)) updateTeleport();
}

// --- Its look

void QVSceneTeleport::setContentSize(const engine::Size& size) {
    QVCatcherNode::setContentSize(size);
    updateTeleport();
}

void QVSceneTeleport::setParticleRelPos(const Vec2& position) {
    particlePosition_ = position;
    updateTeleport();
}

void QVSceneTeleport::setParticleScale(float scale) {
    particleScale_ = scale;
    updateTeleport();
}

void QVSceneTeleport::updateTeleportSceneNameLabel() {
    const sSceneInfo* scene = DataManager::getInstance().getSceneInfo(sceneID_);
    if (!scene || !nameLabel_) return;
    const BStringManager& strings = *BGameManager::getInstance()->getStringManager();
    static_cast<engine::Label&>(*nameLabel_).setString(scene->nameID.empty() ? sceneID_ : strings.getString(scene->nameID));
}

void QVSceneTeleport::updateTeleport() {
    const sSceneInfo* scene = DataManager::getInstance().getSceneInfo(sceneID_);
    if (!scene) return;
    if (scene->type == ST_HIDDEN) showSparkles();
    else discard(sparkles_);
    if (scene->type == ST_LOCATION) showPadlock();
    else discard(padlock_);
    if (Node* shutter = getChildByName("shut")) shutter->setVisible(!enabled_); // where the content dims what is shut
}

void QVSceneTeleport::placeOnMark(Node& node) const {
    node.setAnchorPoint({0.5f, 0.5f});
    node.setPosition(getContentSize().width * particlePosition_.x, getContentSize().height * particlePosition_.y);
}

void QVSceneTeleport::showSparkles() {
    if (playSparksSound_) stopSpecSound(SSG_HO_ITEMS, "HOS_SPARKLE");
    if (playSparksSound_ && enabled_) playSpecSound(SSG_HO_ITEMS, "HOS_SPARKLE");
    if (!sparkles_) {
        const auto sparkles = BMagicParticle::create(BGameManager::getInstance()->getResourceManager()->getResPath("PARTICLES_SHARE_PTC"), "ho2");
        if (!sparkles) return;
        sparkles->setEmitterPositionMode(EPM_PARTICLES_AND_EMITTER);
        sparkles->setIsLooped(true);
        sparkles->play();
        addChild(sparkles, markZ);
        sparkles_ = sparkles.get();
    }
    placeOnMark(*sparkles_);
    sparkles_->setContentSize(getContentSize());
    sparkles_->setScale(particleScale_ * SceneHelper::getContentScaleFactor());
    sparkles_->setVisible(enabled_);
}

void QVSceneTeleport::showPadlock() {
    if (!padlock_ && !padlockMissing_) {
        const RefPtr<Node> padlock = ViewsLoader::getInstance().createView("UI_TELEPORT_LOCK", "");
        if (padlock) addChild(padlock, markZ);
        padlock_ = padlock;
        padlockMissing_ = !padlock;
    }
    if (padlock_) placeOnMark(*padlock_);
    if (arrow_ && lockAnimation_ == LockAnimation::Pending) arrow_->setOpacity(0);
    setSignsVisible(arrowAllowed_);
}

// --- Arrow and name

void QVSceneTeleport::setSignsVisible(bool visible) {
    for (Node* sign : {arrow_.get(), nameLabel_.get()})
        if (sign) sign->setVisible(visible);
}

void QVSceneTeleport::updateVisibleRect(const engine::Rect& rect) {
    if (!session_) return;
    if (toPrevScene_ && rect.midX() != 0) setPositionX(getPositionX() + rect.midX() - getBoundingBox().midX());
    const TeleportSignpost::Placement placement = signpost_.place(rect, toPrevScene_);
    if (arrow_) arrow_->setPosition(placement.arrow);
    if (arrow_) arrow_->setRotation(placement.angle);
    if (nameLabel_ && placement.name) nameLabel_->setPosition(*placement.name);
    arrowAtEdge_ = placement.isArrowAtEdge;
}

bool QVSceneTeleport::isTouchedByArrow(const Vec2& place) const {
    constexpr float reach = 0.75f; // a finger is broader than the arrow
    return arrowAtEdge_ && isTouchEnabled() && arrow_ && arrow_->isVisibleWithAncestors() && arrow_->getOpacity() > 0 &&
           place.distance(arrow_->getPosition()) < reach * signpost_.arrowWidth;
}

void QVSceneTeleport::setArrowAndNameEnable(bool allowed) {
    arrowAllowed_ = allowed;
    updateTeleport();
    showTeleportArrow();
}

void QVSceneTeleport::showTeleportArrow() {
    if (!canShowArrow() || !arrow_ || arrow_->getActionByTag(Showing) || arrow_->getActionByTag(Announcing)) return;
    arrow_->stopAllActionsByTag(Hiding);
    arrow_->runAction(engine::fadeIn(signTimes().fadeTeleportArrowTime))->setTag(Showing);
}

void QVSceneTeleport::showTeleportArrowAndName() {
    if (!canShowArrow()) return;
    if (arrow_ && !arrow_->getActionByTag(Announcing)) stopFading(*arrow_, 255);
    if (!nameLabel_ || nameLabel_->getActionByTag(Announcing)) return;
    stopFading(*nameLabel_, 255);
    nameLabel_->runAction(engine::sequence(engine::delay(signTimes().showTeleportNameTime), engine::fadeOut(signTimes().fadeTeleportNameTime)))->setTag(Showing);
}

void QVSceneTeleport::hideTeleportArrowAndName() {
    for (Node* sign : {arrow_.get(), nameLabel_.get()}) {
        if (!sign || sign->getActionByTag(Hiding) || sign->getActionByTag(Announcing)) continue;
        sign->stopAllActionsByTag(Showing);
        sign->runAction(engine::fadeOut(signTimes().hideTeleportInfoTime))->setTag(Hiding);
    }
}

void QVSceneTeleport::runShowTeleportInfoAction() {
    Node* unlock = padlockPart("unlock");
    if (!arrowAllowed_ || !unlock) return;
    unlock->setNodeExtListener(this);
    const auto announce = [&](Node* sign, const std::string& track) {
        const RefPtr<engine::Action> action = sign ? viewManager().createActionTrack(unlock, track) : nullptr;
        if (action) sign->runAction(action)->setTag(Announcing);
        return action != nullptr;
    };
    announce(arrow_.get(), "show_arrow");
    if (!announce(nameLabel_.get(), "show_name")) return;
    infoActionRunning_ = true;
    nameLabel_->setOpacity(0);
    nameLabel_->setVisible(true);
}

// --- The padlock

Node* QVSceneTeleport::padlockPart(const std::string& name) const { return padlock_ ? padlock_->getChildByName(name) : nullptr; }

bool QVSceneTeleport::playPadlockTrack(const std::string& name) {
    Node* part = padlockPart(name);
    if (!part || !viewManager().playActionTrack(part, name)) return false;
    part->setNodeExtListener(this);
    return true;
}

void QVSceneTeleport::playLockedAnimation() {
    if (toPrevScene_ || !playPadlockTrack("locked")) return;
    padlockPart("locked")->setVisible(true);
    infoActionRunning_ = true;
}

bool QVSceneTeleport::startLockAnimation(bool locking) {
    if (lockAnimation_ != LockAnimation::Idle) return false;
    locking_ = locking;
    runLockAnimation();
    return lockAnimation_ != LockAnimation::Idle;
}

void QVSceneTeleport::runLockAnimation() {
    for (Node* sign : {arrow_.get(), nameLabel_.get()})
        if (sign) stopFading(*sign, 0);
    lockAnimation_ = LockAnimation::Pending;
    if (deferred_ || infoActionRunning_) return;
    // With no padlock to show it, the way opens or closes all the same.
    if (!playPadlockTrack(locking_ ? "lock" : "unlock")) {
        completeTrigeredLockerAnimation();
        return showTeleportArrow();
    }
    lockAnimation_ = LockAnimation::Playing;
    playSpecSound(SSG_GUI, locking_ ? "PADLOCK_LOCK" : "PADLOCK_UNLOCK");
}

void QVSceneTeleport::deferTrigeredLockerAnimation() {
    deferred_ = true;
    if (lockAnimation_ != LockAnimation::Playing) return;
    lockAnimation_ = LockAnimation::Pending;
    const std::string name = locking_ ? "lock" : "unlock";
    Node* part = padlockPart(name);
    if (!part) return;
    viewManager().stopActionTrack(part, name);
    part->setVisible(false);
}

void QVSceneTeleport::renewTrigeredLockerAnimation() {
    deferred_ = false;
    if (lockAnimation_ == LockAnimation::Pending) runLockAnimation();
}

void QVSceneTeleport::completeTrigeredLockerAnimation() {
    if (lockAnimation_ == LockAnimation::Pending) locking_ ? onLockAnimCompleted() : onUnlockAnimCompleted();
}

void QVSceneTeleport::onLockAnimCompleted() {
    const RefPtr<Node> alive(this);
    lockAnimation_ = LockAnimation::Idle;
    // The listener has the last word: the story may have turned meanwhile.
    PlayerProfile::getInstance().setSceneUnlock(sceneID_, false);
    if (teleportListener_) teleportListener_->onLockAnimationFinish(this);
}

void QVSceneTeleport::onUnlockAnimCompleted() {
    const RefPtr<Node> alive(this);
    lockAnimation_ = LockAnimation::Idle;
    runShowTeleportInfoAction();
    PlayerProfile::getInstance().setSceneUnlock(sceneID_, true);
    if (teleportListener_) teleportListener_->onLockAnimationFinish(this);
}

void QVSceneTeleport::onInfoActionEnded() {
    infoActionRunning_ = false;
    if (lockAnimation_ == LockAnimation::Pending) runLockAnimation();
}

void QVSceneTeleport::onNodeExtActionTrackCompleted(engine::NodeExt*, const std::string& track) {
    if (track == "lock") onLockAnimCompleted();
    else if (track == "unlock") onUnlockAnimCompleted();
    else if (track == "locked" || track == "show_name") onInfoActionEnded();
    else if (track == "show") onHintHighlightFinish();
}

// --- Hints

void QVSceneTeleport::runHighlight() {
    Node* hint = getChildByName("hint");
    if (!hint) return;
    hint->setNodeExtListener(this);
    hint->setVisible(true);
    viewManager().playActionTrack(hint, "show");
}

void QVSceneTeleport::stopHighlight() {
    Node* hint = getChildByName("hint");
    if (!hint) return;
    viewManager().stopActionTrack(hint, "show");
    hint->setVisible(false); // else it would stay as bright as it just was
}

void QVSceneTeleport::onHintHighlightFinish() {
    if (teleportListener_) teleportListener_->onHintHighlightFinish(this);
}
