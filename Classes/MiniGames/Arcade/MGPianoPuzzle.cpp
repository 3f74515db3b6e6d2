#include "Classes/MiniGames/Arcade/MGPianoPuzzle.h"

#include "Classes/Gui/GuiManager.h"
#include "Classes/Nodes/QVCatcherNode.h"
#include "Classes/Sessions/Scripts/SceneLogic.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"

#include <algorithm>

using std::to_string;

namespace {

// A window calls the next step off: the demo, or the player's turn.
constexpr std::string_view nextStep = "NEXT_STEP", demo = "DEMO", idleHint = "BBT_TIMER";
constexpr float lastNoteRings = 0.55f;

int keyOf(const QVCatcherNode& catcher) { return engine::toInt(catcher.getName().substr(std::min<size_t>(3, catcher.getName().size()), 2)); }
std::string glowOf(int key) { return to_string(key) + "g"; }

} // namespace

MGPianoPuzzle::MGPianoPuzzle() { GuiManager::getInstance().addGuiManagerListener(this); }

size_t MGPianoPuzzle::roundLength() const {
    if (skipStarted_) return sequence_.size();
    return std::min(static_cast<size_t>(std::max(numKeysInFirstRound_ + currentRound_ * addNumKeysByRound_, 1)), sequence_.size());
}

// --- Opening

void MGPianoPuzzle::onMGLogicOpened(const std::string& sceneID, const BValue::Map& params, GameSession* session) {
    MGSessionLogic::onMGLogicOpened(sceneID, params, session);
    initMGParams();
    if (sequence_.empty()) return engine::logError("[MGPianoPuzzle] %s has no melody", sceneID.c_str());
    currentRound_ = savedRound;
    for (int key = 1; key <= keyCount; ++key) {
        enable("cr_" + to_string(key));
        show(to_string(key));
    }
    startMG();
}

void MGPianoPuzzle::initMGParams() {
    for (const Setting note : setting("sequence").entries())
        if (note.is<BValue::Map>()) sequence_.push_back({note["key_num"].valueOr(0), note["start_time"].valueOr(0.0f)});
    setting("num_keys_in_first_round").into(numKeysInFirstRound_);
    setting("add_num_keys_by_round").into(addNumKeysByRound_);
    setting("pressed_key_hold_time").into(pressedKeyHoldTime_);
    setting("before_demo_delay").into(beforeDemoDelay_);
    setting("after_demo_delay").into(afterDemoDelay_);
    setting("after_loss_delay").into(afterLossDelay_);
    setting("bbt_frequency").into(bbtFrequency_);
}

void MGPianoPuzzle::startMG() {
    state_ = currentRound_ == 0 ? PS_BLACK_BAR : PS_DEMO;
    if (state_ == PS_DEMO) onceAfter(nextStep, beforeDemoDelay_, [this] { startDemo(); });
    else runAfter(beforeDemoDelay_, [this] { say("BB_2_MG_00", [this] { onTextOver(0.5f); }); });
}

void MGPianoPuzzle::onTextOver(float delay) {
    state_ = PS_DEMO;
    if (windowOpen_) return;
    if (isMGSkipping()) return skipMG();
    hideAllGlow();
    onceAfter(nextStep, delay, [this] { startDemo(); });
}

// --- The demo

void MGPianoPuzzle::startDemo() {
    if (windowOpen_) return;
    keyIndex_ = 0;
    every(demo, 0, [this, elapsed = 0.0f](float seconds) mutable { updateDemoTimeline(elapsed += seconds); });
}

void MGPianoPuzzle::updateDemoTimeline(float elapsed) {
    if (keyIndex_ < roundLength()) {
        if (elapsed >= sequence_[keyIndex_].start_time) pressKey(sequence_[keyIndex_].key_num);
    } else if (sequence_.empty() || elapsed >= sequence_[keyIndex_ - 1].start_time + pressedKeyHoldTime_ + lastNoteRings) {
        stopTimer(demo);
        onDemoFinished();
    }
}

void MGPianoPuzzle::onDemoFinished() {
    hideAllGlow();
    if (isMGSkipping()) return winMG();
    startBBTTimer();
    keyIndex_ = 0;
    state_ = PS_PLAYER_TURN;
    onceAfter(nextStep, afterDemoDelay_, [this] { inputLocked_ = windowOpen_; });
}

// --- The player's turn

void MGPianoPuzzle::onCatcherClickDown(QVCatcherNode* catcher, Touch*, Event*) {
    if (catcher && !inputLocked_ && pressKey(keyOf(*catcher))) pressedCatcher_ = catcher;
}

void MGPianoPuzzle::onCatcherClickUp(QVCatcherNode* catcher, Touch*, Event*) {
    if (!catcher || catcher != pressedCatcher_) return;
    pressedCatcher_ = nullptr;
    releaseKey(keyOf(*catcher));
    checkMGStatus(keyOf(*catcher));
}

void MGPianoPuzzle::checkMGStatus(int key) {
    if (getCorrectKey(keyIndex_) != key) return lossMG();
    if (keyIndex_ == sequence_.size()) {
        if (!incorrectKey) achieve("ACH_PIANIST");
        MGCompleteFinishCondition();
        winMG();
    } else if (keyIndex_ == roundLength()) {
        inputLocked_ = true;
        savedRound.set(++currentRound_);
        startMG();
    }
}

