#pragma once

#include "Classes/MiniGames/MGSessionLogic.h"

#include <optional>

// All tiles are shown for a moment; then their pairs must be found within so many moves, or they are dealt anew.
class MGMemory : public MGSessionLogic {
public:
    static constexpr int removed = -1000;

    struct sCell {
        Node* tile = nullptr;
        int picture = removed;
        bool opened = false;
    };

    // How many tiles a row holds; 0 where there is no such game.
    static int columnsFor(int pairs, int mostInRow);
    // Row by row. No pair lies side by side, or one above the other.
    static std::vector<int> deal(int pairs, int columns);

    const std::vector<sCell>& getCells() const { return cells_; }
    bool isAwaitingTap() const { return playing_ && !secondOpened_ && !isMGComplete(); }

private:
    static constexpr Flag gameInited{"GAME_INITED"}, gameReseted{"GAME_RESETED"};
    static constexpr Saved<int> movesLeft{"MOVES_LEFT"}, movesCount{"MOVES_COUNT"};

    void onMGLogicOpened(const std::string& sceneID, const BValue::Map& params, GameSession* session) override;
    void fillPlayfield(Node& table);
    void initCounters(Node& table);
    bool canBeWon() const;
    void initNewMG();
    void showFaces();
    std::string keyOf(const sCell& cell) const;
    int pairsLeft() const;
    void setCounter(std::optional<int> value);
    Playing turn(sCell& cell, Name track);
    float turnAll(Name track, bool butOpened = false);

    // --- The show before the first move
    void onAnimateSceneAppearanceEnded() override;
    void appear();
    void showAll();
    void countDown(int number);
    void startPlay();

    // --- Moves
    void onTouchEnded(Touch& touch);
    void checkTiles();
    void fail();
    void resetGame();
    void runMGSkipBehavior() override;
    void winMG();

    std::vector<sCell> cells_;
    std::array<std::array<Node*, 10>, 2> digits_{}; // tens, units
    int pairsAmount_ = 0, columns_ = 0, movesMax_ = 10;
    sCell *firstOpened_ = nullptr, *secondOpened_ = nullptr;
    bool playing_ = false;
};
