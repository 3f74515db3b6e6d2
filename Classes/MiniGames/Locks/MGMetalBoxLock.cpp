#include "Classes/MiniGames/Locks/MGMetalBoxLock.h"

#include "Classes/Director/GameDirector.h"
#include "Classes/Nodes/QVCatcherNode.h"
#include "Classes/SceneTools/SceneCurtainListener.h"
#include "Classes/Sessions/GameSession.h"
#include "Classes/Sessions/Scripts/SceneLogic.h"
#include "Classes/Sessions/SessionServices.h"
#include "engine/actions/Changes.h"
#include "engine/core/Log.h"

using engine::Vec2;

namespace {

constexpr const char* lineTimer = "METAL_BOX_PROCESS_LINE";
const std::string resetCurtain = "METAL_BOX_LOCK_RESET";

} // namespace

// --- Opening

void MGMetalBoxLock::onMGLogicOpened(const std::string& sceneID, const BValue::Map& params, GameSession* session) {
    MGSessionLogic::onMGLogicOpened(sceneID, params, session);
    initMGParams();
    initPlayfield();
    if (!zone_) return engine::logError("[MGMetalBoxLock] %s lacks its playfield", sceneID.c_str());
    listenToTouches(session, {.began = [this](Touch& touch) { return onTouchBegan(touch); },
                              .moved = [this](Touch& touch) { onTouchMoved(touch); },
                              .ended = [this](Touch&) { onTouchEnded(); }});
    enable("cr_reset", "cr_bbt");
    stageNumber_ = savedStage;
    if (stageNumber_ <= data_.stageAmount) initNewStage();
}

void MGMetalBoxLock::initMGParams() {
    if (GameDirector::getInstance().getNearestScreenRatio() >= GameDirector::SR_16X9 && nodeOf("19_9")) data_.ratioGroup = "19_9";
    if (const Node* indent = nodeOf(data_.ratioGroup + "/indent")) data_.indent = indent->getContentSize().width;
    if (const Node* line = nodeOf(data_.ratioGroup + "/line_size")) data_.lineSize = line->getContentSize();
    if (const Node* offset = nodeOf("offset")) data_.offsetVector = offset->getPosition();

    const std::string lazy = getSessionSceneModeID() == "LAZY_MOUSE" ? "_lazy" : "";
    setting("rows_count").numberInto(data_.rowsCount);
    setting("cols_count").numberInto(data_.colsCount);
    setting("stage_amount").numberInto(data_.stageAmount);
    setting("game_delay").numberInto(data_.gameDelay);
    setting("step_delay").numberInto(data_.stepDelay);
    setting("step_max" + lazy).numberInto(data_.stepMax);
    setting("step_count" + lazy).numberInto(data_.stepCount);
    setting("dead_zone_scale").numberInto(data_.deadZoneScale);
    setting("scene_curtain_values")["fade_in"].numberInto(data_.curtainFadeIn);
    setting("scene_curtain_values")["fade_out"].numberInto(data_.curtainFadeOut);
    setting("scene_curtain_values")["show_time"].numberInto(data_.curtainShowTime);
    setting("fadeOutGame").numberInto(data_.fadeOutGame);
    setting("endGameDelay").numberInto(data_.endGameDelay);
    setting("endGameFadeIn").numberInto(data_.endGameFadeIn);
    setting("dotMoveSpeed").numberInto(data_.dotMoveSpeed);
    setting("line_size_start_ratio").numberInto(data_.lineSizeStartRatio);
    setting("line_size_end_ratio").numberInto(data_.lineSizeEndRatio);
}

// --- Dragging a head

bool MGMetalBoxLock::onTouchBegan(const Touch& touch) {
    if (!takesInput() || isMGComplete()) return false;
    const Vec2 point = zone_->convertToNodeSpace(touch.location);
    for (const Side& side : sides_) {
        const Vec2 apart = side.head->getPosition() - point;
        if (std::max(std::abs(apart.x), std::abs(apart.y)) > data_.indent * 2.5f) continue;
        activeColor_ = side.color;
        stopTimer(lineTimer);
        setHeadsActive(true);
        return true;
    }
    return false;
}

void MGMetalBoxLock::onTouchMoved(const Touch& touch) {
    if (!takesInput() || activeColor_ == COLOR_NONE) return;
    finger_ = zone_->convertToNodeSpace(touch.location);
    const Vec2 head = sideOf(activeColor_).head->getPosition();
    const eDirection way = MirroredLines::getDirectionFromTwoPos(head, finger_);
    if (isDragging_ || way == DIRECTION_NONE || head.distance(finger_) < data_.offsetVector.length() * data_.deadZoneScale) return;
    const auto [x, y] = data_.offsetVector;
    touchOffset_ = way == DIRECTION_LEFT ? Vec2(y, x) : way == DIRECTION_RIGHT ? Vec2(-y, x) : way == DIRECTION_UP ? Vec2(x, -y) : Vec2(x, y);
    isDragging_ = true;
    playSound("MG_METAL_BOX_LINE_START");
    every(lineTimer, data_.stepDelay, [this](float) { processLines(); });
}

// The line goes on to where the finger was last.
void MGMetalBoxLock::onTouchEnded() {
    if (std::exchange(isDragging_, false)) playSound("MG_METAL_BOX_LINE_STOP");
    setHeadsActive(false);
}

void MGMetalBoxLock::setHeadsActive(bool active) {
    for (const Side& side : sides_) {
        stop(side.head, "activate", "deactivate");
        act(side.head, active ? "activate" : "deactivate");
    }
}

