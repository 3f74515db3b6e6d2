#include "Classes/MiniGames/Circuits/MGUSBHack.h"

#include "Classes/Gui/Helper.h"
#include "Classes/Sessions/Scripts/SceneLogic.h"
#include "Classes/Sessions/SessionServices.h"
#include "engine/core/Log.h"
#include "engine/render/Sprite.h"

using namespace sessions;

namespace {

const SceneLogic<MGUSBHack> usbHack{"MG_USB_HACK", {"DEFAULT"}};

hack::Place readMapPlace(Setting pair) {
    const std::vector<Setting> halves = pair.entries();
    return halves.size() < 2 ? hack::Place() : hack::Place{halves[0].valueOr(0), halves[1].valueOr(0)};
}

} // namespace

MGUSBHack::MGUSBHack() { GuiManager::getInstance().addGuiManagerListener(this); }

// --- Opening and saving

void MGUSBHack::onMGLogicOpened(const std::string& sceneID, const BValue::Map& params, GameSession* session) {
    MGSessionLogic::onMGLogicOpened(sceneID, params, session);
    if (const Node *first = nodeOf("cell_1"), *second = nodeOf("dist_to_cell_1"); first && second) {
        fieldOrigin_ = first->getPosition();
        cellStep_ = fieldOrigin_.distance(second->getPosition());
    }
    for (int number = 1; sLevelInfo& level : levels_) {
        const std::string name = std::to_string(number++);
        level.board = loadMapFromConfig(name);
        if (Node* node = nodeOf("commands_" + name))
            level.commandPanel.initCmds(*node, {param("sequence_" + name).value(), param("cmd_panel").value()},
                                        {loadValue("L_" + name + "_EXEC"), loadValue("L_" + name + "_ADD")}, *this, *this);
        if (!level.board.getCellOnMap(level.board.playerPos) || level.commandPanel.getExecutionSequence().empty())
            engine::logError("[MGUSBHack] level %s has no start or no commands", name.c_str());
    }
    setEnabled("cr_bbt", !playerPressedBtn);
    curLevel_ = std::clamp(savedLevel.get(), 1, levelCount + 1);
    switchResetBtnState(!panel().isExecPanelInDefState());
    switchExecBtnState(EXEC_BTN_START);
    if (getCurLevelInfo()) panel().setVisible(true);
    showProgressScreen(true);
}

hack::Board MGUSBHack::loadMapFromConfig(Name level) const {
    hack::Board board{.cells = {}, .playerPos = readMapPlace(param("player_cell_" + level))};
    hack::Place place;
    for (const Setting entry : param("level_" + level).entries()) {
        entry["row"].into(place.row);
        entry["col"].into(place.col);
        hack::sCell& cell = board.cells.emplace_back(hack::sCell{place, hack::getDirection(entry["dir"].valueOr<std::string>("")), entry["lock"].exists()});
        for (const Setting other : entry["connections"].entries()) cell.connections.push_back(readMapPlace(other));
    }
    return board;
}

void MGUSBHack::saveMGState() {
    savedLevel.set(curLevel_);
    if (!getCurLevelInfo()) return;
    const CommandPanel::Rows rows = panel().save();
    saveValue("L_" + std::to_string(curLevel_) + "_EXEC", rows.exec);
    saveValue("L_" + std::to_string(curLevel_) + "_ADD", rows.additional);
}

void MGUSBHack::onLeaveCurrentScene(const std::string& nextSceneID) {
    MGSessionLogic::onLeaveCurrentScene(nextSceneID);
    if (isMGSetUp()) saveMGState();
}

// --- The map

engine::Vec2 MGUSBHack::getCellPosition(const hack::Place& place) const {
    return fieldOrigin_ + Vec2(static_cast<float>(place.col - 1), static_cast<float>(1 - place.row)) * cellStep_;
}

