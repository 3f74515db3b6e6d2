#include "Classes/Sessions/TeleportsController.h"

#include "Classes/Data/DataManager.h"
#include "Classes/Memories/MemoriesManager.h"
#include "Classes/Nodes/QVSceneTeleport.h"
#include "Classes/SceneTools/Tapping.h"
#include "Classes/Sessions/GameSession.h"
#include "Classes/Sessions/SessionServices.h"
#include "corvel/scenes/BSceneManager.h"
#include "engine/core/TakeOut.h"
#include "engine/input/EventDispatcher.h"
#include "engine/scene/Stage.h"

#include <algorithm>
#include <functional>
#include <utility>

using namespace sessions;
using engine::RefPtr;
using engine::Vec2;

namespace {

void saveVisibilitySate(QVSceneTeleport& teleport, bool visible) {
    teleport.setArrowAndNameEnable(visible);
    profile().setSceneTeleportArrowVisible(teleport.getTeleportSceneID(), visible);
}

void saveCompletedSwitcher(const std::string& id, bool show, QVSceneTeleport& teleport) {
    saveVisibilitySate(teleport, show);
    profile().setTeleportArrowActionComplete(teleport.getTeleportSceneID(), teleport.getTeleportSceneModeID(), id);
}

// Never without its outcome: a trigger that is done isn't loaded again, and the scene would stay as it is for good.
void saveCompletedTriger(const std::string& id, eTeleportLockAnim outcome, const QVSceneTeleport& teleport) {
    profile().setTeleportLockAnimTriggerComplete(teleport.getTeleportSceneID(), teleport.getTeleportSceneModeID(), id);
    if (outcome != TLA_NONE) profile().setSceneUnlock(teleport.getTeleportSceneID(), outcome == TLA_UNLOCK);
}

template <class Fits> QVSceneTeleport* firstOf(const std::vector<QVSceneTeleport*>& teleports, Fits&& fits) {
    const auto found = std::ranges::find_if(teleports, fits);
    return found == teleports.end() ? nullptr : *found;
}

std::vector<Vec2> outlineOf(const QVSceneTeleport* teleport) { return teleport ? teleport->getCatcherShapeWorldPoints() : std::vector<Vec2>(); }

// The middle of an exit. Where its outline leaves that out, the middle of a line that cuts off one of its corners: any outline has one inside.
Vec2 placeWithin(const QVSceneTeleport& teleport) {
    Vec2 place = teleport.convertToWorldSpace(teleport.getContentSize().toVec() / 2);
    const std::vector<Vec2> corners = outlineOf(&teleport);
    for (size_t i = 0; i < corners.size() && !teleport.checkTouchWorldPos(place); ++i) place = (corners[i] + corners[(i + 2) % corners.size()]) / 2;
    return place;
}

bool isCutsceneRunning() { return hud() && hud()->isAutoActionExist(); }

} // namespace

RefPtr<TeleportsController> TeleportsController::create(GameSession& session) {
    return RefPtr<TeleportsController>::adopt(new TeleportsController(session));
}

TeleportsController::TeleportsController(GameSession& session) : session_(session) {
    setName("teleports_controller");
    if (hud()) hud()->addMainGuiListener(this);
    profile().addPlayerProfileListener(this);
    story().addStoryLineListener(this);

    const auto touches = engine::TouchListener::create();
    touches->setSwallowing(true);
    touches->onBegan = [this](engine::Touch& touch, engine::Event&) { return findTeleportByArrow(touch.location) != nullptr; };
    touches->onEnded = [this, arrows = touches.get()](engine::Touch& touch, engine::Event&) {
        const QVSceneTeleport* teleport = tapping::isTap(touch) ? findTeleportByArrow(touch.start) : nullptr;
        if (!teleport) return;
        // What the room may have laid over the exit answers in its place, but no other arrow that lies there.
        arrows->setEnabled(false);
        engine::Stage::get().events().tap(session_, placeWithin(*teleport));
        arrows->setEnabled(true);
    };
    engine::Stage::get().events().add(touches, *this);
}

TeleportsController::~TeleportsController() {
    if (hud()) hud()->delMainGuiListener(this);
    profile().delPlayerProfileListener(this);
    eachTeleport([](QVSceneTeleport& teleport) { teleport.setQVSceneTeleportListener(nullptr); });
}

// Those of close-ups come and go.
template <class Visit> void TeleportsController::eachTeleport(Visit&& visit) {
    for (auto& [sceneID, info] : teleports_)
        if (const RefPtr<QVSceneTeleport> teleport = info.teleport.get()) visit(*teleport);
}

