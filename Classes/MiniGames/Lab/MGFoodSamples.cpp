#include "Classes/MiniGames/Lab/MGFoodSamples.h"

#include "Classes/Nodes/QVCatcherNode.h"
#include "Classes/Sessions/GameContainer.h"
#include "Classes/Sessions/Scripts/SceneLogic.h"
#include "Classes/Sessions/SessionServices.h"
#include "Classes/Tutorials/TutorialsSystem.h"
#include "engine/ui/ScrollView.h"

#include <utility>

namespace {

const SceneLogic<MGFoodSamples> foodSamples{"MG_FOOD_SAMPLES", {"DEFAULT"}};

constexpr const char* monitorNodeNames[] = {"arrow_1",       "arrow_2",       "arrow_3", "arrow_bot", "arrow_top",    "merge_point_1",
                                            "merge_point_2", "merge_point_3", "plus_1",  "plus_2",    "samples_panel"};
constexpr const char *tutorialID = "MG_FOOD_SAMPLES", *tutorialTimer = "FOOD_SAMPLES_TUTORIAL";

TutorialsSystem& tutorials() { return TutorialsSystem::getInstance(); }
BValue::Map tutorialStep(int step) { return {{"tutorial_id", tutorialID}, {"step", step}}; }
bool isStill(const engine::Node* node) { return !node || node->getNumberOfRunningActions() == 0; }

} // namespace

const MGFoodSamples::sStage* MGFoodSamples::getPlayedStage() const {
    return gameState_ == GameState::Playing && monitorLoaded && stages_.contains(stage_) ? &stages_.at(stage_) : nullptr;
}

void MGFoodSamples::setBusy(bool busy) {
    busy ? lockTouches() : unlockTouches();
    if (std::exchange(busy_, busy) != busy) busy ? lockMainGui() : unlockMainGui();
}

// --- Opening

void MGFoodSamples::onMGLogicOpened(const std::string& sceneID, const BValue::Map& params, GameSession* session) {
    MGSessionLogic::onMGLogicOpened(sceneID, params, session);
    pattern_ = nodeOf("pattern");
    if (!pattern_) return;
    initMG();
    updateSceneStaticState();
    restoreModeSamplesPositions();
    initSamplesPanel(true);
    if (firstEnter) runMGFirstEnterLogic();
    if (gameState_ == GameState::Final) {
        setBusy(true);
        showFinalText();
    }
    if (panel_) panel_->jumpToTop();
}

void MGFoodSamples::initMG() {
    root_ = getContainer()->getContainerNode();
    reportOnce("MG_FOODSAMPLES_OPENDED");
    stage_ = savedStage;
    gameState_ = savedState;
    introScrollDone_ = firstScroll;
    for (int number = 1; number <= mergerCount; ++number)
        if (Node* merger = nodeOf(getMergerName(number))) mergers_.push_back(merger);
    initPanelTouches();

    setting("auto_scrolling_step_elements_relative").into(autoScrollStep_);
    setting("arrow_top_highlight_limit_percent").into(arrowTopLimit_);
    setting("arrow_bot_highlight_limit_percent").into(arrowBottomLimit_);
    setting("tutorial_activate_time").into(tutorialCountdown_);
    setting("stages_amount").into(stagesAmount_);
    setting("sample_return_speed").into(sampleReturnSpeed_);
    setting("scrolling_total_time").into(scrollingTotalTime_);
    setting("stage_checkmark_sound_delay").into(stageCompleteSoundDelay_);
    setting("win_game_checkmark_sound_delay").into(gameCompleteSoundDelay_);
    for (int number = 1; number <= stagesAmount_; ++number) {
        const Setting stage = setting(std::to_string(number));
        stage["pattern"].into(stages_[number].pattern);
        stage["samples"].into(stages_[number].samples);
    }
    createPatternNodesTracks();
    if (stage_ >= 1) prepareNextStage();
}

void MGFoodSamples::runMGFirstEnterLogic() {
    savedStage.set(stage_ = 1);
    savedState.set(gameState_ = GameState::Playing);
    prepareNextStage();
    setBusy(true);
    firstEnter.set(false);
    firstScroll.set();
    say("BB_MG_6_03", [this] {
        playSound("FS_INITIAL_LOAD");
        play("anim_monitor", "action_1").then([this] { updateSceneStaticState(); });
    });
}