void MGPianoPuzzle::startBBTTimer() {
    bbtElapsed_ = 0;
    every(idleHint, 0.5f, [this](float seconds) {
        if ((bbtElapsed_ += seconds) < bbtFrequency_) return;
        showIdleBBT("BB_2_MG_03");
        bbtElapsed_ = 0;
    });
}

void MGPianoPuzzle::lossMG() {
    stopTimer(idleHint);
    state_ = PS_BLACK_BAR;
    const Sequel again = [this] { onTextOver(afterLossDelay_); };
    if (once(lossExplained)) runAfter(0.25f, [this, again] { say("BB_2_MG_01", again); });
    else runAfter(pressedKeyHoldTime_ * 3, again);
}

// --- Keys

bool MGPianoPuzzle::pressKey(int key) {
    if (isKeyPressed(key) || keyIndex_ >= roundLength()) return false;
    bbtElapsed_ = 0;
    playSound("S" + to_string(key));
    setKeyState(key, true);
    const bool isRight = getCorrectKey(++keyIndex_) == key;
    if (isRight) showLight(glowOf(key), "action1");
    // In a demo the key comes up by itself. The next one may have begun when the player's last key is down.
    act(to_string(key), "action_down").then([this, key, isDemo = state_ == PS_DEMO] {
        if (isDemo) act(to_string(key), "action_wait").then([this, key] { releaseKey(key); });
    });
    if (isRight) return true;

    incorrectKey.set();
    inputLocked_ = true;
    switchGlowsOff();
    showLight("red_light", "action0");
    reportMetric(eMetricType::MG_PIANO_PUZZLE_RESET, {{"key_id", currentRound_ + 3}});
    return true;
}

void MGPianoPuzzle::releaseKey(int key) {
    act(to_string(key), "action_up").then([this, key] { setKeyState(key, false); });
    if (state_ != PS_DEMO) hideLight(glowOf(key));
}

void MGPianoPuzzle::setKeyState(int key, bool down) {
    if (!isKey(key)) return;
    keyStates_[static_cast<size_t>(key - 1)] = down;
    switchShadow(key);
}

void MGPianoPuzzle::resetKey(int key) {
    setKeyState(key, false);
    stop(to_string(key), "action_down", "action_wait", "action_up");
    if (Node* node = nodeOf(to_string(key))) node->setOpacity(255);
}

// A key that is down lies in the shadow of its left neighbour, while that is up.
void MGPianoPuzzle::switchShadow(int key) {
    for (const int shaded : {key, key + 1}) setShown(to_string(shaded) + "s", isKeyPressed(shaded) && !isKeyPressed(shaded - 1));
}

// --- Lights. Their tracks show them; a key's stays lit, the red one goes out by itself.

void MGPianoPuzzle::showLight(Name light, Name track) {
    Node* node = nodeOf(light);
    if (!node) return;
    if (!node->isVisible()) node->setOpacity(0);
    stopLight(light);
    Playing lighting = act(node, track);
    if (track == "action0") lighting.then([node] { node->setOpacity(0); });
}

void MGPianoPuzzle::hideLight(Name light) {
    Node* node = nodeOf(light);
    if (!node || !node->isVisible()) return;
    stopLight(light);
    act(node, "action2").then([node] { node->setOpacity(0); });
}

void MGPianoPuzzle::stopLight(Name light) {
    stop(light, "action0", "action1", "action2");
}

void MGPianoPuzzle::switchGlowsOff() {
    for (int key = 1; key <= keyCount; ++key) {
        stopLight(glowOf(key));
        hide(glowOf(key));
    }
}

void MGPianoPuzzle::hideAllGlow() {
    for (int key = 1; key <= keyCount; ++key) hideLight(glowOf(key));
    hideLight("red_light");
}

// --- Windows

void MGPianoPuzzle::onWindowStartOpen(const std::string& windowID) {
    if (!isOpenedByButtons(windowID) || !isMGSetUp()) return;
    windowOpen_ = true;
    stopTimer(nextStep);
    stopTimer(demo);
    if (state_ == PS_PLAYER_TURN) {
        inputLocked_ = true;
        stopTimer(idleHint);
    }
    for (int key = 1; key <= keyCount; ++key) resetKey(key);
    stopCasualGroupSounds("PIANO_MG");
    hideAllGlow();
}

void MGPianoPuzzle::onWindowClosed(const std::string& windowID) {
    if (!isOpenedByButtons(windowID)) return;
    windowOpen_ = false;
    if (isMGSkipping()) return; // the skip has a demo of its own
    if (state_ == PS_DEMO) onceAfter(nextStep, afterLossDelay_, [this] { startDemo(); });
    if (state_ != PS_PLAYER_TURN) return;
    inputLocked_ = false;
    startBBTTimer();
}

// --- Skipping and winning

void MGPianoPuzzle::runMGSkipBehavior() {
    switchGlowsOff();
    hide("red_light");
    if (state_ != PS_BLACK_BAR) skipMG();
}

void MGPianoPuzzle::skipMG() {
    if (std::exchange(skipStarted_, true)) return;
    lockMainGui();
    stopTimer(idleHint);
    state_ = PS_DEMO;
    runAfter(beforeDemoDelay_, [this] { startDemo(); });
}

void MGPianoPuzzle::winMG() {
    runAfter(pressedKeyHoldTime_ + lastNoteRings, [this] {
        playSound("PIANO_WIN");
        act("back", "action").then(leaving());
    });
}

const SceneLogic<MGPianoPuzzle> pianoPuzzle{"MG_PIANO_PUZZLE", {"DEFAULT"}};
