#pragma once

#include "Classes/MiniGames/Arcade/FourBoard.h"
#include "Classes/MiniGames/MGSessionLogic.h"

// A match of four in a row against Kat, over several rounds. It ends whoever wins; only the player's win is reported to the story.
class MGFourInARow : public MGSessionLogic {
public:
    const FourBoard& getBoard() const { return board_; }
    bool isPlayersTurn() const { return playersTurn_; }
    const Node* getDragPiece() const { return dragPieceNode_; }

private:
    using ePlayerType = FourBoard::ePlayerType;
    using sCellPosition = FourBoard::sCellPosition;
    using enum FourBoard::ePlayerType;
    enum eTurnState { TURN_WAIT = 0, TURN_AI_MOVE = 1, TURN_PIECE_DROP = 3 };

    struct sPlayerInfo {
        std::string name; // in the view
        Saved<int> victoriesCount, turnsCount;
        std::string colour = {};
    };

    static constexpr Saved<int> currentRound{"CURRENT_ROUND", 1}, piecesDropped{"PIECES_DROPPED"};
    static constexpr Saved<eTurnState> turnState{"TURN_STATE"};
    static constexpr Flag hintOff{"BBT_OFF"};
    Saved<ePlayerType> activePlayer() const { return {"ACTIVE_PLAYER", firstPlayer_}; }
    const sPlayerInfo& infoOf(ePlayerType side) const { return side == AI ? kat_ : radoz_; }

    // --- Building
    void onMGLogicOpened(const std::string& sceneID, const BValue::Map& params, GameSession* session) override;
    void initMGWithConfig();
    bool initField();
    void initPlayers();
    void loadMGState();
    std::vector<sCellPosition> allCells() const;

    // --- Turns and rounds
    void processCurrentTurnState();
    void playAITurn();
    void selectRow(int row);
    void dropPiece(sCellPosition cell);
    void setCellOwner(sCellPosition cell, ePlayerType side);
    void recheckCurrentWinConditions();
    void winRound(ePlayerType side, const FourBoard::sCombinationInfo& line);
    void switchRound();
    void clearGameSave();
    void updateRoundsCounter() const;
    void reportRound(eMetricType type) const;
    bool isHintDue() const { return currentRound % 2 == 0 && !hintOff; }
    void runMGSkipBehavior() override;

    // --- Pieces
    Node* cellNode(sCellPosition cell) const;
    Node* createPiece(Name prefab) const;
    Node* getPlayerStackTopNode(ePlayerType side) const;
    void takeFromStack(ePlayerType side);
    void updatePlayerStack(ePlayerType side);
    void updatePlayerStackShadow(ePlayerType side) const;
    std::optional<int> getClosestFreeRow(const Node& piece) const;
    TimedAction arc(const Vec2& from, const Vec2& to, float peak) const;
    void runPieceDropAnim(Node& piece, sCellPosition cell, ePlayerType side);
    float addWinTokenToPlayer(ePlayerType side, int slot, bool animated);
    void runPiecesHideAnim();

    void onCatcherClickDown(QVCatcherNode* catcher, Touch* touch, Event* event) override;
    void onDragNodePositionChanged(Node* node, const Vec2& position) override;
    void onDraggerSuccessDragNodeToDest(Node* node) override;
    void onDraggerFailDragNodeToDest(Node*) override { isDragging_ = false; }
    void onDraggerReturnDragNodeToOrigin(Node* node) override;

    FourBoard board_;
    sPlayerInfo radoz_{"radoz", {"RADOZ_VICTORIES"}, {"RADOZ_TURNS"}}, kat_{"kat", {"AI_VICTORIES"}, {"AI_TURNS"}};
    std::vector<Node*> pieces_, piecesToHide_; // the first by the board's index
    std::map<const Node*, uint8_t> stackOpacities_; // as the view has them
    Node *highlightNode_ = nullptr, *dragPieceNode_ = nullptr;
    ePlayerType firstPlayer_ = AI;
    int victoriesToWin_ = 0;
    float bezierSpeed_ = 0, bezierMinDuration_ = 0, bezierMaxDuration_ = 0, pieceFallSpeed_ = 0, lightNodeOpacity_ = 0;
    std::string slideSound_;
    bool playersTurn_ = false, isDragging_ = false;
};
