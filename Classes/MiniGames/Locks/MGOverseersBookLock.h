#pragma once

#include "Classes/MiniGames/Locks/BlockField.h"
#include "Classes/MiniGames/MGSessionLogic.h"

#include <optional>

// Blocks are pushed aside, each along its own axis, until the main one can slide onto the goal.
class MGOverseersBookLock : public MGSessionLogic {
public:
    const BlockField& getField() const { return field_; }
    // In the world: the middle of a block, were it slid by so many cells.
    Vec2 getWorldPos(size_t block, int cells) const;
    bool isResetting() const { return resetting_; }

private:
    struct sMoveCommand {
        char block;
        int cells;
    };
    struct Grip {
        size_t block;
        std::optional<Vec2> grabOffset = {};
        bool isDragging = false, atRest = true;
    };

    static constexpr Saved<int> savedMoves{"OVBOOK_MOVES_COUNT"}, savedResets{"OVBOOK_RESETS_COUNT"};

    void onMGLogicOpened(const std::string& sceneID, const BValue::Map& params, GameSession* session) override;
    void onLeaveCurrentScene(const std::string& nextSceneID) override;
    void initMGParams();
    void loadMGState();
    void saveMGState() const;
    void initNodes();

    Vec2 getBlockPos(size_t block) const;
    // One cell further along its axis.
    Vec2 stepOf(size_t block) const;
    float cellsFromRest(size_t block, const Vec2& position) const;

    bool onTouchBegan(Touch& touch);
    void onTouchMoved(Touch& touch);
    void onTouchEnded();
    void moveCurBlock(const Vec2& position);
    void putBlockInNewPos(size_t block, int cells, float seconds);
    void updateGameState();

    void onCatcherClickUp(QVCatcherNode* catcher, Touch* touch, Event* event) override;
    void resetField();
    void onBtnMGSkipConfirmClicked() override;
    void runMGSkipBehavior() override;
    void runSkipInfo(size_t step);

    BlockField field_;
    int fieldWidth_ = 0;
    std::string initialField_;
    std::vector<sMoveCommand> skipMoves_;
    float skipTime_ = 0, touchSensitivity_ = 0, moveSoundBreak_ = 0.1f;

    Node* fieldNode_ = nullptr;
    Vec2 cellOrigin_, cellSize_; // the origin is the middle of cell (1, 1)
    std::vector<Node*> sprites_; // one for each block, or none at all
    std::optional<Grip> grip_;
    int movesCount_ = 0, resetsCount_ = 0;
    bool resetting_ = false, opened_ = false;
};
