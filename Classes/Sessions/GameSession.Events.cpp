#include "Classes/Cutscenes/TranstionCSManager.h"
#include "Classes/Data/DataManager.h"
#include "Classes/Inventory/InventorySystem.h"
#include "Classes/Memories/MemoriesManager.h"
#include "Classes/Nodes/QVSceneTeleport.h"
#include "Classes/SceneTools/SessionAttentionPointer.h"
#include "Classes/SceneTools/SessionParallaxerNode.h"
#include "Classes/SceneTools/SessionVisualModifier.h"
#include "Classes/SceneTools/SessionZoomerNode.h"
#include "Classes/Sessions/GameSession.h"
#include "Classes/Sessions/Scripts/SessionLogic.h"
#include "Classes/Sessions/SessionServices.h"
#include "Classes/Sessions/TeleportsController.h"
#include "Classes/Sessions/TutorialGameSessionProxy.h"

#include <algorithm>

using namespace sessions;
using engine::Node;
using engine::RefPtr;
using engine::Vec2;

namespace {

bool blursTheScene(std::string_view windowID) {
    // A search against the clock mustn't be studied while the clock stands still.
    static constexpr std::string_view overTimedSearch[] = {
        "WND_STORE", "WND_NO_HINT", "MEM_HO_POPUP_PAUSE", "WND_NO_TIME_BOOSTER", "MEM_HO_POPUP_TIME_UP_BOOSTER", "MEM_HO_POPUP_TIME_UP_GO_SHOP",
    };
    if (windowID == "WND_PAUSE") return true;
    return MemoriesManager::getInstance().isCurrentlyInMemoriesHO() && std::ranges::find(overTimedSearch, windowID) != std::end(overTimedSearch);
}

} // namespace

// --- The HUD: nothing pans while something lies over the scene

void GameSession::onStartDraggItem() { setParallaxerLocked("DRAGGER", true); }
void GameSession::onFinishDraggItem(const std::string&) { setParallaxerLocked("DRAGGER", false); }

void GameSession::onItemReceivedWndOpening() { setParallaxerLocked("RECEIVE_TIME_POPUP", true); }
void GameSession::onItemReceivedWndClosed() { setParallaxerLocked("RECEIVE_TIME_POPUP", false); }

void GameSession::onPhoneStartOpen() {
    setParallaxerLocked("PHONE_GUI", true);
    if (teleports_) teleports_->setVisible(false);
}

void GameSession::onPhoneFinishClose() {
    setParallaxerLocked("PHONE_GUI", false);
    if (teleports_) teleports_->setVisible(true);
}

void GameSession::onCUOpening(const std::vector<std::string>& open) {
    if (open.empty()) return;
    setParallaxerLocked("CLOUSEUP", true);
    if (zoomer_) zoomer_->setEnableEvents(false);
}

void GameSession::onCUClosed(const std::vector<std::string>& open) {
    if (!open.empty()) return;
    removeCloseupDragger();
    setParallaxerLocked("CLOUSEUP", false);
    if (zoomer_) zoomer_->setEnableEvents(true);
}

void GameSession::onTransitionEffectStart(const std::string& effectID) {
    pauseAmbient();
    setParallaxerLocked(effectID, true);
}

void GameSession::onTransitionEffectFinish(const std::string& effectID) {
    resumeAmbient();
    setParallaxerLocked(effectID, false);
}

// --- Windows

void GameSession::onWindowStartOpen(const std::string& windowID) {
    if (visualModifier_ && blursTheScene(windowID)) visualModifier_->runDynamicBlurEffect();
}

void GameSession::onWindowOpened(const std::string& windowID) {
    if (visualModifier_ && blursTheScene(windowID)) visualModifier_->stopDynamicBlurEffect();
}

void GameSession::onWindowStartClose(const std::string& windowID) {
    if (!visualModifier_ || windowID != "WND_PAUSE") return;
    const sWindowInfo* window = DataManager::getInstance().getWindowInfo(windowID);
    visualModifier_->hideBlurEffect(window ? window->closeTime : 0);
}

// --- Cameras

void GameSession::onQVCatcherNodeTouchCancelled(QVCatcherNode* catcher, eQVCatcherType type, engine::Touch* touch, engine::Event* event) {
    if (type == eQVCatcherType::INTERACTION) turnZoomerOn();
    GameContainer::onQVCatcherNodeTouchCancelled(catcher, type, touch, event);
}

void GameSession::onSessionZoomerStartZoomUp() {
    if (auto* proxy = getTutorialProxy()) proxy->onSessionZoomerStartZoomUp();
    if (auto* script = getTopDelegate()) script->onGameContainersStartZoomUp();
}

void GameSession::onSessionZoomerEndsZoomUp() {
    if (auto* proxy = getTutorialProxy()) proxy->onSessionZoomerEndsZoomUp();
}

void GameSession::onSessionZoomerStartZoomDown() {
    if (auto* proxy = getTutorialProxy()) proxy->onSessionZoomerStartZoomDown();
}

void GameSession::onSessionZoomerEndsZoomDown() {
    if (auto* proxy = getTutorialProxy()) proxy->onSessionZoomerEndsZoomDown();
    if (auto* script = getTopDelegate()) script->onGameContainersEndsZoomDown();
}

