#include "Classes/Cutscenes/CSPlayer.h"
#include "Classes/Data/DataManager.h"
#include "Classes/Inventory/InventorySystem.h"
#include "Classes/Nodes/Animations/QVRandomActionsController.h"
#include "Classes/Resources/ResourcesManageToolset.h"
#include "Classes/Resources/ViewsLoader.h"
#include "Classes/SceneTools/SceneCurtain.h"
#include "Classes/Sessions/GameSession.h"
#include "Classes/Sessions/Scripts/LCSessionLogic.h"
#include "Classes/Sessions/SessionServices.h"
#include "Classes/Sessions/TutorialGameSessionProxy.h"
#include "engine/core/Log.h"

#include <utility>

using namespace sessions;

namespace {

const std::string cutsceneLock = "CUT_SCENE", curtainAfterCutscene = "LC_SESSION_AFTER_CS";
// Their pictures make room for those of the cutscene.
const std::string windowsUnloadedForCS[] = {"WND_MEMORIES_MENU"};

ResConversionActionsDelegate& resourceNotices() { return ResourcesManageToolset::getInstance().getResConverstionActionsDelegate(); }

} // namespace

CSPlayer* LCSessionLogic::getCSPlayer() const { return csPlayer_.get(); }

void LCSessionLogic::runCSPlayer(const std::string& id, bool easeIn, bool easeOut) {
    if (csPlayer_ || isBeingLeft()) return;
    const std::string cutsceneID = id; // the caller's may be that of the unpaid record, which paying clears
    removeAnyTouchLayer();
    resourceNotices().onBeforeOpenCS(cutsceneID);
    if (!hud() || !InventorySystem::getInstance().payForCutScene(cutsceneID)) return;

    unloadWindowsBeforeCS();
    ViewsLoader::getInstance().loadCutsceneView(cutsceneID);
    const auto player = ViewsLoader::getInstance().createView<CSPlayer>(cutsceneID);
    if (!player) engine::logError("[LCSessionLogic::runCSPlayer] there is no cutscene \"%s\"", cutsceneID.c_str());
    const bool plays = player && setupCSID(cutsceneID);
    if (plays) {
        hud()->placeCSPlayer(player.get());
        csPlayer_ = player;
    }
    story().notifyStoryPointReached(cutsceneID + "@START");
    if (plays) {
        player->addCSPlayerListener(this);
        player->setEaseInEnable(easeIn);
        player->setEaseOutEnable(easeOut);
        player->setEaseOutDuration(DataManager::getInstance().getGameMainInfo().csFadeOutDuration);
        player->setFadeOutSoundMode(CSPlayer::FOSM_ON_HIDE_START);
        player->run(this);
    }
    if (auto* proxy = getTutorialProxy()) proxy->onCSOpen(cutsceneID);
    hud()->onCSOpen(cutsceneID);
    if (plays) return;

    // With nothing to show, the story goes on as if it had been seen.
    onCSFinishShowLastPage(cutsceneID);
    onCSEnded(cutsceneID);
    createUnloadedBeforeCSWindowsAndRemoveCurtain();
    onCSDestroyed(cutsceneID);
}

void LCSessionLogic::onCSStarted(const std::string&) {
    setPanningLocked(cutsceneLock, true);
    for (const auto& controller : csStoppedControllers_)
        if (controller) controller->stopRandomActionsLogic();
}

void LCSessionLogic::onCSStartShowFirstPageForMonitoring(const std::string& cutsceneID) { resourceNotices().onCSRunFirstFrame(cutsceneID); }

void LCSessionLogic::onCSFinishShowLastPage(const std::string& cutsceneID) {
    story().notifyStoryPointReached(cutsceneID + "@END");
    story().notifyStoryPointReached(cutsceneID + "@END_TRANSITION");
    if (getSession()) getSession()->applyCurrentSceneModeSPAlignment();
    ViewsLoader::getInstance().unloadCutsceneView(cutsceneID);
    runCurtainAfterCS();
}

void LCSessionLogic::onCSEnded(const std::string& cutsceneID) {
    setupCSID({});
    setPanningLocked(cutsceneLock, false);
    if (auto* proxy = getTutorialProxy()) proxy->onCSFinish(cutsceneID);
    if (hud()) hud()->onCSFinish(cutsceneID);
    restoreAmbient();
    for (const auto& controller : csStoppedControllers_)
        if (controller) controller->resumeRandomActionsLogic();
    resourceNotices().onAfterCloseCS();
}

void LCSessionLogic::onCSDestroyed(const std::string& cutsceneID) {
    if (csPlayer_ && csPlayer_->getName() == cutsceneID) csPlayer_ = nullptr;
}

void LCSessionLogic::restoreAmbient() {
    const sSceneModeInfo* mode = getSceneModeInfo();
    if (!mode || (!getCurrentAmbient().empty() && !(csPlayer_ && csPlayer_->needToReplaceAmbience()))) return;
    playAmbient(mode->ambient);
    if (hud() && !hud()->getCurrentlyRunningTransitionID().empty()) pauseAmbient();
}

void LCSessionLogic::releaseCSPlayer() {
    const engine::RefPtr<CSPlayer> player(std::exchange(csPlayer_, nullptr).get());
    if (!player) return;
    player->delCSPlayerListener(this);
    player->setResLoader(nullptr);
    player->removeFromParent();
    if (hud()) hud()->onCSFinish(player->getName());
}

// It stays until the HUD has seen the player go, and has its windows back.
void LCSessionLogic::runCurtainAfterCS() {
    if (!hud()) return;
    hud()->runSceneCurtain({.curtainID = curtainAfterCutscene, .fadeInTime = 0, .holdTime = 0.1f, .fadeOutTime = 0.3f});
    if (auto* curtain = dynamic_cast<SceneCurtain*>(hud()->getSessionSceneCurtain())) curtain->setFadeOutDelayed();
}

void LCSessionLogic::unloadWindowsBeforeCS() {
    for (const std::string& windowID : windowsUnloadedForCS) GuiManager::getInstance().unregisterWindowAndCleanup(windowID);
}

void LCSessionLogic::createUnloadedBeforeCSWindowsAndRemoveCurtain() {
    for (const std::string& windowID : windowsUnloadedForCS) GuiManager::getInstance().createAndRegisterWindowExternal(windowID);
    if (hud()) hud()->hideDelayedCurtain(curtainAfterCutscene);
}