void MGUSBHack::buildMap() {
    board_ = levels_[levelIndex()].board;
    cellNodes_.clear();
    connectionNodes_.clear();
    visitedCells_.clear();
    litConnections_.clear();
    if (Node* player = nodeOf("player")) player->setPosition(getCellPosition(board_.playerPos));
    auto *lineModel = nodeOf<engine::Sprite>("map_line"), *cellModel = nodeOf<engine::Sprite>("cell_1");
    if (!lineModel || !cellModel) return;
    const auto copyOf = [&](engine::Sprite* model, float angle) -> Node* {
        const auto copy = Helper::cloneSprite(model);
        copy->setRotation(angle);
        lineModel->getParent()->addChild(copy);
        return copy.get();
    };
    for (const hack::sCell& cell : board_.cells) {
        Node* node = cell.isLock ? nodeOf("cell_lock_" + std::to_string(curLevel_)) : copyOf(cellModel, hack::getAngleByDirection(cell.direction));
        if (node) node->setPosition(getCellPosition(cell.place));
        cellNodes_.emplace(cell.place, node);
        if (cell.isLock) act(node, "default");
        for (const hack::Place& other : cell.connections) {
            Node*& line = connectionNodes_[std::minmax(cell.place, other)];
            if (line) continue;
            line = copyOf(lineModel, other.col == cell.place.col ? 90 : 0);
            line->setPosition((getCellPosition(cell.place) + getCellPosition(other)) / 2);
        }
    }
}

void MGUSBHack::setLevelVisible(bool visible) {
    for (const auto& [edge, line] : connectionNodes_) setShown(line, visible);
    for (const auto& [place, cell] : cellNodes_) setShown(cell, visible);
    for (const char* decoration : {"sequence_lv_", "levels/level_"}) setShown(decoration + std::to_string(curLevel_), visible);
    setShown("player", visible);
    panel().setVisible(visible);
    panel().setTouchEnabled(visible);
}

// --- From level to level

void MGUSBHack::showProgressScreen(bool fast) {
    lockTouches();
    lockMainGui();
    runAfter(act("progress_screen", fast ? "show_fast" : "show").seconds(), [this] {
        if (isMGComplete() && isMGSkipping()) act("progress_screen", "skip_" + std::to_string(curLevel_)).then(leaving());
        else playProgressBarAnim();
    });
}

void MGUSBHack::playProgressBarAnim() {
    if (!getCurLevelInfo()) {
        playSound("MG_USB_HACK_FINAL_UNLOCK");
        MGCompleteFinishCondition();
        act("progress_screen", "final").then(leaving());
        return;
    }
    playSound(curLevel_ == 1 ? "MG_USB_HACK_LOCK_FIRST" : "MG_USB_HACK_LOCK_SECOND");
    const float seconds = act("progress_screen", "set_" + std::to_string(curLevel_)).seconds();
    runAfter(seconds / 2, [this] {
        buildMap();
        setLevelVisible(true);
        switchExecBtnState(EXEC_BTN_START);
        returnPlayerToDefaultCell();
    });
    runAfter(seconds, [this] {
        act("progress_screen", "hide").then([this] {
            unlockTouches();
            unlockMainGui();
        });
    });
}

void MGUSBHack::onLevelComplete() {
    if (isMGSkipping()) return;
    isRunning_ = false;
    if (curLevel_ < levelCount) {
        setLevelVisible(false);
    } else {
        if (!achConditionFailed) achieve("ACH_H4X0R");
        MGCompleteFinishCondition();
    }
    reportMetric(eMetricType::MG_USB_HACK_LEVEL_COMPLETE, {{"id", curLevel_}});
    sendCommandPlaceMetric();
    ++curLevel_;
    saveMGState();
    showProgressScreen(false);
}

void MGUSBHack::sendCommandPlaceMetric() const {
    using enum eMetricType;
    constexpr eMetricType metrics[] = {MG_USB_HACK_COMMAND_PLACE_FIRST, MG_USB_HACK_COMMAND_PLACE_SECOND, MG_USB_HACK_COMMAND_PLACE_THIRD};
    reportCount(metrics[levelIndex()], swapCounts[levelIndex()]);
}

void MGUSBHack::runMGSkipBehavior() {
    sendCommandPlaceMetric();
    interruptSequence();
    showProgressScreen(false);
}

// --- A run waits behind the HUD's windows

void MGUSBHack::onBtnMGInfoClicked() {
    MGSessionLogic::onBtnMGInfoClicked();
    if (getMGInfo() && hud()) hud()->pauseCurrentSession("MG_USB_HACK");
}

void MGUSBHack::onBtnMGSkipClicked() {
    if (hud()) hud()->pauseCurrentSession("MG_USB_HACK");
}

void MGUSBHack::onWindowClosed(const std::string& windowID) {
    if (hud() && (windowID == "WND_MG_INFO" || windowID == "WND_QUESTION_DIALOG")) hud()->resumeCurrentSession("MG_USB_HACK");
}
