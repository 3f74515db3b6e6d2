#include "Classes/Achievements/Collectibles/CollectibleObject.h"

#include "Classes/Achievements/AchievementsManager.h"
#include "Classes/Achievements/Collectibles/CollectibleObjectListener.h"
#include "Classes/Achievements/Collectibles/CollectiblesManager.h"
#include "Classes/Gui/NodeHelper.h"
#include "Classes/Inventory/ResourceAnimator.h"
#include "Classes/Nodes/GameTypes.h"
#include "Classes/Sessions/SessionServices.h"
#include "corvel/view/BGDHelper.h"
#include "corvel/view/NModulePolygons.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Composites.h"
#include "engine/input/EventDispatcher.h"
#include "engine/scene/Plane.h"
#include "engine/scene/Stage.h"

using namespace sessions;
using engine::Node;
using engine::Vec2;

namespace {
constexpr int beforeInventory = -6; // whose items hear before all nodes do, and only while the HUD isn't locked

CollectiblesManager& collections() { return CollectiblesManager::getInstance(); }
} // namespace

CollectibleObject::CollectibleObject(sCollectibleInfo* info, Node* node) : info_(info), node_(node) {}

CollectibleObject::~CollectibleObject() {
    stopListening();
    listener_ = nullptr;
    // No badge may come to take its lock away.
    if ((getLockingAmount() > 0 || flight_ == Flight::Over) && hud()) hud()->delInfoBadgeLock(info_->id);
    if (flight_ == Flight::UnderWay && animator_) animator_->stopAllRunningAnimations();
    if (!engine::Stage::exists()) return;
    engine::Stage::get().scheduler().unscheduleAll(this);
    for (const auto& listener : {touches_, nextTap_}) engine::Stage::get().events().remove(listener.get());
}

void CollectibleObject::init() {
    if (!info_ || !node_) return;
    const bool available = collections().isCollectibleCanBeTaken(info_->collectionID, info_->id);
    setGatherable(available && (info_->gatherableAtStart || gatherable_)); // what the room has uncovered stays so
    node_->setVisible(available && !collections().isCollectiblesShowBlocked());

    Node *before = node_->getChildByName("before"), *after = node_->getChildByName("after");
    if (available && before && after) {
        before_ = before;
        after_ = after;
        before->setVisible(true);
        after->setVisible(false);
    }
    if (available && !touches_) initTouchListener();
    recalcPolies();
}

void CollectibleObject::setGatherable(bool gatherable) { gatherable_ = gatherable && info_ && info_->state == COLLECTIBLE_NOT_TAKEN; }

bool CollectibleObject::isStoryPointDelayed(const std::string& point) { return info_ && !point.empty() && point == info_->storyPointAfterTakeAnim; }

// --- Touches

void CollectibleObject::initTouchListener() {
    touches_ = engine::TouchListener::create();
    touches_->setSwallowing(true);
    touches_->onBegan = [this](engine::Touch& touch, engine::Event&) { return takesTouchAt(touch.location); };
    touches_->onEnded = touches_->onCancelled = [this](engine::Touch& touch, engine::Event&) {
        if (takesTouchAt(touch.location)) takeCollectible();
    };
    engine::Stage::get().events().add(touches_, *node_);
}

bool CollectibleObject::takesTouchAt(const Vec2& world) const {
    return gatherable_ && touchEnabled_ && node_ && node_->isVisibleWithAncestors() && checkTouchPosition(world);
}

bool CollectibleObject::checkTouchPosition(const Vec2& world) const {
    const std::optional<Vec2> place = engine::placeOn(*node_, world);
    if (!place) return false;
    const NModulePolygons* polygons = BGDHelper::getModulePolygons(node_.get(), false);
    return polygons && polygons->isPolyExists("POLY") ? polygons->isPointInPoly("POLY", *place) : engine::Rect({}, node_->getContentSize()).contains(*place);
}

void CollectibleObject::recalcPolies() {
    if (NModulePolygons* polygons = BGDHelper::getModulePolygons(node_.get(), false)) polygons->convertPercentToOriginalPolyMap(false);
}

// --- Taking it

void CollectibleObject::takeCollectible() {
    if (!info_ || !node_) return;
    gatherable_ = false;
    collections().takeCollectible(info_);
    for (const std::string& point : {info_->storyPointBeforeTakeAnim, info_->storyPointAfterTakeAnim})
        if (!point.empty()) story().notifyStoryPointReached(point);

    // Both before the flight, which gives them back however soon it ends.
    if (hud()) hud()->addInfoBadgeLock(info_->id);
    lockHud();
    if (info_->flyAnimMode == CFM_BEFORE_TAKE_ANIM) runFlyAnimation();
    runTakeAnimation();
    hideShadowsAndPatches();

    if (listener_) listener_->onCollectibleObjectTaken(this);
    AchievementsManager::getInstance().achieve("ACH_COL_FIND");
}

