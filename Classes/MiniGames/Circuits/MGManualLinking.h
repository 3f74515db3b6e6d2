#pragma once

#include "Classes/MiniGames/Circuits/ChipBoard.h"
#include "Classes/MiniGames/MGSessionLogic.h"
#include "corvel/view/BGDInfo.h"

// Every swipe pushes all chips; walls hold single ones back, until each stands on its own socket. Several levels follow each other.
class MGManualLinking : public MGSessionLogic {
public:
    using Square = squares::Square;
    using Way = squares::Way;
    enum eChipState { CHIP_STATE_NONE, CHIP_STATE_NEUTRAL, CHIP_STATE_CORRECT, CHIP_STATE_WRONG };
    struct sChip {
        std::string id;
        Node *node = nullptr, *destinationNode = nullptr;
        Square startPosition, position, destination;
        eChipState state = CHIP_STATE_NONE;
        bool moving = false;
    };

    const ChipBoard& getBoard() const { return board_; }
    ChipBoard::Chips getPlaces(Square sChip::*which) const;

private:
    struct sArrow {
        Node* node = nullptr;
        std::string track; // at "start" it draws attention to itself, until the first move
    };

    void onMGLogicOpened(const std::string& sceneID, const BValue::Map& params, GameSession* session) override;
    void onBGDFactoryNodeSkipped(const sBGDNodeInfo& info) override;
    void onCatcherClickUp(QVCatcherNode* catcher, Touch* touch, Event* event) override;
    void runMGSkipBehavior() override;

    // --- Levels
    void updateCurrentLevel();
    void prepearLevel();
    void startTransition(int index, Name track);
    void onTransitionActionFinish(Name transition);
    void fadeBoardIn();
    void checkLevel();
    void endLevel();
    void MGFinishStates();
    void startGameReset();
    void onChipShownOnReset(sChip& chip);
    std::string getMovesCountSaveString(eMetricType counter) const;
    void reportMoves(eMetricType counter) const;

    // --- The board
    void initLevel();
    Node* create(Name name);
    void createFieldWithSize(int rows, int columns, Square offset);
    void createWall(Square square, Way side);
    void createWalls(const std::vector<std::string>& walls);
    void initChip(Name id, Setting data);
    void initArrow(Way way);
    void switchArrowVisualState(sArrow& arrow, Name track, Sequel sequel = {});
    Node* getCellNode(Square square) const { return cells_.contains(square) ? cells_.at(square) : nullptr; }
    Vec2 getCellNodePosition(Square square) const;
    std::string getSesChipString(const sChip& chip) const { return "CHIP_" + chip.id + "TPL_" + std::to_string(currentLevel_); }
    void saveChipPosition(const sChip& chip) const;
    void updateChips();
    void switchChipState(sChip& chip, eChipState state);

    // --- Moves
    bool isTouchInFieldBounds(const Touch& touch) const;
    void onTouchEnded(const Touch& touch);
    void startMoveSequence(Way way);
    void moveChipToCell(sChip& chip, Square square);
    void onChipMoved(sChip& chip);
    bool isChipsMoving() const;
    void runSkipTransition();

    std::map<std::string, sBGDNodeInfo> templates_;
    std::vector<Setting> levels_;
    int maxLevel_ = 1, currentLevel_ = 1;
    Node* boardNode_ = nullptr;
    ChipBoard board_;
    std::map<Square, Node*> cells_;
    std::vector<sChip> chips_; // by id
    std::map<Way, sArrow> arrows_;
};
