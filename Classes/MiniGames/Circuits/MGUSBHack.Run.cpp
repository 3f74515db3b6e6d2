#include "Classes/MiniGames/Circuits/MGUSBHack.h"
#include "Classes/Nodes/QVCatcherNode.h"
#include "Classes/Sessions/SessionServices.h"
#include "Classes/Tutorials/TutorialsSystem.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Instants.h"

using namespace sessions;

namespace {

bool isHackTutorialRunning() { return TutorialsSystem::getInstance().getRunningTutorialID() == "MG_USB_HACK"; }

} // namespace

// --- The buttons

void MGUSBHack::onCatcherClickUp(QVCatcherNode* catcher, Touch*, Event*) {
    if (!isMGSetUp() || isMGComplete()) return;
    if (catcher->checkCatcherName("cr_button")) return onExecBtnPressed();
    if (catcher->checkCatcherName("cr_reset")) return onResetBtnPressed();
    if (!catcher->checkCatcherName("cr_bbt")) return;
    showIdleBBT("BB_20_MG_1");
    if (!isHackTutorialRunning()) TutorialsSystem::getInstance().runTutorial("MG_USB_HACK");
}

void MGUSBHack::onTutorialLayerTouched(bool besideButton) {
    if (besideButton) showIdleBBT("BB_20_MG_1");
    else onExecBtnPressed();
}

void MGUSBHack::onExecBtnPressed() {
    saveMGState();
    if (once(playerPressedBtn)) {
        if (hud()) hud()->skipCurrentBBT();
        disable("cr_bbt");
        stop("button_start", "attract");
        if (isHackTutorialRunning()) sendUniformEventFromSessionLogic("MG_USB_HACK_TUTORIAL_END");
    }
    if (isRunning_) {
        explainFailure();
        if (!isStoppable_) return;
        interruptSequence();
        playSound("MG_USB_HACK_STOP");
        return tapButton("button_stop", EXEC_BTN_START);
    }
    const std::vector<hack::eCmdType> program = panel().getExecutionSequence();
    if (program.empty()) return;
    board_ = levels_[levelIndex()].board;
    execQueue_ = hack::getSteps(program);
    visitedCells_.clear();
    litConnections_.clear();
    isRunning_ = true;
    // A program that is going to win is left to run.
    isStoppable_ = !hack::preexecuteSequence(board_, program);
    playSound("MG_USB_HACK_PLAY");
    if (isStoppable_) tapButton("button_start", EXEC_BTN_STOP);
    else switchExecBtnState(EXEC_BTN_HIDDEN);
    switchResetBtnState(false);
    panel().setTouchEnabled(false);
    panel().resetCmdPanel();
    panel().playCmdStartAnim();
}

void MGUSBHack::tapButton(Name button, eExecBtnState next) {
    disable("cr_button");
    onceAfter("BUTTON", act(button, "tap").seconds(), [this, next] { switchExecBtnState(next); });
}

void MGUSBHack::switchExecBtnState(eExecBtnState state) {
    stopTimer("BUTTON");
    setEnabled("cr_button", state != EXEC_BTN_HIDDEN);
    stop("button_start", "attract");
    act("button_start", "reset");
    if (state == EXEC_BTN_START && !playerPressedBtn) act("button_start", "attract");
    setShown("button_start", state == EXEC_BTN_START);
    setShown("button_stop", state == EXEC_BTN_STOP);
    panel().setTouchEnabled(state == EXEC_BTN_START && playerPressedBtn);
}

void MGUSBHack::switchResetBtnState(bool enabled) {
    setEnabled("cr_reset", enabled);
    setShown("button_reset", enabled);
    setShown("button_reset_disabled", !enabled);
}

void MGUSBHack::onResetBtnPressed() {
    stop("button_reset", "tap");
    act("button_reset", "tap");
    disable("cr_reset");
    show("button_reset_disabled");
    lockTouches();
    unlockTouches(0.3f);
    panel().resetCommands();
    saveMGState();
    playSound("MG_USB_HACK_REWIND");
}

void MGUSBHack::onCmdPanelStateChanged() {
    saveMGState();
    if (panel().isExecPanelInDefState()) return;
    switchResetBtnState(true);
    swapCounts[levelIndex()].set(swapCounts[levelIndex()] + 1);
}

// --- The commands

void MGUSBHack::executeCommand() {
    const hack::sCell* standing = board_.getCellOnMap(board_.playerPos);
    if (!standing || execQueue_.empty()) return onCommandFailed();
    const hack::sCell cell = *standing;
    const hack::eCmdType step = execQueue_.front();
    execQueue_.erase(execQueue_.begin());
    visitedCells_.insert(cell.place);
    switchMapState("progress", false);

    const bool succeeds = board_.execute(step);
    if (step == hack::CMD_MOVE || step == hack::CMD_MOVE_TWICE) return moveCommand(step, cell, succeeds);
    const bool isTurn = step == hack::CMD_ROTATE_RIGHT || step == hack::CMD_ROTATE_LEFT;
    const float seconds = getDuration(isTurn ? "rot" : step == hack::CMD_UNLOCK ? "unlock" : "nop");
    if (!isTurn || cell.isLock) return runStep(nodeOf("player"), engine::delay(seconds), step, succeeds);
    playSound("MG_USB_HACK_KEY_TURN");
    runStep(cellNodes_[cell.place], engine::rotateBy(seconds, step == hack::CMD_ROTATE_RIGHT ? 90 : -90), step, succeeds);
}

