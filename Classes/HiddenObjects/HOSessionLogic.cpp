#include "Classes/HiddenObjects/HOSessionLogic.h"

#include "Classes/Achievements/AchievementsManager.h"
#include "Classes/Data/DataManager.h"
#include "Classes/Director/GameDirector.h"
#include "Classes/HiddenObjects/HiddenObject.h"
#include "Classes/HiddenObjects/Modes/HOSessionModeNight.h"
#include "Classes/HiddenObjects/Modes/HOSessionModePairs.h"
#include "Classes/HiddenObjects/Modes/HOSessionModeSihlouette.h"
#include "Classes/Hints/InterestPointsManager.h"
#include "Classes/Inventory/InventorySystem.h"
#include "Classes/Memories/MemoriesManager.h"
#include "Classes/Metrics/MetricEventsManager.h"
#include "Classes/Nodes/QVCatcherNode.h"
#include "Classes/SceneTools/SessionFreezer.h"
#include "Classes/Sessions/GameSession.h"
#include "Classes/Sessions/SessionServices.h"
#include "Classes/Sessions/TutorialGameSessionProxy.h"

using namespace sessions;

HOSessionLogic::HOSessionLogic() = default;

HOSessionLogic::~HOSessionLogic() {
    mode_ = nullptr;
    InterestPointsManager::getInstance().restorHintsService();
}

// --- The template

const sHiddenInfo* HOSessionLogic::getHiddenInfo() const { return DataManager::getInstance().getHiddenInfo(getSessionKey()); }

HOSessionLogic::Strings HOSessionLogic::getAllHOObjectsIDs() const {
    Strings names;
    if (const sHiddenInfo* info = getHiddenInfo())
        for (const auto& [name, object] : info->objects) names.push_back(name);
    return names;
}

void HOSessionLogic::setupHiddenInfoTemplate(const std::string& sceneID, const std::string& templateID) {
    const sHiddenInfo* info = DataManager::getInstance().getHiddenInfo(sceneID);
    if (!info || info->templates.empty()) return;
    const std::string id = templateID.empty() ? getCustomTemplate() : templateID;
    const sHiddenTemplateInfo& chosen = info->templates.contains(id) ? info->templates.at(id) : info->templates.begin()->second;

    setSessionSkinID(chosen.skinID);
    setSessionMode(createHOModeDelegate(chosen.mode));
    setCustomTemplateInfo(id, chosen.rewardItemID);
    mode_->setTemplateTrashObjects(chosen.trashObjects);
    setupTemplateSimpleObjects(chosen.objects, info->objects);
    mode_->setObjectsSets(chosen.objectsSets);
    setupTemplateSetsObjects(chosen.objectsSets, info->objects);
    setupObjectsSequence(chosen.objects, chosen.objectsSets);
    mode_->setRelatedObjectsList(chosen.relatedObjects);
}

std::unique_ptr<HOSessionModeBase> HOSessionLogic::createHOModeDelegate(const std::string& modeName) {
    if (modeName == "MEM_SILHOUETTES") return std::make_unique<HOSessionModeSihlouette>();
    if (modeName == "MEM_PAIRS") return std::make_unique<HOSessionModePairs>();
    if (modeName == "NIGHT") return std::make_unique<HOSessionModeNight>();
    return std::make_unique<HOSessionModeWords>();
}

void HOSessionLogic::setSessionMode(std::unique_ptr<HOSessionModeBase> mode) {
    mode_ = std::move(mode);
    if (mode_) mode_->setHOSessionModeBaseListener(this);
}

void HOSessionLogic::setCustomTemplateInfo(const std::string& templateID, const std::string& rewardItemID) {
    templateID_ = templateID;
    rewardItemID_ = rewardItemID;
}

// Without a list, all that the scene has is asked for, and nothing is kept.
void HOSessionLogic::setupTemplateSimpleObjects(const Strings& objects, const ById<sHiddenObjInfo>& infos) {
    if (!mode_) return;
    if (objects.empty()) trackTakenObjects_ = false;
    for (const auto& [name, info] : infos) mode_->setupGHObjInfo(info, objects.empty() || std::ranges::count(objects, name) > 0);
}