void TeleportsController::registerSceneTeleport(QVSceneTeleport* teleport) {
    if (!teleport) return;
    const std::string& sceneID = teleport->getTeleportSceneID();
    const std::string modeID = profile().getSceneMode(sceneID);
    teleport->setTeleportSceneModeID(modeID.empty() ? "DEFAULT" : modeID);
    teleport->setupWithGameSession(&session_, this);
    teleport->setQVSceneTeleportListener(this);
    teleport->setIsTouchEnabled(true);

    const bool leavesMemory = teleport->getTeleportSceneType() == ST_LOCATION && profile().getCurrentGamePart() == "MEMORIES" &&
                              !MemoriesManager::getInstance().isSceneModeFromMemories(modeID);
    teleport->setIsTeleportEnabled(profile().isSceneUnlock(sceneID) && !leavesMemory);
    teleports_[sceneID] = {.teleport = teleport};
}

void TeleportsController::setupStartState() {
    if (const BScene* scene = BGameManager::getInstance()->getSceneManager()->getCurrentScene())
        onsessionParallaxerUpdateVisibleRect({convertToNodeSpace(scene->getPosition()), scene->getContentSize()});

    for (auto& [sceneID, info] : teleports_) {
        if (!info.teleport) continue;
        info.teleport->setArrowAndNameEnable(profile().isSceneTeleportArrowVisible(sceneID));
        const sSceneInfo* scene = DataManager::getInstance().getSceneInfo(sceneID);
        const sSceneModeInfo* mode = scene ? findById(scene->modes, info.teleport->getTeleportSceneModeID()) : nullptr;
        if (!mode) continue;
        if (!info.teleport->isTeleportToPrevScene()) loadLockTriggers(info, *mode);
        loadArrowSwitchers(info, *mode);
    }
}

// --- Triggers and switchers

void TeleportsController::loadLockTriggers(sTeleportInfo& info, const sSceneModeInfo& mode) {
    for (const sTeleportLockAnimTriger& record : mode.teleportLockTrigers) {
        LockTrigger trigger{record.id, record.animType, record.arrowAction, storyGoal(record.startCondition), storyGoal(record.finishCondition)};
        const bool done = trigger.start.isReached() && profile().isTeleportLockAnimTriggerComplete(info.teleport->getTeleportSceneID(), mode.id, record.id);
        if (!done && !trigger.finish.isReached()) info.triggers.push_back(std::move(trigger));
    }
}

void TeleportsController::loadArrowSwitchers(sTeleportInfo& info, const sSceneModeInfo& mode) {
    for (const sTeleportArrowVisibilitySwitcherInfo& record : mode.teleportArrowSwitchers) {
        if (record.actionType == TAA_NONE || profile().isTeleportArrowActionComplete(info.teleport->getTeleportSceneID(), mode.id, record.id)) continue;
        info.switchers.push_back({record.id, record.actionType == TAA_SHOW, storyGoal(record.activateCondition)});
    }
    checkArrowsVisibilitySwitchers(info);
}

void TeleportsController::checkStory() {
    const RefPtr<Node> alive(this);
    for (auto& [sceneID, info] : teleports_) checkTeleportsLockAnimTrigers(info);
    for (auto& [sceneID, info] : teleports_) checkArrowsVisibilitySwitchers(info);
}

void TeleportsController::checkTeleportsLockAnimTrigers(sTeleportInfo& info) {
    const auto due = engine::takeOut(info.triggers, [](const LockTrigger& trigger) { return trigger.start.isReached() || trigger.finish.isReached(); });
    for (const LockTrigger& trigger : due)
        if (info.teleport && trigger.start.isReached()) fire(info, trigger);
}

void TeleportsController::fire(sTeleportInfo& info, const LockTrigger& trigger) {
    QVSceneTeleport& teleport = *info.teleport;
    const bool busy = !info.startedTrigger.empty();
    if (trigger.animation != TLA_NONE) info.outcome = trigger.animation;
    // Noted beforehand: a teleport without a padlock is done at once.
    if (!busy && trigger.animation != TLA_NONE) info.startedTrigger = trigger.id;
    const bool plays = !busy && trigger.animation != TLA_NONE && (trigger.animation == TLA_UNLOCK ? teleport.playUnlockAnimation() : teleport.playLockAnimation());
    if (trigger.arrowAction != TAA_NONE) saveVisibilitySate(teleport, trigger.arrowAction == TAA_SHOW);
    if (plays) return;
    if (!busy) info.startedTrigger.clear();
    saveCompletedTriger(trigger.id, trigger.animation, teleport);
}

