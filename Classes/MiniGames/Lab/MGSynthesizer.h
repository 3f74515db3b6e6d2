#pragma once

#include "Classes/MiniGames/Lab/Flasks.h"
#include "Classes/MiniGames/MGSessionLogic.h"
#include "engine/core/Color.h"

#include <optional>

// Water is poured from flask to flask until the middle one holds just the right amount.
class MGSynthesizer : public MGSessionLogic {
public:
    using eFlaskType = Flasks::eFlaskType;

    const Flasks& getFlasks() const { return flasks_; }
    int getFinalWaterLevel() const { return finalLevel_; }
    // "left_to_center": a track of the tubes, and the end of the names of an arrow and its catcher.
    static std::string getPourName(eFlaskType source, eFlaskType target);

private:
    enum eArrowState { Inactive, InactiveTapped, Active, ActiveTapped, SwitchedOff };
    struct sArrow {
        eFlaskType source, target;
        Node* node;
        eArrowState state = Inactive;
    };

    void onMGLogicOpened(const std::string& sceneID, const BValue::Map& params, GameSession* session) override;
    void runMGSkipBehavior() override;
    void onCatcherClickUp(QVCatcherNode* catcher, Touch* touch, Event* event) override;
    void onNodeCallStrAction(Node* node, const std::string& text) override;
    bool doTextsKeepTaps() const override { return true; } // the longest arrows lie below

    void initParams();
    void initFlask(eFlaskType type);
    void initArrow(eFlaskType source, eFlaskType target);
    void restoreState();
    void saveFlasksState() const;
    void runEnvironmentalAnimations();
    void runFanAnimationAfterRandomDelay(const char* fan);

    void onArrowClickUp(sArrow& arrow);
    void switchArrowState(sArrow& arrow, eArrowState state);
    void updateArrows();

    void pourWater(eFlaskType source, eFlaskType target);
    void runWaterTransitionAnim(eFlaskType source, eFlaskType target);
    void runFlaskWaterLevelChangeAnim(eFlaskType type);
    void onFlaskWaterLevelChangeAnimFinished(eFlaskType type);
    void onWaterTransitionAnimFinished();
    Node* getFlaskPart(eFlaskType type, Name path) const;
    Node* getWater(eFlaskType type) const;
    Node* getLevelMarker(eFlaskType type) const;
    void updateFlaskScaleState(eFlaskType type);
    void updateMainScale();
    void updatePointers();

    bool checkWinCondition() const { return flasks_.levels[Flasks::Center] == finalLevel_; }
    void startFinalSequence();
    void onFinalDelayFinished();

    Flasks flasks_;
    std::array<bool, 3> levelMoves_{};
    std::vector<sArrow> arrows_;
    std::optional<eFlaskType> pourTarget_;
    std::optional<int> shownSide_; // of the target, on the main scale: -1, 0 or 1
    bool finishing_ = false;

    int finalLevel_ = 0;
    engine::Color3 baseColor_{0, 0, 0}, waterColor_{0, 0, 0}, finalColor_{0, 0, 0};
    float levelDuration_ = 0, finalDelay_ = 0, fanMinDelay_ = 0, fanMaxDelay_ = 0;
};