void MGMetalBoxLock::processLines() {
    const Vec2 finger = seenAs(activeColor_, finger_ - origin_), target = seenAs(activeColor_, finger_ + touchOffset_ - origin_);
    const Vec2 tipBefore = lines_.getTip();
    bool hit = false;
    for (int step = 0; step < data_.stepCount && !hit && !isTimerRunning("BOUNCE") && !lines_.isSolved(); ++step) {
        const bool mayTurn = isDragging_ && lines_.getTip().distance(finger) >= data_.offsetVector.length() * data_.deadZoneScale;
        hit = lines_.follow(target, data_.stepMax, mayTurn);
    }
    if (lines_.getTip() == tipBefore) {
        for (const Side& side : sides_) placeHead(side);
        return;
    }
    drawLines();
    if (hit) {
        bounceLines();
        startSoundWithBreak("MG_METAL_BOX_HIT");
    }
    checkWinCondition();
}

// --- Stages

void MGMetalBoxLock::checkWinCondition() {
    if (!lines_.isSolved() || isMGComplete()) return;
    stopTimer(lineTimer);
    inputBlocked_ = true;
    if (++stageNumber_ <= data_.stageAmount) return runNextStageSequance();
    MGCompleteFinishCondition();
    reportStages();
    runFinalSequance();
}

void MGMetalBoxLock::runNextStageSequance() {
    lockMainGui();
    savedStage.set(stageNumber_);
    const Sequel release = [this] {
        unlockMainGui();
        inputBlocked_ = false;
    };
    const Sequel rebuild = [this, release] {
        initNewStage();
        runAfter(data_.gameDelay, [this, release] { act("curtain", "fade_in").then(release); });
    };
    startSoundWithBreak("MG_METAL_BOX_POINT_REACHED");
    runAfter(durationOf("MG_METAL_BOX_POINT_REACHED"), [this, rebuild] {
        playSound("MG_METAL_BOX_LEVEL_COMPLETE");
        runAfter(data_.gameDelay, [this, rebuild] { act("curtain", "fade_out").then(rebuild); });
    });
}

// --- The reset button

void MGMetalBoxLock::onCatcherClickDown(QVCatcherNode* catcher, Touch*, Event*) {
    if (catcher->getName() != "cr_reset") return;
    act("reset_bttn", "click_down");
    playSound("MG_METAL_BOX_RESET");
}

void MGMetalBoxLock::onCatcherClickCanceled(QVCatcherNode* catcher, Touch*, Event*) {
    if (catcher->getName() != "cr_reset") return;
    stop("reset_bttn", "click_down");
    act("reset_bttn", "click_up");
}

void MGMetalBoxLock::onCatcherClickUp(QVCatcherNode* catcher, Touch* touch, Event* event) {
    onCatcherClickCanceled(catcher, touch, event);
    if (catcher->getName() != "cr_reset" || !takesInput() || !sessions::hud()) return;
    disable("cr_reset");
    inputBlocked_ = true;
    stopTimer(lineTimer);
    sessions::hud()->runSceneCurtain(
        {.curtainID = resetCurtain, .fadeInTime = data_.curtainFadeIn, .holdTime = data_.curtainShowTime, .fadeOutTime = data_.curtainFadeOut});
}

void MGMetalBoxLock::onSceneCurtainFadeInFinish(const std::string& curtainID) {
    if (curtainID != resetCurtain || isMGComplete()) return;
    lines_.clear();
    for (sDot& dot : dots_) updateDotState(dot, DOT_AT_START);
    drawLines();
}

void MGMetalBoxLock::onSceneCurtainFadeOutFinish(const std::string& curtainID) {
    if (curtainID != resetCurtain) return;
    inputBlocked_ = false;
    enable("cr_reset");
}

// --- The end

void MGMetalBoxLock::reportStages() const { reportMetric(eMetricType::MG_METAL_BOX_LOCK_LEVEL_COMPLETE, {{"template_number", stageNumber_ - 1}}); }

void MGMetalBoxLock::runMGSkipBehavior() {
    lockTouches();
    stopTimer(lineTimer);
    reportStages();
    runAfter(data_.endGameDelay, [this] {
        for (sDot& dot : dots_)
            if (!dot.isTaken()) updateDotState(dot, DOT_FLYING_TO_EXIT);
        runAfter(0.5f, [this] { runFinalSequance(); });
    });
}

void MGMetalBoxLock::runFinalSequance() {
    startSoundWithBreak("MG_METAL_BOX_POINT_REACHED");
    runAfter(data_.endGameDelay, [this] {
        playSound("MG_METAL_BOX_WIN");
        act("curtain", "fade_out");
    });
    runAfter(data_.endGameDelay + data_.fadeOutGame, [this] {
        if (Node* box = showNode("anim_box", engine::fadeIn(data_.endGameFadeIn))) box->setOpacity(0);
        runAfter(data_.endGameFadeIn, [this] { openBox(); });
    });
}

void MGMetalBoxLock::openBox() {
    hide("back_2", "plate_back", "plate_pref_2", "plate_zone", "reset_bttn", "zone", "curtain");
    play("anim_box", "action_1").locked().then([this] {
        play("anim_box", "idle_2").locked();
        runAfter(data_.gameDelay, leaving());
    });
}

const SceneLogic<MGMetalBoxLock> metalBoxLock{"MG_METAL_BOX_LOCK", {"DEFAULT", "LAZY_MOUSE"}};