// --- The monitor

void MGFoodSamples::updateSceneStaticState() {
    const bool isPlaying = !firstEnter && gameState_ == GameState::Playing, isAtWork = firstEnter || isPlaying;
    setShown("robohand_1", isAtWork);
    setShown("robohand_2", !isAtWork);
    loop("anim_monitor", isPlaying ? "idle_2" : "idle_1");
    if (isAtWork) loop("anim_note", "idle_1");
    if (firstEnter) {
        if (isStill(shown("loading_ud"))) act("loading_ud", "action");
        return;
    }
    for (const char* name : {"black_layer", "main_monitor", "monitor_patch_2"}) setShown(name, isPlaying);
    if (!isPlaying) return;
    hide("monitor_st1", "loading_ud");
    initSamplesPanel(true);
    updateSceneMonitorState(true);
}

void MGFoodSamples::updateSceneMonitorState(bool loadIfNeeded) {
    const bool loaded = monitorLoaded;
    const auto present = [loaded](Node* node) {
        if (!node) return;
        node->setVisible(loaded);
        node->setOpacity(255);
    };
    for (const char* name : monitorNodeNames) present(nodeOf(name));
    present(pattern_);
    arrowsActive_ = {}; // they shine again
    if (loaded) updateSamplesPanelArrows();
    if (!loaded) {
        if (once(loadedOnce) || loadIfNeeded) runLoadingAnim();
        for (const char* glow : {"pattern_1", "pattern_2"})
            if (Node* node = pattern_->getChildByName(glow)) node->setOpacity(0);
        for (Node* merger : mergers_) merger->removeAllChildren();
    } else if (panel_ && !std::exchange(introScrollDone_, true)) {
        // Shows that the list goes on.
        panel_->jumpToBottom();
        panel_->scrollToTop(1.5f, true);
        introScrollLock_ = true;
        lockTouches();
    }
}

void MGFoodSamples::runLoadingAnim() {
    show("monitor_patch");
    if (!isStill(nodeOf("loading_mm"))) return;
    act("loading_mm", "action").then([this] { runAfter(0, [this] { onMonitorLoaded(); }); });
}

void MGFoodSamples::onMonitorLoaded() {
    if (gameState_ != GameState::Playing) return; // skipped meanwhile
    monitorLoaded.set();
    if (panel_ && !tutorialCompleted) runTutorialStartCounter();
    reportMetric(eMetricType::MINIGAME_ROUND_START, {{"scene_id", getSessionSceneID()}, {"round_id", stage_}});
    if (isStill(nodeOf("monitor_patch"))) act("monitor_patch", "hide");
    updateSceneMonitorState(false);
    if (!introScrollLock_) setBusy(false);
}

// --- The end of a stage, and of the game

void MGFoodSamples::checkIsWin() {
    solved_ = false;
    for (const Node* merger : mergers_) saveMerger(*merger, nullptr);
    reportMetric(eMetricType::MINIGAME_ROUND_END, {{"scene_id", getSessionSceneID()}, {"round_id", stage_}});
    sendWrongPatternsMetric();
    wrongPatterns.set(0);
    if (stage_ < stagesAmount_) {
        savedStage.set(++stage_);
    } else {
        gameState_ = GameState::Over;
        savedState.set(GameState::Final);
    }
    monitorLoaded.set(false);

    act("pattern", "pulse");
    playSound("FS_PULSE");
    showIdleBBT("BB_MG_6_05");
    act("monitor_patch", "final_delay").then([this] {
        stop("pattern", "pulse");
        act("monitor_patch", "show").then([this] { onStageCovered(); });
    });
}

void MGFoodSamples::onStageCovered() {
    updateSceneMonitorState(false);
    if (gameState_ != GameState::Playing) {
        runAfter(gameCompleteSoundDelay_, [this] { playSound("FS_COMPLETE_ALL"); });
        act("monitor_patch", "win_game").then([this] { runMGFinalState(); });
        return;
    }
    runAfter(stageCompleteSoundDelay_, [this] { playSound("FS_COMPLETE"); });
    act("monitor_patch", "win_stage").then([this] {
        runLoadingAnim();
        prepareNextStage();
    });
}