void HOSessionLogic::setupTemplateSetsObjects(const std::vector<sTemplateHOSet>& sets, const ById<sHiddenObjInfo>& infos) {
    for (const sTemplateHOSet& set : sets)
        for (const std::string& member : set.objects) {
            if (!mode_ || !infos.contains(member)) continue;
            mode_->setupGHObjInfo(infos.at(member), true);
            mode_->setObjectSetName(member, set.name);
        }
}

void HOSessionLogic::setupObjectsSequence(const Strings& objects, const std::vector<sTemplateHOSet>& sets) {
    for (const std::string& name : objects)
        if (mode_ && (mode_->isGHObjExists(name) || std::ranges::count(sets, name, &sTemplateHOSet::name) > 0)) mode_->addNameToSequence(name);
}

// --- Opening and leaving

void HOSessionLogic::onSessionLogicInited(const std::string& sceneID, const BValue::Map& params) {
    setupHiddenInfoTemplate(sceneID, getSessionSceneModeID());
    InterestPointsManager::getInstance().setHintsService(this);
    GameDirector& director = GameDirector::getInstance();
    // The memories have drawn theirs.
    if (params.contains("mode") || !isMemoriesRound()) director.setCurrentHOMode(GameDirector::getHOModeFromString(getSessionParam("mode").getString()));
    if (director.getCurrentHOMode() == HOM_WORDS) MemoriesManager::getInstance().setCurrentHoModifiers({});
}

void HOSessionLogic::onSessionLogicOpened(const std::string& sceneID, const BValue::Map& params, GameSession* session) {
    SessionLogic::onSessionLogicOpened(sceneID, params, session);
    if (hud()) hud()->hideAllHOPanels();
    if (!mode_) return;

    if (!story().isPointReached(templateName() + "@START")) story().notifyStoryPointReached(templateName() + "@START");
    reportMetric(eMetricType::HO_SCENE_START);
    if (session && GameDirector::getInstance().getAdaptiveScreenRatio()) session->createAndSetupSessionZoomerNode();
    if (session) session->createAndSetupSessionFreezer();
    if (hud()) mode_->setupModeUI(hud()->getHidenListBar());
    for (const std::string& closeup : closeupContainerNames_) setCloseupCatcherEnabled(closeup, isCUEnabled(closeup));
    mode_->notifyHOSessionOpened(this);
}

void HOSessionLogic::onAnimateSceneAppearanceEnded() {
    SessionLogic::onAnimateSceneAppearanceEnded();
    runAfter(0, [this] { completeIfFoundEarlier(); });
}

// The last find is saved at once; the reward may have waited for the list to come to rest, and the player not.
void HOSessionLogic::completeIfFoundEarlier() {
    if (!mode_ || !getSession() || rewarded_ || !trackTakenObjects_ || !savesFinds() || !mode_->isAllGHOTaken()) return;
    if (story().isPointReached(templateName() + "@COMPLETE")) return;
    onSessionModeAllHiddenObjectsTaken();
    onSessionModeHidenCompleted();
}

void HOSessionLogic::onSessionLogicClosed(const std::string& sceneID, GameSession* session, const std::string& nextSceneID) {
    if (mode_) mode_->cleanupSessionMode();
    SessionLogic::onSessionLogicClosed(sceneID, session, nextSceneID);
    if (hud()) hud()->hideAllHOPanels();
}

void HOSessionLogic::onGuiBeforeRelease() {
    if (mode_) mode_->cleanupSessionMode();
}

void HOSessionLogic::onMainGuiViewSwitchingEnded(eMainGuiViewState, eMainGuiViewState) {
    if (SessionFreezer* freezer = getSession() ? getSession()->getSessionFreezer() : nullptr) freezer->setTouchRegistrarEnabled(true);
}

void HOSessionLogic::onSessionFreeze() { reportMetric(eMetricType::HO_SCENE_FREEZE); }

void HOSessionLogic::onBackTeleportTriggered() { reportMetric(eMetricType::HO_SCENE_BACK); }

bool HOSessionLogic::handleBackButtonReleaseEvent() {
    teleportBack();
    return true;
}

// --- Close-ups and catchers

bool HOSessionLogic::isCUEnabled(const std::string& closeup) const {
    return mode_ && !closeup.empty() && mode_->isThereExistNonTakenItemsInContainer(closeup);
}

bool HOSessionLogic::isOpenedCloseupCanBeClosed() { return mode_ && !mode_->getCurContainerName().empty() && !isCUEnabled(mode_->getCurContainerName()); }

