#pragma once

#include "Classes/Gui/GuiManagerListener.h"
#include "Classes/MiniGames/Circuits/CommandPanel.h"
#include "Classes/MiniGames/MGSessionLogic.h"

#include <algorithm>
#include <array>
#include <map>
#include <set>

// Three locks, each opened by a little program: the player orders its commands and watches a key run them across a map.
class MGUSBHack : public MGSessionLogic, private CommandPanelListener, private MGUSBHackSoundController, private GuiManagerListener {
public:
    struct sLevelInfo {
        hack::Board board; // as it is before a run
        CommandPanel commandPanel;
    };

    MGUSBHack();

    // Null when all are won.
    const sLevelInfo* getCurLevelInfo() const { return curLevel_ >= 1 && curLevel_ <= levelCount ? &levels_[static_cast<size_t>(curLevel_ - 1)] : nullptr; }
    bool isRunning() const { return isRunning_; }
    void onTutorialLayerTouched(bool besideButton);

private:
    enum eExecBtnState { EXEC_BTN_START, EXEC_BTN_STOP, EXEC_BTN_HIDDEN };
    using Edge = std::pair<hack::Place, hack::Place>; // the upper or left end first

    static constexpr int levelCount = 3, runTag = 1;
    static constexpr Flag playerPressedBtn{"PLAYER_PRESSED_BTN"}, failureExplained{"BB_20_MG_2_END"}, achConditionFailed{"ACH_CONDITION_FAILED"};
    static constexpr Saved<int> savedLevel{"LEVEL_", 1};
    static constexpr Saved<int> swapCounts[levelCount] = {{"CMD_SWAPS_1"}, {"CMD_SWAPS_2"}, {"CMD_SWAPS_3"}};

    void onMGLogicOpened(const std::string& sceneID, const BValue::Map& params, GameSession* session) override;
    void onCatcherClickUp(QVCatcherNode* catcher, Touch* touch, Event* event) override;
    void onLeaveCurrentScene(const std::string& nextSceneID) override;
    void onBtnMGInfoClicked() override;
    void onBtnMGSkipClicked() override;
    void onWindowClosed(const std::string& windowID) override;
    void runMGSkipBehavior() override;
    void onCmdTransitionAnimFinish() override { panel().playCmdStartAnim(); }
    void onCmdStartAnimFinish() override { executeCommand(); }
    void onCmdPanelStateChanged() override;
    void playSound(const std::string& name) override { MGSessionLogic::playSound(name); }

    // --- Levels
    // The last one's, once that is won.
    size_t levelIndex() const { return static_cast<size_t>(std::clamp(curLevel_, 1, levelCount) - 1); }
    CommandPanel& panel() { return levels_[levelIndex()].commandPanel; }
    hack::Board loadMapFromConfig(Name level) const;
    void saveMGState();
    Vec2 getCellPosition(const hack::Place& place) const;
    void buildMap();
    void setLevelVisible(bool visible);
    void showProgressScreen(bool fast);
    void playProgressBarAnim();
    void onLevelComplete();
    void sendCommandPlaceMetric() const;

    // --- A run
    void onExecBtnPressed();
    void onResetBtnPressed();
    void tapButton(Name button, eExecBtnState next);
    void switchExecBtnState(eExecBtnState state);
    void switchResetBtnState(bool enabled);
    void executeCommand();
    void moveCommand(hack::eCmdType step, const hack::sCell& from, bool succeeds);
    void runStep(Node* node, TimedAction action, hack::eCmdType step, bool succeeds);
    void onCommandExecuted(hack::eCmdType step);
    void onCommandFailed();
    float switchMapState(Name track, bool withLines);
    void resetMap();
    void returnPlayerToDefaultCell();
    void interruptSequence();
    void explainFailure();
    float getDuration(const char* command) const { return param("cmd_duration")[command].valueOr(0.0f); }

    std::array<sLevelInfo, levelCount> levels_;
    hack::Board board_; // of the run
    std::vector<hack::eCmdType> execQueue_;
    std::map<hack::Place, Node*> cellNodes_;
    std::map<Edge, Node*> connectionNodes_;
    std::set<hack::Place> visitedCells_;
    std::set<Node*> litConnections_;
    Vec2 fieldOrigin_;
    float cellStep_ = 0;
    int curLevel_ = 1;
    bool isRunning_ = false, isStoppable_ = false;
};