void MGFoodSamples::sendWrongPatternsMetric() const {
    reportMetric(eMetricType::MG_FOOD_SAMPLES_WRONG_PATTERNS, {{"round_id", "ROUND" + std::to_string(stage_)}, {"wrong_count", wrongPatterns.get()}});
}

void MGFoodSamples::runMGSkipBehavior() {
    if (!pattern_) return leaveMG();
    setBusy(true);
    sendWrongPatternsMetric();
    savedState.set(gameState_ = GameState::Final);
    lastTemplate.set(stagesAmount_);
    monitorLoaded.set(false);
    loadedOnce.set();
    updateSceneMonitorState(false);
    runMGFinalState();
    playSound("FS_COMPLETE_SKIP");
}

void MGFoodSamples::runMGFinalState() {
    hide("black_layer", "main_monitor", "monitor_patch", "monitor_patch_2", "robohand_1");
    show("robohand_2");
    play("anim_monitor", "action_2").thenLoop("idle_1").then([this] { showFinalText(); });
}

void MGFoodSamples::showFinalText() {
    play("anim_note", "action_1").then([this] { play("anim_node", "idle_2"); });
    say("BB_MG_6_04", [this] {
        if (std::exchange(gameState_, GameState::Over) != GameState::Over) {
            lastTemplate.set(stagesAmount_);
            savedState.set(GameState::Over);
        }
        setBusy(false);
        MGCompleteFinishCondition();
        leaveMG();
    });
}

// --- The tutorial comes when the player hesitates, or taps beside the things

void MGFoodSamples::runTutorialStartCounter() {
    enable("cr_cancel_tutorial");
    every(tutorialTimer, 0.2f, [this](float seconds) { onCounterTick(seconds); });
}

void MGFoodSamples::stopTutorialStartCounter() {
    disable("cr_cancel_tutorial");
    stopTimer(tutorialTimer);
}

void MGFoodSamples::onCatcherClickDown(QVCatcherNode* catcher, Touch*, Event*) {
    if (catcher->checkCatcherName("cr_cancel_tutorial")) stopTutorialStartCounter();
}

void MGFoodSamples::onCounterTick(float seconds) {
    GuiManager& windows = GuiManager::getInstance();
    tutorialCountdown_ -= seconds;
    if (tutorialCountdown_ >= 0 || isMGSkipping() || windows.isWindowOpen("WND_MG_INFO") || windows.isWindowOpen("WND_QUESTION_DIALOG")) return;
    stopTutorialStartCounter();
    if (!tutorialCompleted) showTutorial();
}

void MGFoodSamples::onBlackLayerTouchEnd() {
    if (!panel_ || tutorialCompleted || !monitorLoaded) return;
    if (panel_->getScrolledPercent().y == 0) return showTutorial();
    constexpr float seconds = 0.5f;
    panel_->scrollToTop(seconds, true);
    lockTouches();
    runAfter(seconds, [this] {
        unlockTouches();
        showTutorial();
    });
}

void MGFoodSamples::showTutorial() {
    tutorialTriggered.set();
    reportMetric(eMetricType::TUTORIAL_STEP, tutorialStep(1));
    if (tutorials().getRunningTutorialID().empty()) tutorials().runTutorial(tutorialID);
    else sendUniformEventFromSessionLogic("MG_FOOD_SAMPLES_REPEAT_TUTORIAL");
}

void MGFoodSamples::completeTutorial() {
    if (!once(tutorialCompleted)) return;
    sendUniformEventFromSessionLogic("MG_FOOD_SAMPLES_TUTORIAL_END");
    const bool neededNoHelp = !tutorialTriggered && once(firstSampleDropped);
    reportMetric(eMetricType::TUTORIAL_STEP, tutorialStep(neededNoHelp ? 0 : 2));
    // A running tutorial reports its end itself.
    if (neededNoHelp || tutorials().getRunningTutorialID() != tutorialID) reportMetric(eMetricType::TUTORIAL_END, {{"tutorial_id", tutorialID}});
}
