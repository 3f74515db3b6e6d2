#include "Classes/Sessions/Scripts/RoomLogic.h"

#include "Classes/Achievements/AchievementsManager.h"
#include "Classes/Achievements/Collectibles/CollectiblesManager.h"
#include "Classes/Cutscenes/TranstionCSManager.h"
#include "Classes/Data/DataManager.h"
#include "Classes/Dialogs/DialogNode.h"
#include "Classes/Director/GameDirector.h"
#include "Classes/Nodes/QVTutorialArrow.h"
#include "Classes/SceneTools/SceneCurtainListener.h"
#include "Classes/SceneTools/SessionElementDraggerNodeListener.h"
#include "Classes/SceneTools/SessionParallaxerNode.h"
#include "Classes/Sessions/CharactersManager.h"
#include "Classes/Sessions/GameCloseup.h"
#include "Classes/Sessions/GameSession.h"
#include "Classes/Sessions/Scripts/Room.h"
#include "Classes/Sessions/TeleportsController.h"
#include "Classes/Tutorials/TutorialsSystem.h"
#include "corvel/nodes/BSpineAnimation.h"

namespace {

CharactersManager& cast() { return CharactersManager::getInstance(); }
TutorialsSystem& tutorials() { return TutorialsSystem::getInstance(); }

} // namespace

bool RoomLogic::isOneOf(std::string_view name, Names names) { return std::ranges::find(names, name) != names.end(); }

void RoomLogic::replaySound(Name sound) {
    stopSound(sound);
    playSound(sound);
}

void RoomLogic::runCurtain(Name id, float fadeIn, float hold, float fadeOut) {
    if (hud() && !isBeingLeft()) hud()->runSceneCurtain({id, fadeIn, hold, fadeOut});
}

void RoomLogic::runCutsceneOnArrival(Name cutscene) {
    static constexpr Flag hasWaited{"CS_FADE_IN"};
    if (!inventory().isEnoughEnergyForCutscene()) hasWaited.set();
    runCSPlayer(cutscene, hasWaited && before(cutscene + "@START"));
}

void RoomLogic::announceMessage(Name text) {
    if (isBeingLeft()) return;
    playPhoneMessageSound();
    showStoryBBT(text);
    if (getLockingAmount() == 0) lockMainGui();
}

void RoomLogic::showTitleCard(Name effect) {
    if (hud() && !isBeingLeft()) hud()->runTransitionEffect(effect, "TRANSITION_EFFECT");
}

// --- Characters

engine::Node* RoomLogic::nodeOf(const Thing& thing) const {
    return thing.name.starts_with("CHAR_") ? getCharAvatarNode(thing.name) : LCSessionLogic::nodeOf(thing);
}

void RoomLogic::placeHere(Name character, Name state) { cast().switchCharScene(character, getSessionSceneID(), getSessionSceneModeID(), state); }

void RoomLogic::placeHere(Names characters, Name state) {
    for (const char* character : characters) placeHere(character, state);
}

void RoomLogic::setCharState(Name character, Name state) { cast().switchCharState(character, state); }

bool RoomLogic::isHere(Name character, Name state) const { return cast().checkCharState(character, getSessionSceneID(), getSessionSceneModeID(), state); }

void RoomLogic::sendAway(Name character) { cast().moveCharToVoid(character); }

void RoomLogic::sendAway(Names characters) {
    for (const char* character : characters) sendAway(character);
}

bool RoomLogic::dismiss(Name character, Name state) {
    if (!isHere(character, state)) return false;
    sendAway(character);
    return true;
}

void RoomLogic::chat(Cases dialogs) {
    if (const std::string dialog = firstOf(dialogs); !dialog.empty()) runIdleDialog(dialog);
}

// --- Items and close-ups

void RoomLogic::receive(Name item) { inventory().addReceivedItemID(item); }

bool RoomLogic::isLastReceived(Name item) { return inventory().getLastReceivedItemID() == item; }

bool RoomLogic::openCloseupFrom(Name closeup, Name catcher) {
    return !isBeingLeft() && openCloseup(closeup, calculateCatcherStartPos(catcher.empty() ? "cr_" + closeup : catcher));
}

bool RoomLogic::isRoomCUOpen() const {
    for (GameContainer* each = getContainer(); each; each = each->getNextContainer())
        if (const GameCloseup* closeup = each->asCloseup(); closeup && !closeup->isInventoryCloseup()) return true;
    return false;
}

float RoomLogic::itemUseDelay() { return DataManager::getInstance().getGameMainInfo().closeupItemUseDelay; }