void HOSessionLogic::onCloseupBeforeOpened(const std::string& name, GameCloseup* closeup) {
    SessionLogic::onCloseupBeforeOpened(name, closeup);
    interruptProcessingHint();
    if (mode_) mode_->setCurContainerName(name);
}

void HOSessionLogic::onCloseupBeforeClosed(const std::string& name, GameCloseup* closeup) {
    SessionLogic::onCloseupBeforeClosed(name, closeup);
    interruptProcessingHint();
    if (!mode_) return;
    GameContainer* below = getContainer() ? getContainer()->getLastContainer()->getPrevContainer() : nullptr;
    mode_->setCurContainerName(below && !below->asSession() ? below->getContainerNode()->getName() : std::string());
    mode_->clearGHObjectsAndClonesByContainerName(name);
}

void HOSessionLogic::setAllCatchersSkipGestures(bool skip) {
    if (!getContainer()) return;
    for (const std::string& name : getContainer()->getCatcherNodesNames())
        if (auto* catcher = nodeOf<QVCatcherNode>(name)) catcher->setIsSkipGestures(skip);
}

void HOSessionLogic::initCatcherSwipeGesture(const std::string& name, const GesturePointInitializer& initializer, const std::string& polygon) {
    auto* catcher = nodeOf<QVCatcherNode>(name);
    if (!catcher) catcher = nodeOf<QVCatcherNode>(cu(name));
    if (!catcher) return;
    catcher->initGestureFromPoly(polygon, initializer);
    catcher->enableGesture(polygon);
}

// --- Finding

void HOSessionLogic::onSessionModeHiddenObjectTaken(HiddenObject* object) {
    if (object) {
        const std::string name = object->getObjectName();
        if (savesFinds()) setupItemTaken(name);
        hideHOClones(name);
        if (isOpenedCloseupCanBeClosed()) {
            setCloseupCatcherEnabled(mode_->getCurContainerName(), false);
            closeCU(DataManager::getInstance().getGameMainInfo().cuAppearanceTime);
        }
        interruptHintToNode(object->getVisualNode());
        reportMetric(eMetricType::HO_SCENE_ITEM_PICKUP, {{"ho_item_id", getSessionSceneID() + "|" + name}});
        if (SessionFreezer* freezer = getSession() ? getSession()->getSessionFreezer() : nullptr) freezer->clearMissclickingCount();
        if (tutorial()) tutorial()->onHiddenObjectTaken(name);
    }
    onHiddenObjectTaken(object);
}

void HOSessionLogic::onSessionModeHiddenObjectSetRecorded(const std::string& name, const std::string& container) {
    if (mode_ && mode_->isMiniCloseup(container)) setCloseupCatcherEnabled(container, isCUEnabled(container));
    if (tutorial()) tutorial()->onHiddenObjectSetRecorded(name, container);
    onHiddenObjectSetRecorded(name);
}

void HOSessionLogic::onSessionModeAllHiddenObjectsTaken() {
    if (!trackTakenObjects_ || std::exchange(rewarded_, true)) return;
    InventorySystem::getInstance().addReceivedItemID(rewardItemID_);
    profile().setSceneUnlock(getSessionSceneID(), false);
    story().notifyStoryPointReached(templateName() + "@COMPLETE");
    reportMetric(eMetricType::HO_SCENE_SUCCESS);
    if (tutorial()) tutorial()->onAllHiddenObjectsTaken();
    onAllHiddenObjectsTaken();
}

void HOSessionLogic::onSessionModeHidenCompleted() {
    if (!profile().getSessionBool("HINT_USED", false)) AchievementsManager::getInstance().achieve("ACH_HO_NO_HINT");
    onHiddenSessionCompleted();
    if (!getContainer()) return;
    getContainer()->teleportToPrevScene();
    playSpecSound(SSG_TRANSITIONS, "TRANSITION_DEFAULT");
}

void HOSessionLogic::reportMetric(eMetricType type, BValue::Map params) const {
    params["scene_id"] = templateName();
    MetricEventsManager::getInstance().reportEvent(type, params);
}

TutorialGameSessionProxy* HOSessionLogic::tutorial() const { return getSession() ? getSession()->getTutorialProxy() : nullptr; }
