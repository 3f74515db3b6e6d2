#include "Classes/MiniGames/Arcade/MGFreddieGame.h"

#include "Classes/Nodes/QVCatcherNode.h"
#include "Classes/Sessions/Scripts/SceneLogic.h"
#include "Classes/Sessions/SessionServices.h"
#include "corvel/nodes/BClippingNode.h"
#include "engine/core/Log.h"

using sessions::hud;

MGFreddieGame::MGFreddieGame() { GuiManager::getInstance().addGuiManagerListener(this); }

void MGFreddieGame::onMGLogicOpened(const std::string& sceneID, const BValue::Map& params, GameSession* session) {
    MGSessionLogic::onMGLogicOpened(sceneID, params, session);
    steps_ = param("steps").ids();
    sides_ = param("sides").ids();
    sides_.resize(steps_.size());
    param("hp_steps").into(hpMax_);
    if (steps_.empty() || hpMax_ < 1) return engine::logError("[MGFreddieGame] %s has no course", sceneID.c_str());
    stepsCount_ = std::max<int>(savedSteps, 0);
    hp_ = savedHP();

    disable("start_btn_cr", "resume_btn_cr", "cr_restart", "cr_to_start", "cr_end");
    enable(wasStarted ? "resume_btn_cr" : "start_btn_cr", "controls");
    if (Node* window = shown(wasStarted ? "window_pause" : "window_start")) window->setOpacity(255);
    if (const Node* bar = nodeOf("hp_bar_clipper")) hpBarWidth_ = bar->getContentSize().width;
    showHP();
    initLines();
    // Also on the start screen: so the first, empty passes are over as soon as the race begins.
    every("UPDATE_APPEARANCE", 0.1f, [this](float) { eachLine(&RoadLine::accelerate); });
}

void MGFreddieGame::save() const {
    savedSteps.set(stepsCount_);
    savedHP().set(hp_);
}

void MGFreddieGame::onCatcherClickUp(QVCatcherNode* catcher, Touch* touch, Event*) {
    const std::string name = catcher ? catcher->getName() : "";
    if (isMGComplete() && name != "cr_end") return;
    if (name == "start_btn_cr" || name == "resume_btn_cr") {
        startGame();
        playSound("GAME_PRESS_PLAY");
        if (needRestart || hp_ < 1) restartGame();
    } else if (name == "cr_to_start") {
        hideLoseScreen();
        enable("cr_restart");
        restartShown_ = true;
        act("window_restart", "show");
    } else if (name == "cr_restart") {
        restartShown_ = false;
        act("window_restart", "hide");
        playSound("GAME_PRESS_PLAY");
        restartGame();
    } else if (name == "cr_end") {
        leaveMG();
    } else if (name == "controls" && touch && !controlsLocked_ && !restartShown_) {
        steer(*catcher, *touch);
    }
}

// --- A run

void MGFreddieGame::startGame() {
    disable("start_btn_cr", "resume_btn_cr");
    act(wasStarted ? "window_pause" : "window_start", "hide");
    wasStarted.set();
    save();
    eachLine(&RoadLine::dropSpeed);
    for (size_t type = 0; type < AP_COUNT; ++type)
        if (type != AP_ROAD_CP) runAppearance(static_cast<eAppearanceType>(type));
    for (const eRoadSideType side : {RS_LEFT, RS_MIDDLE, RS_RIGHT}) runBlockers(side);
    act("car", "run");
    playSound("GAME_ENGINE_LOOP");
    every("UPDATE_SPEED", 0.033f, [this](float) { eachLine(&RoadLine::pickUpPace); });
    every("UPDATE_COLLISION", 0.05f, [this](float) { updateCollision(); });
    controlsLocked_ = false;
}

void MGFreddieGame::finishGame() {
    gameOver_ = true;
    if (hp_ < 1) {
        needRestart.set();
        enable("cr_to_start");
        playSound("GAME_LOSE");
        showWindow("window_lose");
    } else {
        if (!hitObstacle) achieve("ACH_PRO_DRIVER");
        MGCompleteFinishCondition();
        showWinScreen();
    }
    reportMetric(eMetricType::MG_RACER_END, {{"obstacle_count", hpMax_ - hp_}});
    save();
}

void MGFreddieGame::restartGame() {
    stepsCount_ = 0;
    hp_ = hpMax_;
    showHP();
    if (Node* progress = nodeOf("hp_mini_map/hp_mini_map_car")) {
        progress->stopAllActions();
        progress->setPosition(miniMapCarStart_);
    }
    if (finishLineStarted_) undoFinishLine();
    for (sRoadSideInfo& side : roadSides_) side.active = false;
    gameOver_ = controlsLocked_ = false;
    disable("cr_restart");
    needRestart.set(false);
}

void MGFreddieGame::decreaseHP() {
    hitObstacle.set();
    --hp_;
    showHP();
    save();
    if (hp_ < 1) finishGame();
}

void MGFreddieGame::showHP() {
    auto* bar = nodeOf<BClippingNode>("hp_bar_clipper");
    if (!bar) return;
    bar->setVisible(hp_ > 0);
    if (hp_ < 1) return;
    bar->setContentSize({hpBarWidth_ * static_cast<float>(hp_) / static_cast<float>(hpMax_), bar->getContentSize().height});
    // Only a new type takes its shape from the size.
    bar->setDrawType(DNT_NONE);
    bar->setDrawType(DNT_RECT);
    bar->redrawRenderer();
}

// --- The game's own windows

void MGFreddieGame::showWindow(Name name) {
    Node* window = nodeOf(name);
    if (!window) return;
    act(window, "show");
    for (const auto& child : window->getChildren()) act(child.get(), "run");
}

void MGFreddieGame::showWinScreen() {
    enable("cr_end");
    playSound("GAME_WIN");
    showWindow("window_win");
    runAfter(static_cast<float>(getSessionParam("win_screen_timer").getDouble()), leaving());
}

void MGFreddieGame::hideLoseScreen() {
    disable("cr_to_start");
    Node* window = nodeOf("window_lose");
    if (!window) return;
    stop(window, "show");
    for (const auto& child : window->getChildren()) stop(child.get(), "run");
    act(window, "hide");
}

// --- The road waits behind the HUD's windows

void MGFreddieGame::onBtnMGSkipClicked() {
    if (hud()) hud()->pauseCurrentSession(getSessionSceneID());
}

void MGFreddieGame::onBtnMGInfoClicked() {
    MGSessionLogic::onBtnMGInfoClicked();
    if (hud() && getMGInfo()) hud()->pauseCurrentSession(getSessionSceneID());
}

void MGFreddieGame::onWindowClosed(const std::string& windowID) {
    if (hud() && (windowID == "WND_QUESTION_DIALOG" || windowID == "WND_MG_INFO")) hud()->resumeCurrentSession(getSessionSceneID());
}

void MGFreddieGame::onBtnMGSkipConfirmClicked() {
    MGSessionLogic::onBtnMGSkipConfirmClicked();
    if (isMGSkipping()) hideLoseScreen();
}

void MGFreddieGame::runMGSkipBehavior() {
    MGCompleteFinishCondition();
    gameOver_ = controlsLocked_ = true;
    disable("controls");
    stopSpeed();
    showWinScreen();
}

const SceneLogic<MGFreddieGame> freddieGame{"MG_FREDDIE_GAME", {"DEFAULT"}};
