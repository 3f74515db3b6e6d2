#pragma once

#include "Classes/MiniGames/Arrangement/GlidingTiles.h"
#include "Classes/MiniGames/MGSessionLogic.h"

// The tiles on the lid glide until they meet something, and each must come to rest on a sign like its own. The open box ends its chapter.
class MGAntiqueBox : public MGSessionLogic {
public:
    const GlidingTiles& getBoard() const { return board_; }
    Node* getTileNode(char id) const { return tiles_.at(id).top; }
    bool isTakingTouches() const { return takesTouches_; }

private:
    struct sTile {
        Node *top, *bottom;
    };
    enum class Mover { Player, Opening, Skip };

    void onMGLogicOpened(const std::string& sceneID, const BValue::Map& params, GameSession* session) override;
    void onAnimateSceneAppearanceEnded() override;
    void onCatcherClickDown(QVCatcherNode* catcher, Touch* touch, Event* event) override;
    void onCatcherClickCanceled(QVCatcherNode* catcher, Touch* touch, Event* event) override;
    void onCatcherClickUp(QVCatcherNode* catcher, Touch* touch, Event* event) override;
    void onBeforeTeleportToScene(std::string& sceneID, std::string& modeID) override;
    void onBtnMGSkipConfirmClicked() override;
    void runMGSkipBehavior() override;

    // --- The lid
    std::string getFieldString(std::string_view key) const;
    bool buildField();
    void buildTile(size_t cell);
    Vec2 getCellPosition(size_t cell) const;
    void stopEverything();
    void resetField(std::string_view layoutKey);
    void startOpening();
    void runStartTrack(size_t position);

    // --- Moves
    bool onTouchBegan(const Touch& touch);
    void onTouchEnded(const Touch& touch);
    // Answers how long it takes; nothing where the tile can't move.
    std::optional<float> swipeTile(squares::Way way, char id, Mover mover);
    void showTutorial();
    void onResetBtnPressed();

    // --- The end
    void updateGameState();
    void runSkipSequence(size_t step);
    void winMG();
    void runFinalSequence(size_t step);

    GlidingTiles board_;
    std::map<char, sTile> tiles_;
    char selectedTile_ = 0;
    bool takesTouches_ = false;
};
