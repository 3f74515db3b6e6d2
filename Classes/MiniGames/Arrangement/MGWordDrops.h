#pragma once

#include "Classes/MiniGames/MGSessionLogic.h"

// A message cut into paper tiles, each with a place of its own on the sheet. A word whose tiles all lie right turns green and sticks.
class MGWordDrops : public MGSessionLogic {
public:
    struct sTile {
        Node* node;
        int number;
        Vec2 finalPoint;
        engine::Rect finalArea;
        bool fixed;
        bool locked = false, done = false;
        Vec2 origin = {}; // where it was picked up
        bool isInFinalPos() const { return finalArea.contains(node->getPosition()); }
    };

    const std::vector<sTile>& getTiles() const { return tiles_; }

private:
    static constexpr Flag tilesRandomized{"TILES_RANDOMIZED"};
    static constexpr Saved<int> dragCounter{"DRAG_COUNTER"};
    static constexpr int flightTag = 0, lowestLayer = 10;

    void onMGLogicOpened(const std::string& sceneID, const BValue::Map& params, GameSession* session) override;
    void onCatcherClickUp(QVCatcherNode* catcher, Touch* touch, Event* event) override;
    void onLeaveCurrentScene(const std::string& nextSceneID) override;
    void runMGSkipBehavior() override;

    void loadSettings();
    void initNodes();
    void initTouchListeners();
    void loadMGState();
    void saveMGState() const;
    void normalizeLayers();
    void randomizeTiles();

    bool onTouchBegan(sTile& tile, const Touch& touch);
    void onTouchEnded(sTile& tile);
    void follow(const sTile& tile, const Touch& touch) const { tile.node->setPosition(sheet_->convertToNodeSpace(touch.location) + fingerOffset_); }
    void lift(const sTile& tile) const;
    void flyNodeTo(Node& node, const Vec2& place) const;
    bool isDragTileInSheetBoundaries(const Node& tile) const;
    bool isTileInCompletedWord(const sTile& tile) const;
    void updateGameState();
    void win();
    void playDropSound() { playAnySound("MG_WORD_DROPS_DOWN", 1, 4); }

    Node* sheet_ = nullptr;
    std::vector<sTile> tiles_;
    std::vector<std::vector<int>> words_;
    Vec2 fingerOffset_;
    float dragScale_ = 1, animDuration_ = 0.2f;
    int minRotation_ = 0, maxRotation_ = 0, layerCounter_ = lowestLayer;
};