void RoomLogic::setSwipeable(const Thing& catcher, bool enabled) {
    setEnabled(catcher, enabled);
    if (auto* node = dynamic_cast<QVCatcherNode*>(nodeOf(catcher))) enabled ? node->enableAllGestures() : node->disableAllGestures();
}

void RoomLogic::carry(const Thing& thing, bool mayLand) {
    Node* node = nodeOf(thing);
    if (!node || !press_.catcher) return;
    show(node);
    startDragNodeByDragger(press_.place, node, press_.catcher, mayLand ? "DRAG_DEST_POLY" : "", eDragTrackingType::NODE_ANCHOR_OR_TOUCH);
}

void RoomLogic::playArrow(const Thing& thing) {
    Node* node = nodeOf(thing);
    if (!node) return;
    node->scheduleOnce("play", 0.5, [node](float) {
        node->setVisible(true);
        if (auto* arrow = dynamic_cast<QVTutorialArrow*>(node)) arrow->play();
    });
}

void RoomLogic::stopArrow(const Thing& thing) {
    Node* node = nodeOf(thing);
    if (!node) return;
    node->unschedule("play");
    if (auto* arrow = dynamic_cast<QVTutorialArrow*>(node)) arrow->stop();
    else node->setVisible(false);
}

void RoomLogic::holdUp(Names things, float steadiness) {
    if (SessionParallaxerNode* parallaxer = getParallaxer())
        for (const char* thing : things) parallaxer->addParallaxWithSceneNode(nodeOf(thing), steadiness);
}

// --- Ways

void RoomLogic::unlockScene(Name scene) { profile().setSceneUnlock(scene, true); }

void RoomLogic::lockScene(Name scene) {
    const sSceneInfo* info = DataManager::getInstance().getSceneInfo(scene);
    if (!isBeingLeft() || (info && info->type != ST_LOCATION)) profile().setSceneUnlock(scene, false);
}

void RoomLogic::reopenWay(Name scene) {
    unlockScene(scene);
    profile().setSceneTeleportArrowVisible(scene, true);
    const TeleportsController* ways = getSession()->getTeleportsController();
    if (QVSceneTeleport* way = ways ? ways->getTeleportBySceneID(scene) : nullptr) way->setArrowAndNameEnable(true);
}

void RoomLogic::openErrand(Name scene, Name catcher) {
    unlockScene(scene);
    enable(catcher);
}

void RoomLogic::closeErrand(Name scene, Name catcher) {
    lockScene(scene);
    disable(catcher);
}

void RoomLogic::addTransitionCS(Name scene, Name mode, Name cutscene, OnTheWay kind) {
    TranstionCSManager::getInstance().addTransitionCS(scene, mode, cutscene, static_cast<TranstionCSManager::eTransitionType>(kind));
}

bool RoomLogic::leavesAfter(Name text) {
    if (before(text + "@START")) return false;
    reportOnce(text + "@END");
    return true;
}

void RoomLogic::openScene(Name scene) { GameDirector::getInstance().openGameScene(scene, {}, false); }

void RoomLogic::enterChapter(Name chapter) { profile().switchChapter(chapter, false, false, false, true); }

void RoomLogic::leaveForChapter(Name chapter, std::string& scene, std::string& mode) {
    enterChapter(chapter);
    scene = profile().loadLastVisitScene();
    mode = profile().getSceneMode(scene);
}

void RoomLogic::openChapter(Name chapter) { profile().switchChapter(chapter, true, true, false, true); }

bool RoomLogic::payFor(Name cutscene) { return !isBeingLeft() && inventory().payForCutScene(cutscene); }

bool RoomLogic::payForPuzzle(Name minigame) {
    return inventory().isMiniGamePayed(minigame) || (inventory().checkEnergyForMinigame() && inventory().payForMiniGame(minigame));
}

void RoomLogic::payAndOpenChapter(Name cutscene, Name chapter) {
    if (payFor(cutscene)) openChapter(chapter);
}

void RoomLogic::addDoors(Name scene, Names doors, Name rest) {
    for (const char* door : doors) doors_.push_back({door, scene, rest});
}

void RoomLogic::onSceneTeleportDisabledClick(QVSceneTeleport* teleport) {
    for (Door& door : doors_) {
        if (!teleport || !teleport->checkTeleportSceneID(door.scene)) continue;
        // The story may have left it open.
        const auto* skeleton = dynamic_cast<const BSpineAnimation*>(getNode(door.node));
        const engine::TrackEntry* track = skeleton ? skeleton->getCurrent(0) : nullptr;
        if (track && track->isLooped()) door.rest = track->getAnimation().name;
        playDoorAnimation(door.node);
    }
}

