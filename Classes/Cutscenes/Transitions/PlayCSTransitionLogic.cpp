#include "Classes/Cutscenes/Transitions/PlayCSTransitionLogic.h"

#include "Classes/Cutscenes/CSPlayer.h"
#include "Classes/Cutscenes/TranstionCSManager.h"
#include "Classes/Gui/GuiManager.h"
#include "Classes/Gui/IMainSessionGui.h"
#include "Classes/Inventory/InventorySystem.h"
#include "Classes/Profile/PlayerProfile.h"
#include "Classes/Resources/Packs/DlcGroupsManager.h"
#include "Classes/Resources/ResourcesManageToolset.h"
#include "Classes/Resources/ViewsLoader.h"
#include "Classes/Story/StoryLine.h"
#include "engine/core/Log.h"

namespace {
ResConversionActionsDelegate& openingPhases() { return ResourcesManageToolset::getInstance().getResConverstionActionsDelegate(); }
}

PlayCSTransitionLogic::PlayCSTransitionLogic() { addCSResourcesPreloaderListener(this); }

PlayCSTransitionLogic::~PlayCSTransitionLogic() {
    delCSResourcesPreloaderListener(this);
    if (player_) player_->delCSPlayerListener(this);
}

engine::RefPtr<PlayCSTransitionLogic> PlayCSTransitionLogic::create(const std::string& sceneID, const std::string& modeID) {
    const auto logic = engine::RefPtr<PlayCSTransitionLogic>::adopt(new PlayCSTransitionLogic);
    logic->initWithTransitingSceneIDAndSceneMode(sceneID, modeID);
    return logic;
}

std::string PlayCSTransitionLogic::getCSForPlay() const {
    return TranstionCSManager::getInstance().getCSForTrasition(getTransitingSceneID(), getTransitingSceneMode());
}

CSPlayer* PlayCSTransitionLogic::getCSPlayer() const { return player_.get(); }

void PlayCSTransitionLogic::onInit() {
    cutsceneID_ = getCSForPlay();
    if (cutsceneID_.empty()) return;
    state_ = State::Waiting;
    setupCSID(cutsceneID_);
}

void PlayCSTransitionLogic::onTransitionFadeInStart() {
    if (state_ == State::Waiting) openingPhases().onBeforeOpenCS(cutsceneID_);
}

// A restart in the middle of the cutscene leads here again; one before that must find the room that is only now being left,
// since leaving it may end its chapter.
void PlayCSTransitionLogic::onTransitionFadeInFinish() {
    if (state_ == State::Waiting) PlayerProfile::getInstance().saveLastVisitScene(getTransitingSceneID());
}

void PlayCSTransitionLogic::runLogic() {
    if (state_ != State::Waiting) return;
    state_ = State::Playing;
    if (play()) return;
    state_ = State::Over;
    openingPhases().onAfterCloseCS();
}

bool PlayCSTransitionLogic::play() {
    IMainSessionGui* hud = GuiManager::getInstance().getMainGui();
    if (!hud || !InventorySystem::getInstance().payForCutScene(cutsceneID_)) return false;

    ViewsLoader::getInstance().loadCutsceneView(cutsceneID_);
    const auto player = ViewsLoader::getInstance().createView<CSPlayer>(cutsceneID_);
    StoryLine::getInstance().notifyStoryPointReached(cutsceneID_ + "@START");
    if (!player) {
        engine::logError("[PlayCSTransitionLogic] there is no cutscene \"%s\"", cutsceneID_.c_str());
        // The story waits for its end, and must go on without it.
        onCSFinishShowLastPage(cutsceneID_);
        return false;
    }

    player_ = player;
    addChild(player);
    player->addCSPlayerListener(this);
    player->setEaseInEnable(false);
    player->setFadeOutSoundMode(CSPlayer::FOSM_ON_HIDE_FINISH);
    player->run(this);
    hud->onCSOpen(cutsceneID_);
    return true;
}

void PlayCSTransitionLogic::onCSStartShowFirstPage(const std::string& cutsceneID) {
    openingPhases().onCSRunFirstFrame(cutsceneID);
    if (listener_) listener_->onTransitionCSStartShowFirstPage(cutsceneID);
    DlcGroupsManager::getInstance().pushAllObsoleteGroupsForDeletion();
}

void PlayCSTransitionLogic::onCSFinishShowLastPage(const std::string& cutsceneID) {
    const engine::RefPtr<Node> alive(this);
    StoryLine::getInstance().notifyStoryPointReached(cutsceneID_ + "@END");
    StoryLine::getInstance().notifyStoryPointReached(cutsceneID_ + "@END_TRANSITION");
    ViewsLoader::getInstance().unloadCutsceneView(cutsceneID);
}

void PlayCSTransitionLogic::onCSEnded(const std::string& cutsceneID) {
    const engine::RefPtr<Node> alive(this);
    endCutscene();
    onTransitionLogicFinished();
}

void PlayCSTransitionLogic::endCutscene() {
    state_ = State::Over;
    player_->delCSPlayerListener(this);
    player_ = nullptr;
    openingPhases().onAfterCloseCS();
    if (listener_) listener_->onTransitionCSEnded(cutsceneID_);
    if (IMainSessionGui* hud = GuiManager::getInstance().getMainGui()) hud->onCSFinish(cutsceneID_);
}

// Broken off, the cutscene has not been seen; but those who wait for its end must not wait for ever.
void PlayCSTransitionLogic::onBeforeDeletingLogic() {
    const engine::RefPtr<CSPlayer> player = player_.get();
    if (!player) return;
    player->setResLoader(nullptr);
    endCutscene();
    player->removeFromParent();
}