void GameSession::onSessionParallaxerFinishMove(const Vec2&) {
    if (attentionPointer_) attentionPointer_->onParallaxerFinishedMove();
    if (auto* proxy = getTutorialProxy()) proxy->onSessionParallaxerAlignFinish();
}

void GameSession::onSessionAttentionPointerStarted() {
    if (SessionLogic* logic = getSessionLogic()) logic->onAttentionPointerStarted();
}

void GameSession::onSessionAttentionPointerEnded() {
    if (SessionLogic* logic = getSessionLogic()) logic->onAttentionPointerEnded();
    if (auto* proxy = getTutorialProxy()) proxy->onAttentionPointerEnded();
    if (hud()) hud()->checkAvailableStartingWindows();
}

// --- Dragging

void GameSession::onDraggerSuccessDragNodeToDest(Node* node) {
    if (auto* script = getTopDelegate()) script->onDraggerSuccessDragNodeToDest(node);
    if (auto* proxy = getTutorialProxy()) proxy->onDraggerSuccessDragNodeToDest(node);
    finishDrag();
}

void GameSession::onMultipleDraggerSuccessDragNodeToDestPoly(Node* node, const std::string& polygon) {
    if (auto* script = getTopDelegate()) script->onMultipleDraggerSuccessDragNodeToDestPoly(node, polygon);
    if (auto* proxy = getTutorialProxy()) proxy->onDraggerSuccessDragNodeToDest(node);
    finishDrag();
}

void GameSession::onMultipleDraggerFakedDrag(Node* node, const std::string& polygon) {
    if (auto* script = getTopDelegate()) script->onMultipleDraggerFakedDrag(node, polygon);
    turnZoomerOn();
}

void GameSession::onDraggerFailDragNodeToDest(Node* node) {
    if (auto* script = getTopDelegate()) script->onDraggerFailDragNodeToDest(node);
    if (auto* proxy = getTutorialProxy()) proxy->onDraggerFailDragNodeToDest(node);
    turnZoomerOn();
}

void GameSession::onDraggerReturnDragNodeToOrigin(Node* node) {
    if (auto* script = getTopDelegate()) script->onDraggerReturnDragNodeToOrigin(node);
    if (auto* proxy = getTutorialProxy()) proxy->onDraggerReturnDragNodeToOrigin(node);
    finishDrag();
}

void GameSession::onDragNodePositionChanged(Node* node, const Vec2& position) {
    if (auto* script = getTopDelegate()) script->onDragNodePositionChanged(node, position);
}

// --- Freezing

void GameSession::onSessionFreeze() {
    if (SessionLogic* logic = getSessionLogic()) logic->onSessionFreeze();
    if (hud()) hud()->onFreezeStart();
    playSpecSound(SSG_GUI, "HO_FREEZ");
    if (zoomer_) zoomer_->setEnableEvents(false);
}

void GameSession::onSessionUnfreeze() {
    if (hud()) hud()->onFreezeFinish();
    turnZoomerOn();
}

// --- Teleports

void GameSession::onOpenSceneTeleportClick(QVSceneTeleport* teleport) {
    const RefPtr<Node> alive(this), tapped(teleport);
    const std::string sceneID = teleport->getTeleportSceneID(), modeID = teleport->getTeleportSceneModeID();
    if (hud() && hud()->insistOnReceivedItem()) return; // no other room knows what it is for
    SessionLogic* logic = getSessionLogic();
    if (!logic || !logic->isTeleportToSceneAllowed(sceneID, modeID)) return;
    if (!TranstionCSManager::getInstance().transitionTo(sceneID, modeID) || !isGameSceneIsReadyToOpenNewScene()) return;

    const eSceneType type = teleport->getTeleportSceneType();
    if (type == ST_MINIGAME && !InventorySystem::getInstance().payForMiniGame(sceneID)) return;
    const bool walksIn = type == ST_LOCATION && teleport->getTransitionEffectType() == eTransitionEffectType::NONE && !teleport->isTeleportToPrevScene();
    const bool leaves = teleportToGameScene(sceneID, modeID) >= 0;
    if (leaves && walksIn && visualModifier_) visualModifier_->runZoomToPointEffect(teleports_->getTeleportMiddlePoint(*teleport));
    if (parallaxer_) parallaxer_->stopParallaxMove();
    if (auto* proxy = getTutorialProxy()) proxy->onOpenTeleportClicked(teleport->getName());
}

void GameSession::onFakeSceneOpenWithItme(QVSceneTeleport* teleport) {
    if (auto* script = getContainerDelegate()) script->onSceneTeleportFakeOpenWithItem(teleport, teleport->getItemIDForFake());
}

void GameSession::onCloseSceneTeleportClick(QVSceneTeleport* teleport) {
    const RefPtr<Node> tapped(teleport);
    playSpecSound(SSG_TRANSITIONS, "DEF_TRAINSITION_LOCK");
    if (auto* script = getContainerDelegate()) script->onSceneTeleportDisabledClick(teleport);
    if (auto* proxy = getTutorialProxy()) proxy->onLockTeleportClicked(teleport->getName());
}
