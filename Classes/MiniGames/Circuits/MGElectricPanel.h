#pragma once

#include "Classes/MiniGames/MGSessionLogic.h"

#include <array>
#include <map>

// Three coloured circuits run through chains of cells. A chain carries power when each of its cells holds an adapter with a contact
// of its colour; with all three powered, the main switch can be thrown.
class MGElectricPanel : public MGSessionLogic {
public:
    // Cells of the panel count up from 1, places on the shelf down from -1; 0 is none.
    struct sCell {
        int id, zOrder;
        Vec2 position;
    };
    struct sAdapter {
        Node* node;
        std::vector<int> correctCells = {};
        int cellId = 0; // in flight, already where it is going
        bool landed = false, lit = false, flying = false;
    };

    const std::map<int, sAdapter>& getAdapters() const { return adapters_; }
    static bool isAdapterInCorrcetCell(const sAdapter& adapter);

private:
    struct sCircuit {
        std::string color;
        std::vector<std::vector<int>> chains = {};
        engine::Color3 powerOn{0, 0, 0}, powerOff{0, 0, 0};
        bool powered = false;
    };

    static constexpr Flag sparkInited{"SPARK_INITED"};
    static constexpr Saved<int> blockPlacedCounter{"BLOCK_PLACED_COUNTER"};
    static constexpr float flightTime = 0.25f;

    void onMGLogicOpened(const std::string& sceneID, const BValue::Map& params, GameSession* session) override;
    void onCatcherClickUp(QVCatcherNode* catcher, Touch*, Event*) override { onCatcherTouchCompleted(catcher); }
    void onCatcherGestureCompleted(QVCatcherNode* catcher, eQVCatcherType, const std::string&, Touch*, Event*) override { onCatcherTouchCompleted(catcher); }
    void onLeaveCurrentScene(const std::string& nextSceneID) override;
    void runMGSkipBehavior() override;

    void initCells();
    void initAdapters();
    void copyAdaptersTracks();
    void loadSettings();
    void loadMGState();
    void saveMGState() const;

    sAdapter* getAdapterIn(int cellId);
    bool onTouchBegan(const Touch& touch);
    void onTouchMoved(const Touch& touch);
    void onTouchEnded();
    bool putAdapterIntoIntersectedCell(sAdapter& adapter);
    void flyAdapterToCell(sAdapter& adapter, const sCell& cell);
    void flyAdapterToShelf(sAdapter& adapter);
    void runUpTrack(Node* node);
    void runDownTrack(const sAdapter& adapter);
    void playDownSound();

    void updateGameState();
    bool updateChain(const sCircuit& circuit, const std::vector<int>& chain, bool isPoweredAnyway);
    bool updateAdapter(sAdapter& adapter, Name color, bool powered);
    void updateSparkle(Node* sparkle, bool shown);
    void tint(Node* node, const engine::Color3& color) const;

    void onCatcherTouchCompleted(QVCatcherNode* catcher);
    void trySwitcher();
    void setSwitcherOn();

    std::map<int, sCell> cells_;
    std::map<int, sAdapter> adapters_;
    std::array<sCircuit, 3> circuits_{{{"blue"}, {"red"}, {"yellow"}}};
    Node* backNode_ = nullptr;
    sAdapter* draggedAdapter_ = nullptr;
    float tintDuration_ = 0.1f;
    int sourceCellId_ = 0, blocksPlaced_ = 0, sparkCount_ = 0;
    bool allPowered_ = false, switchLightUpPending_ = false, switchedOn_ = false;
};
