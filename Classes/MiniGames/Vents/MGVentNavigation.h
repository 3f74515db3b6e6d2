#pragma once

#include "Classes/MiniGames/MGSessionLogic.h"
#include "Classes/MiniGames/Vents/VentGrid.h"

#include <optional>

// The player crawls through the vents, section by section, throws the switches that open the gates, and finds the exit.
// A map on the phone draws what has been seen.
class MGVentNavigation : public MGSessionLogic {
public:
    using eDirections = VentGrid::eDirections;
    using Cell = VentGrid::sVentScreenData;
    using enum VentGrid::eDirections;

    static constexpr Flag firstGateDiscovered{"FIRST_GATE_DISCOVERED"};

    // Only while there is a current cell.
    const VentGrid& getGrid() const { return grids_[layoutIndex_]; }
    // Null in a game that can't be played.
    const Cell* getCurrentCell() const { return currentCell_; }
    const VentGrid::Stand& getStand() const { return stand_; }
    bool isGateLocked(const Cell& cell) const;
    static bool isThrown(Name switchID);
    static std::string arrowOf(eDirections direction);

private:
    using Texts = std::vector<std::string>;
    struct sGateInfo {
        std::string leftUnlocker, rightUnlocker; // empty where it has no such lock
        Texts patches;
        std::string gateType;
    };

    static constexpr Flag firstSwitchDiscovered{"FIRST_SWITCH_DISCOVERED"}, choiceMade{"GENIES_CHOICE_MADE"};
    static constexpr Saved<int> currentTurn{"CURRENT_TURN"}, savedMoves{"MOVES_COUNT"}, gatesOpenCount{"GATES_OPEN_COUNT"}, choice{"GENIES_CHOICE"};

    // --- MGVentNavigation.cpp
    void onMGLogicOpened(const std::string& sceneID, const BValue::Map& params, GameSession* session) override;
    void initMGParams();
    void loadMGState();
    VentGrid::Stand loadStand(int turn) const;
    void saveStand(int turn) const;
    const sGateInfo* gateOf(const Cell& cell) const;

    void showArrows();
    void hideArrows(eDirections tapped);
    void onCatcherClickUp(QVCatcherNode* catcher, Touch* touch, Event* event) override;
    void showHint(Name textID);
    void throwSwitch();
    void moveToDirection(eDirections direction);
    bool moveToPosition(const VentGrid::Stand& target, eDirections direction);
    std::string trackOfMove(eDirections direction) const;
    void startSwitchingScreens();
    void finishSwitchingScreens();

    void finishGame();
    void runMGSkipBehavior() override;
    void onSceneCurtainFadeInFinish(const std::string& curtainID) override;
    void onSceneCurtainFadeOutFinish(const std::string& curtainID) override;

    // --- MGVentNavigation.Screens.cpp
    Node* createScreen(Name name, int z);
    static void hideAllChildNodes(Node* node);
    // Shows the child, with nothing of its own but what is static and what is named. Null where there is none.
    static Node* showGroup(Node* parent, Name name, const Texts& children = {});
    void initVentScreen(Node* screen);
    void initInterior(Node* screen) const;
    void initGateSwitchSection(Node* screen);
    void initGateSection(Node* screen, const sGateInfo& gate);

    // --- MGVentNavigation.GPS.cpp
    void initPhone();
    void initGPS();
    std::optional<Vec2> getPlaceOnMap() const;
    void placeGPS();
    void updateGPS(eDirections direction);
    void updateGPSVisualNodes();
    void onNodeActionTrackCompleted(Node* node, const std::string& track) override;

    std::vector<VentGrid> grids_;
    std::map<std::string, sGateInfo> gates_;
    float zoomLevel_ = 0, gpsMoveDurationBeforeRotation_ = 0, gpsRotationDuration_ = 0, gpsMoveDurationAfterRotation_ = 0, gpsFadeDuration_ = 0;
    float skipFadeInDuration_ = 0, skipFadeOutDuration_ = 0, bbtDelay_ = 0;

    size_t layoutIndex_ = 0;
    VentGrid::Stand stand_;
    eDirections previousRotation_ = TOP;
    const Cell* currentCell_ = nullptr;
    Node *currentScreen_ = nullptr, *nextScreen_ = nullptr;
};