void RoomLogic::onSpineAnimTrackComplete(Name node, Name track) {
    if (track != "shake") return;
    if (const auto door = std::ranges::find(doors_, node, &Door::node); door != doors_.end()) loop(node, door->rest);
}

// --- Tutorials and achievements

void RoomLogic::runTutorial(Name tutorial) { tutorials().runTutorial(tutorial); }

bool RoomLogic::isTutorialCompleted(Name tutorial) { return tutorials().isTutorialCompleted(tutorial); }

bool RoomLogic::isTutorialDue(Name tutorial) { return tutorials().isTutorialEnabled() && !isTutorialCompleted(tutorial); }

void RoomLogic::achieve(Name achievement) { AchievementsManager::getInstance().achieve(achievement); }

bool RoomLogic::canCollect(Name collection, Name collectible) { return CollectiblesManager::getInstance().isCollectibleCanBeTaken(collection, collectible); }

// --- From the long hooks to the short ones

void RoomLogic::onLCLogicOpened(Name sceneID, const BValue::Map& params, GameSession* session) {
    LCSessionLogic::onLCLogicOpened(sceneID, params, session);
    onLocationOpened();
    onLCLogicOpened();
}

void RoomLogic::onCatcherClickDown(QVCatcherNode* catcher, Touch* touch, Event*) {
    press_ = {catcher, touch->location};
    onCatcherClickDown(catcher->getName());
    press_ = {};
}

void RoomLogic::onCatcherClickUp(QVCatcherNode* catcher, Touch*, Event*) { onCatcherClickUp(catcher->getName()); }

void RoomLogic::onCatcherGestureCompleted(QVCatcherNode* catcher, eQVCatcherType, Name gesture, Touch*, Event*) {
    onCatcherGestureCompleted(catcher->getName(), gesture);
}

void RoomLogic::onCloseupCatcherClickDown(Name name, GameCloseup*, QVCatcherNode* catcher, Touch* touch, Event*) {
    press_ = {catcher, touch->location};
    onCloseupCatcherClickDown(name, catcher->getName());
    press_ = {};
}

void RoomLogic::onCloseupCatcherClickUp(Name name, GameCloseup*, QVCatcherNode* catcher, Touch*, Event*) { onCloseupCatcherClickUp(name, catcher->getName()); }

void RoomLogic::onCloseupCatcherGestureCompleted(Name name, GameCloseup*, QVCatcherNode* catcher, eQVCatcherType, Name gesture, Touch*, Event*) {
    onCloseupCatcherGestureCompleted(name, catcher->getName(), gesture);
}

void RoomLogic::onCloseupBeforeOpened(Name name, GameCloseup* closeup) {
    LCSessionLogic::onCloseupBeforeOpened(name, closeup);
    onCloseupBeforeOpened(name);
}

void RoomLogic::onCloseupBeforeClosed(Name name, GameCloseup* closeup) {
    LCSessionLogic::onCloseupBeforeClosed(name, closeup);
    onCloseupBeforeClosed(name);
}

void RoomLogic::onCloseupClosed(Name name, GameCloseup* closeup) {
    LCSessionLogic::onCloseupClosed(name, closeup);
    onCloseupClosed(name);
}

void RoomLogic::onDialogStarts(DialogNode* dialog, Name dialogID) {
    LCSessionLogic::onDialogStarts(dialog, dialogID);
    onDialogStarts(dialogID);
}

void RoomLogic::onDialogSpeechMarkTriggered(DialogNode* dialog, Name mark) { onDialogSpeechMarkTriggered(dialog->getDialogID(), mark); }

void RoomLogic::onDialogChoiceSelected(DialogNode* dialog, Name dialogID, Name choiceID, Name storyID) {
    LCSessionLogic::onDialogChoiceSelected(dialog, dialogID, choiceID, storyID);
    onDialogChoiceSelected(dialogID, storyID);
}

void RoomLogic::onDialogStartCompleting(DialogNode* dialog, Name dialogID) {
    LCSessionLogic::onDialogStartCompleting(dialog, dialogID);
    onDialogStartCompleting(dialogID);
}

void RoomLogic::onDialogCompleted(DialogNode* dialog, Name dialogID) {
    LCSessionLogic::onDialogCompleted(dialog, dialogID);
    onDialogCompleted(dialogID);
}