void CollectibleObject::runTakeAnimation() {
    if (before_ && after_) {
        before_->setVisible(false);
        after_->setVisible(true);
        return runTakeActionAnim(*after_);
    }
    auto* skeleton = dynamic_cast<BSpineAnimation*>(node_.get());
    if (!skeleton || !skeleton->findAnimation(info_->takeTrackID)) return runTakeActionAnim(*node_);

    skeleton->setBSpineAnimationListener(this);
    skeleton->playTrack(info_->takeTrackID);
    if (skeleton->getNodeModule(GNM_SPINE_EXTENDED)) views().playActionTrack(skeleton, info_->takeTrackID);
}

void CollectibleObject::runTakeActionAnim(Node& node) {
    if (views().playActionTrack(&node, "take")) return node.setNodeExtListener(this);
    constexpr float seconds = 0.35f;
    node.runAction(engine::spawn(engine::scaleTo(seconds, node.getScale() * 1.5f), engine::fadeOut(seconds)));
    completeTakeAfter(seconds);
}

void CollectibleObject::completeTakeAfter(float seconds) {
    engine::Stage::get().scheduler().schedule(this, "TAKE", [this](float) { onTakeAnimationCompleted(); }, {.times = 1, .delay = seconds});
}

void CollectibleObject::hideShadowsAndPatches() {
    for (const auto& child : node_->getChildren()) {
        if (child->getCustomID() == "PATCH") child->setVisible(false);
        if (child->getCustomID() == "SHADOW") child->runAction(engine::fadeOut(0.3));
    }
}

void CollectibleObject::onBSpineAnimationTrackEvent(const std::string& track, engine::TrackEntry*, const std::string& name, const engine::SkeletonEvent*) {
    if (track == info_->takeTrackID && name == info_->takeEventID && info_->flyAnimMode == CFM_ON_SPINE_EVENT) runFlyAnimation();
}

void CollectibleObject::onBSpineAnimationTrackComplete(const std::string& track, engine::TrackEntry*) {
    if (track == info_->takeTrackID) onTakeAnimationCompleted();
}

void CollectibleObject::onNodeExtActionTrackCompleted(engine::NodeExt*, const std::string& track) {
    if (track == "take") onTakeAnimationCompleted();
}

void CollectibleObject::onTakeAnimationCompleted() {
    if (std::exchange(takeAnimationCompleted_, true)) return;
    stopListening();
    if (auto* skeleton = dynamic_cast<BSpineAnimation*>(node_.get())) skeleton->animIFStop();
    if (node_) node_->setVisible(false);
    if (info_->flyAnimMode == CFM_AFTER_TAKE_ANIM && !info_->storyPointAfterTakeAnim.empty()) distributeStoryPoint(info_->storyPointAfterTakeAnim);
    runFlyAnimation(); // at the latest, whatever it has waited for
}

void CollectibleObject::stopListening() {
    if (auto* skeleton = dynamic_cast<BSpineAnimation*>(node_.get())) skeleton->setBSpineAnimationListener(nullptr);
    for (Node* node : {node_.get(), after_.get()})
        if (node) node->clearNodeExtListener();
}

// --- Its flight

Vec2 CollectibleObject::getParticlesStartWorldPosition() const {
    return node_ ? node_->convertToWorldSpace(NodeHelper::getGraphPoint(node_.get(), "PARTICLES_START").value_or(middleOf(node_->getContentSize()))) : Vec2();
}

void CollectibleObject::runFlyAnimation() {
    if (flight_ != Flight::Due) return;
    flight_ = Flight::UnderWay;
    animator_ = hud() ? hud()->getResourceAnimator() : nullptr;
    if (animator_) hud()->runCollectibleFlyAnimation(getParticlesStartWorldPosition(), this);
    else unlockHud();
}

void CollectibleObject::lockHud() {
    lockMainGui();
    nextTap_ = engine::TouchListener::create();
    nextTap_->onBegan = [this](engine::Touch&, engine::Event&) {
        onTakeAnimationCompleted();
        if (flight_ == Flight::UnderWay && animator_) animator_->stopAllRunningAnimations();
        return false;
    };
    engine::Stage::get().events().add(nextTap_, beforeInventory);
}

void CollectibleObject::unlockHud() {
    unlockMainGui();
    if (const auto listener = std::exchange(nextTap_, nullptr)) engine::Stage::get().events().remove(listener.get());
}

void CollectibleObject::onResAnimFinished(eGivenResourceType type) {
    if (type != eGivenResourceType::COLLECTIBLE) return;
    flight_ = Flight::Over;
    unlockHud();
    if (hud() && collections().isCollectionReadyForClaim(info_->collectionID)) hud()->showNotificationMark();
    if (listener_) listener_->onCollectibleFlyAnimationCompleted(this);
}