void TeleportsController::finishStartedTrigger(sTeleportInfo& info) {
    if (info.teleport && !info.startedTrigger.empty()) saveCompletedTriger(std::exchange(info.startedTrigger, {}), info.outcome, *info.teleport);
}

void TeleportsController::finishStartedLockAnimTrigers() {
    for (auto& [sceneID, info] : teleports_) finishStartedTrigger(info);
}

void TeleportsController::checkArrowsVisibilitySwitchers(sTeleportInfo& info) {
    for (const ArrowSwitcher& switcher : engine::takeOut(info.switchers, [](const ArrowSwitcher& s) { return s.activate.isReached(); }))
        if (info.teleport) saveCompletedSwitcher(switcher.id, switcher.show, *info.teleport);
}

// --- Looking up

std::vector<QVSceneTeleport*> TeleportsController::getTeleports() const {
    std::vector<QVSceneTeleport*> teleports;
    for (const auto& [sceneID, info] : teleports_)
        if (info.teleport) teleports.push_back(info.teleport.get());
    return teleports;
}

QVSceneTeleport* TeleportsController::getTeleportBySceneID(std::string_view sceneID) const {
    const sTeleportInfo* info = findById(teleports_, sceneID);
    return info ? info->teleport.get() : nullptr;
}

QVSceneTeleport* TeleportsController::getTeleportByName(std::string_view name) const {
    return firstOf(getTeleports(), [&](const QVSceneTeleport* teleport) { return teleport->getName() == name; });
}

QVSceneTeleport* TeleportsController::getTeleportToPrevScene() const { return firstOf(getTeleports(), &QVSceneTeleport::isTeleportToPrevScene); }

QVSceneTeleport* TeleportsController::findTeleportUnderDropedItem(const std::vector<Vec2>& points) const {
    return firstOf(getTeleports(), [&](const QVSceneTeleport* teleport) {
        return !teleport->isTeleportEnabled() && std::ranges::any_of(points, [&](const Vec2& point) { return teleport->checkTouchWorldPos(point); });
    });
}

// At the edge, arrows may lie on one another: then the nearest exit counts. A finger on that exit itself needs no arrow.
QVSceneTeleport* TeleportsController::findTeleportByArrow(const Vec2& worldPlace) const {
    std::vector<QVSceneTeleport*> touched = getTeleports();
    std::erase_if(touched, [place = convertToNodeSpace(worldPlace)](const QVSceneTeleport* teleport) { return !teleport->isTouchedByArrow(place); });
    const auto nearest = std::ranges::min_element(touched, {}, [&](const QVSceneTeleport* teleport) { return teleport->convertToWorldSpaceFromAnchor({}).distance(worldPlace); });
    return nearest == touched.end() || (*nearest)->checkTouchWorldPos(worldPlace) ? nullptr : *nearest;
}

bool TeleportsController::isTeleportToPrevScene(std::string_view sceneID) const {
    const QVSceneTeleport* teleport = getTeleportBySceneID(sceneID);
    return teleport && teleport->isTeleportToPrevScene();
}

int TeleportsController::getTeleportLocalZOrder(std::string_view sceneID) const {
    const QVSceneTeleport* teleport = getTeleportBySceneID(sceneID);
    return teleport ? teleport->getLocalZ() : 0;
}

Vec2 TeleportsController::getTeleportMiddlePoint(std::string_view sceneID) const {
    const QVSceneTeleport* teleport = getTeleportBySceneID(sceneID);
    return teleport ? getTeleportMiddlePoint(*teleport) : Vec2();
}

Vec2 TeleportsController::getTeleportMiddlePoint(const QVSceneTeleport& teleport) const {
    return convertToNodeSpace(teleport.convertToWorldSpace(middleOf(teleport.getContentSize())));
}

Vec2 TeleportsController::getTeleportWorldPos(std::string_view name) const {
    const QVSceneTeleport* teleport = getTeleportByName(name);
    return teleport && teleport->getParent() ? teleport->getParent()->convertToWorldSpace(teleport->getPosition()) : Vec2();
}

std::vector<Vec2> TeleportsController::getTeleportWorldPosPoints(std::string_view sceneID) const { return outlineOf(getTeleportBySceneID(sceneID)); }

std::vector<Vec2> TeleportsController::getTeleportWorldPosPointsByTeleportName(std::string_view name) const { return outlineOf(getTeleportByName(name)); }

// --- Their look

