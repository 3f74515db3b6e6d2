#pragma once

#include "Classes/MiniGames/Circuits/SignalGrid.h"
#include "Classes/MiniGames/MGSessionLogic.h"

#include <optional>

// A fingerprint, then two grids whose pieces are turned until the signal runs through their keys to the far side.
class MGNetworkLogIn : public MGSessionLogic {
public:
    enum eNetworkState : int { NETWORK_FINGERPRINT, NETWORK_TPL_1, NETWORK_TPL_2 };
    using Place = SignalGrid::Place;

    eNetworkState getNetworkState() const { return networkState_; }
    const SignalGrid& getGrid() const { return grid_; }
    SignalGrid::eColor getFinalColor() const { return networkState_ == NETWORK_TPL_1 ? SignalGrid::COLOR_YELLOW : SignalGrid::COLOR_BLUE; }
    Node* getElementNode(Place place) const { return elements_.at(place).cell; }
    bool isTurning() const { return rotatingElement_.has_value(); }

private:
    enum class Scanner { Idle, Scanning, Done };
    struct sElement {
        Node *cell, *shape;
        engine::Rect rect; // as it was built, in the level's space
    };

    void onMGLogicOpened(const std::string& sceneID, const BValue::Map& params, GameSession* session) override;
    void onAnimateSceneAppearanceEnded() override;
    void onCatcherClickDown(QVCatcherNode* catcher, Touch* touch, Event* event) override;
    void onCatcherClickUp(QVCatcherNode* catcher, Touch* touch, Event* event) override;
    void runMGSkipBehavior() override;
    void onLeaveCurrentScene(const std::string& nextSceneID) override;

    // --- Stages
    float number(std::string_view key) const;
    std::string getTplName() const { return "tpl_" + std::to_string(networkState_); }
    bool isLevelShown() const { return networkState_ == NETWORK_TPL_1 || networkState_ == NETWORK_TPL_2; }
    void initSave() const;
    void switchNetworkState(eNetworkState state, bool withViews);
    void leaveStage(Name stage);
    void setInputLocked(bool locked);
    void reportLevelFinishMetric() const;

    bool onTouchBegan(const Touch& touch);
    void onTouchMoved(const Touch& touch);
    void onTouchEnded();

    // --- The scanner
    float unscannedShare() const;
    void fingerprintVerification();
    void fingerprintRollback();
    void fingerprintEnd();

    // --- The grid
    void changeElementsTpl();
    void createElement(Place place, Name code, Node& level);
    void loadElements();
    void saveElement(Place place) const;
    void turnElement(Place place);
    void showQuarterTurn();
    void finishElementRotation();
    void checkLevel();
    void drawConnect(bool withKeySounds);
    void withdrawSign(Node* sign);
    // True where it has just turned red.
    bool updateLineToEnd();
    void playKeysSound(const std::set<SignalGrid::eColor>& before);
    void updateCrossSound(bool on);

    eNetworkState networkState_ = NETWORK_FINGERPRINT;
    Scanner scanner_ = Scanner::Idle;
    Node* greenNode_ = nullptr;
    float greenStartY_ = 0;

    int rows_ = 0, cols_ = 0;
    SignalGrid grid_;
    SignalGrid::Signal signal_;
    std::map<Place, sElement> elements_;
    std::optional<Place> pressedElement_, rotatingElement_;
    int pendingTurns_ = 0;
    bool crossSoundOn_ = false;
};
