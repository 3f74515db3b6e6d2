#pragma once

#include "Classes/MiniGames/MGSessionLogic.h"
#include "engine/core/Geometry.h"

#include <array>
#include <optional>

namespace engine {
class ScrollView;
enum class ScrollEvent;
}

// A monitor shows a pattern of points, and a list of samples with some points each. Three of them, put into the mergers,
// must add up to the pattern. There are several such stages.
class MGFoodSamples : public MGSessionLogic {
public:
    using KeyPoints = std::vector<std::string>;
    struct sStage {
        KeyPoints pattern;
        std::vector<KeyPoints> samples; // the first is "sample_1"
    };
    static constexpr int mergerCount = 3;

    // Null unless the monitor shows one.
    const sStage* getPlayedStage() const;
    static std::string getSampleName(int number) { return "sample_" + std::to_string(number); }
    static std::string getMergerName(int number) { return "merge_point_" + std::to_string(number); }

private:
    enum class GameState { Over, Playing, Final };
    enum class TouchMode { Undecided, Dragging, Scrolling };
    enum class Judgement { Incomplete, Wrong, Solved };

    static constexpr Saved<int> savedStage{"STAGE_NUM"}, wrongPatterns{"INCORRECT_PATTERNS_COUNT"}, lastTemplate{"TEMPLATE"};
    static constexpr Saved<GameState> savedState{"GAME_STATE"};
    static constexpr Flag firstEnter{"MG_FIRST_ENTER", true}, firstScroll{"SMAPLES_PANEL_FIRST_SCROLL"};
    static constexpr Flag monitorLoaded{"MONITOR_LOADED"}, loadedOnce{"LOAD_FIRST_TIME"};
    static constexpr Flag tutorialCompleted{"TUTORIAL_COMPLETED"}, tutorialTriggered{"TUTORIAL_TRIGERRED"}, firstSampleDropped{"FIRST_SAMPLE_DROPED"};

    void onMGLogicOpened(const std::string& sceneID, const BValue::Map& params, GameSession* session) override;
    void runMGSkipBehavior() override;
    void onCatcherClickDown(QVCatcherNode* catcher, Touch* touch, Event* event) override;

    // --- The course of the game
    void initMG();
    void runMGFirstEnterLogic();
    void updateSceneStaticState();
    void updateSceneMonitorState(bool loadIfNeeded);
    void runLoadingAnim();
    void onMonitorLoaded();
    void checkIsWin();
    void onStageCovered();
    void runMGFinalState();
    void showFinalText();
    void sendWrongPatternsMetric() const;
    // Keeps the player off scene and HUD, with one lock on each.
    void setBusy(bool busy);

    // --- The tutorial
    void runTutorialStartCounter();
    void stopTutorialStartCounter();
    void onCounterTick(float seconds);
    void onBlackLayerTouchEnd();
    void showTutorial();
    void completeTutorial();

    // --- The pattern and the mergers
    void prepareNextStage();
    void createPatternNodesTracks();
    void initPatternNode(const sStage& stage);
    void createSamplesNodes(const sStage& stage);
    void restoreModeSamplesPositions();
    void saveMerger(const Node& merger, const Node* sample) const;
    void placeSampleToMerger(Node& merger, Node& sample);
    bool placeSampleToMergerByTouch(const Vec2& world);
    void onSampleDrop(Node& sample);
    Judgement updatePattern();

    // --- The panel
    void initPanelTouches();
    void initSamplesPanel(bool updateArrows);
    void updateSamplesPanelArrows();
    void onSamplesPanelButtonPressed(bool downwards, bool pressed);
    void onSamplesPanelScrolled(engine::ScrollEvent event);
    bool isOver(const Node& node, const Vec2& world) const;
    float getSlotHeight() const;

    // --- Dragging, out of the panel and out of a merger
    void onSamplesPanelTouchMoved(Touch& touch);
    void onSamplesPanelTouchEnded(Touch& touch);
    Node* findDragNode(const Vec2& world) const;
    void setDragNodePositionInMonitorBounds(const Vec2& world);
    void playSampleFlyBackSamplesPanel(Node& sample);
    bool onMergerPanelTouchBegan(Node& merger, const Touch& touch);
    void onMergerPanelTouchEnded(const Touch& touch);
    // Opens a gap under the finger, and closes any other.
    void checkDragNodeInScrollViewBounds(const Vec2& world);
    std::vector<Node*>::iterator findGap(const Vec2& world);

    Node *root_ = nullptr, *pattern_ = nullptr;
    std::vector<Node*> mergers_;
    std::map<int, sStage> stages_;
    GameState gameState_ = GameState::Over;
    int stage_ = 0;
    bool restored_ = false, solved_ = false, busy_ = false;

    engine::ScrollView* panel_ = nullptr;
    Node* holder_ = nullptr;          // stands for a sample that is away
    std::vector<Node*> panelSamples_; // from the top; with the one dragged out of it, or with the holder as a gap
    float sampleHeight_ = 0;
    std::array<std::optional<bool>, 2> arrowsActive_;
    bool introScrollDone_ = false, introScrollLock_ = false;

    TouchMode touchMode_ = TouchMode::Undecided;
    Node *dragNode_ = nullptr, *sourceMerger_ = nullptr;
    std::optional<Vec2> keptScrollPosition_;

    int stagesAmount_ = 3;
    float autoScrollStep_ = 1, arrowTopLimit_ = 5, arrowBottomLimit_ = 95, scrollingTotalTime_ = 10, sampleReturnSpeed_ = 1;
    float tutorialCountdown_ = 3, stageCompleteSoundDelay_ = 1, gameCompleteSoundDelay_ = 1;
};