void TeleportsController::highlightTeleport(std::string_view sceneID) {
    if (QVSceneTeleport* teleport = getTeleportBySceneID(sceneID)) teleport->runHighlight();
}

void TeleportsController::stopTeleportHighlight(std::string_view sceneID) {
    if (QVSceneTeleport* teleport = getTeleportBySceneID(sceneID)) teleport->stopHighlight();
}

void TeleportsController::eachOpenTeleport(void (QVSceneTeleport::*operation)()) {
    eachTeleport([&](QVSceneTeleport& teleport) {
        if (teleport.isTeleportEnabled()) (teleport.*operation)();
    });
}

void TeleportsController::hideTeleportArrowsAndNames() { eachOpenTeleport(&QVSceneTeleport::hideTeleportArrowAndName); }
void TeleportsController::showTeleportsArrows() { eachOpenTeleport(&QVSceneTeleport::showTeleportArrow); }
void TeleportsController::showEnabledTeleportsNames() { eachOpenTeleport(&QVSceneTeleport::showTeleportArrowAndName); }
void TeleportsController::enablePlayHOSparksSound() { eachTeleport(std::mem_fn(&QVSceneTeleport::enablePlayHOSparksSound)); }
void TeleportsController::pauseLockAnimation() { eachTeleport(std::mem_fn(&QVSceneTeleport::deferTrigeredLockerAnimation)); }
void TeleportsController::resumeLockAnimation() { eachTeleport(std::mem_fn(&QVSceneTeleport::renewTrigeredLockerAnimation)); }

// --- The profile, the camera and the HUD

void TeleportsController::onPlayerProfileSceneChangeUnlockState(const std::string& sceneID, bool unlocked) {
    if (QVSceneTeleport* teleport = getTeleportBySceneID(sceneID)) teleport->setIsTeleportEnabled(unlocked);
}

void TeleportsController::onPlayerProfileSceneChangeMode(const std::string& sceneID, const std::string& modeID) {
    if (QVSceneTeleport* teleport = getTeleportBySceneID(sceneID)) teleport->setTeleportSceneModeID(modeID);
}

void TeleportsController::onsessionParallaxerUpdateVisibleRect(const engine::Rect& rect) {
    eachTeleport([&](QVSceneTeleport& teleport) { teleport.updateVisibleRect(rect); });
}

void TeleportsController::onAnimateSceneAppearanceEnded() {
    if (!isCutsceneRunning()) checkStory();
}

void TeleportsController::onAllAutoActionsFinish() {
    if (hud() && hud()->isMainGuiSwitchingViewState()) return;
    checkStory();
    resumeLockAnimation();
}

void TeleportsController::onMainGuiViewSwitchingStart(eMainGuiViewState, eMainGuiViewState to) {
    if (to == MGVS_PHONE || to == MGVS_HIDDEN) pauseLockAnimation();
}

void TeleportsController::onMainGuiViewSwitchingEnded(eMainGuiViewState current, eMainGuiViewState) {
    if (current == MGVS_HIDDEN || session_.isSessionPaused()) return;
    if (!isCutsceneRunning()) checkStory();
    // The phone's map must show what is open; behind a close-up nobody would see the padlock.
    if (current == MGVS_PHONE) eachTeleport(std::mem_fn(&QVSceneTeleport::completeTrigeredLockerAnimation));
    else if (!session_.isCloseupOpened()) resumeLockAnimation();
}

// --- The teleports

void TeleportsController::onQVSceneTeleportOpenSceneClick(QVSceneTeleport* teleport, const std::string&, const std::string&) {
    finishStartedLockAnimTrigers();
    listeners_.each([&](auto& listener) { listener.onOpenSceneTeleportClick(teleport); });
}

void TeleportsController::onQVSceneTeleportFakeOpenWithItem(QVSceneTeleport* teleport, const std::string&) {
    listeners_.each([&](auto& listener) { listener.onFakeSceneOpenWithItme(teleport); });
}

void TeleportsController::onQVSceneTeleportDisabledClick(QVSceneTeleport* teleport) {
    listeners_.each([&](auto& listener) { listener.onCloseSceneTeleportClick(teleport); });
}

void TeleportsController::onLockAnimationFinish(QVSceneTeleport* teleport) {
    if (sTeleportInfo* info = findById(teleports_, teleport->getTeleportSceneID())) finishStartedTrigger(*info);
}

void TeleportsController::onHintHighlightFinish(QVSceneTeleport* teleport) {
    listeners_.each([&](auto& listener) { listener.onSceneTeleportFinishHighlight(teleport); });
}