void MGUSBHack::moveCommand(hack::eCmdType step, const hack::sCell& from, bool succeeds) {
    if (from.isLock) achConditionFailed.set();
    else if (Node* icon = nodeOf("player/cmd_icon_move")) icon->setRotation(hack::getAngleByDirection(from.direction));
    const hack::Place target = from.getTarget();
    const Vec2 way = getCellPosition(target) - getCellPosition(from.place);
    playSound("MG_USB_HACK_KEY_MOVE");
    if (!succeeds) {
        const auto bump = engine::call([this] { playSound("MG_USB_HACK_KEY_MOVE"); });
        return runStep(nodeOf("player"), engine::sequence(engine::moveBy(0.1, way / 2), bump, engine::moveBy(0.1, -way / 2)), step, false);
    }
    if (Node* line = connectionNodes_[std::minmax(from.place, target)]) {
        act(line, from.place < target ? "progress_l2r" : "progress_r2l");
        litConnections_.insert(line);
    }
    runStep(nodeOf("player"), engine::moveTo(getDuration("mov"), getCellPosition(target)), step, true);
}

void MGUSBHack::runStep(Node* node, TimedAction action, hack::eCmdType step, bool succeeds) {
    const auto sequel = [=, this] { succeeds ? onCommandExecuted(step) : onCommandFailed(); };
    if (node) node->runAction(engine::sequence(action, engine::call(sequel)))->setTag(runTag);
    else sequel();
}

// Neither the second half of a double move nor the closing unlock has a tile to show.
void MGUSBHack::onCommandExecuted(hack::eCmdType step) {
    if (step == hack::CMD_MOVE_TWICE || execQueue_.size() == 1) return executeCommand();
    if (!execQueue_.empty()) return panel().playCmdTransitionAnim();
    playSound("MG_USB_HACK_CORRECT");
    panel().showOutcome("win");
    onceAfter("MAP_OUTCOME", switchMapState("win", true), [this] { onLevelComplete(); });
}

void MGUSBHack::onCommandFailed() {
    playSound("MG_USB_HACK_WRONG");
    panel().showOutcome("error");
    onceAfter("MAP_OUTCOME", switchMapState("error", true), [this] {
        if (isMGSkipping()) return;
        explainFailure();
        resetMap();
    });
}

void MGUSBHack::explainFailure() {
    if (!failureExplained) say("BB_20_MG_2", [] { failureExplained.set(); });
}

// --- The map's looks

// Plays the track on all that the run has touched, and answers how long that takes.
float MGUSBHack::switchMapState(Name track, bool withLines) {
    std::vector<Node*> touched;
    for (const hack::Place& place : visitedCells_) touched.push_back(cellNodes_[place]);
    if (withLines) touched.insert(touched.end(), litConnections_.begin(), litConnections_.end());
    float longest = 0;
    for (Node* node : touched) {
        stop(node, "default", "start", "progress", "progress_r2l", "progress_l2r", "error", "win");
        longest = std::max(longest, act(node, track).seconds());
    }
    return longest;
}

void MGUSBHack::resetMap() {
    board_ = levels_[levelIndex()].board;
    returnPlayerToDefaultCell();
    for (const hack::sCell& cell : board_.cells)
        if (Node* node = cellNodes_[cell.place]; node && !cell.isLock && visitedCells_.contains(cell.place))
            node->runAction(engine::rotateTo(0.25, hack::getAngleByDirection(cell.direction)));
    onceAfter("MAP_AT_REST", switchMapState("default", true), [this] {
        if (isMGSkipping()) return;
        isRunning_ = false;
        switchExecBtnState(EXEC_BTN_START);
        switchResetBtnState(!panel().isExecPanelInDefState());
    });
}

void MGUSBHack::returnPlayerToDefaultCell() {
    if (Node* player = nodeOf("player"))
        player->runAction(engine::sequence(engine::fadeOut(0.1), engine::place(getCellPosition(board_.playerPos)), engine::fadeIn(0.1)));
}

void MGUSBHack::interruptSequence() {
    stopTimer("MAP_OUTCOME");
    if (Node* player = nodeOf("player")) player->stopAllActionsByTag(runTag);
    for (const auto& [place, node] : cellNodes_)
        if (node) node->stopAllActionsByTag(runTag);
    resetMap();
    panel().resetCmdPanel();
}
