#pragma once

#include "Classes/MiniGames/Locks/MirroredLines.h"
#include "Classes/MiniGames/MGSessionLogic.h"

// One line is drawn from its enter to its exit, and the other follows as its mirror image. Both must collect their dots. Three stages.
class MGMetalBoxLock : public MGSessionLogic {
public:
    const MirroredLines& getLines() const { return lines_; }
    // Of a position as the lines give it.
    Vec2 toWorld(const Vec2& position) const;
    bool takesInput() const { return zone_ && !inputBlocked_ && !lines_.getPath().empty(); }

private:
    using eColor = MirroredLines::eColor;
    using eDirection = MirroredLines::eDirection;
    using sLocation = MirroredLines::sLocation;
    using enum MirroredLines::eColor;
    using enum MirroredLines::eDirection;
    enum eDotState { DOT_FLYING_TO_EXIT = 1, DOT_AT_EXIT, DOT_RETURNING, DOT_AT_START };

    struct sGameData {
        int rowsCount = 8, colsCount = 8, stageAmount = 3, stepCount = 4;
        float indent = 3, stepMax = 0.1f, stepDelay = 0.005f, deadZoneScale = 1.5f, dotMoveSpeed = 1600;
        float lineSizeStartRatio = 0.5f, lineSizeEndRatio = 0.8f; // in indents: what a segment leaves to the pieces at its two ends
        float fadeOutGame = 0.2f, endGameDelay = 0.2f, endGameFadeIn = 0.02f, gameDelay = 1;
        float curtainFadeIn = 0.375f, curtainShowTime = 0.1f, curtainFadeOut = 0.375f;
        engine::Size cellSize{127, 127}, lineSize;
        Vec2 offsetVector{50, -50};
        std::string ratioGroup = "4_3";
    };
    struct sDot {
        sLocation location;
        eColor color;
        Node *node, *startLightNode; // the light that flies, and the one that stays
        Vec2 startPosition;
        engine::Size size;
        eDotState state = DOT_AT_START;
        Node* exitSlotNode = nullptr;

        bool isTaken() const { return state == DOT_FLYING_TO_EXIT || state == DOT_AT_EXIT; }
    };
    // What is seen of one colour.
    struct Side {
        eColor color;
        std::string suffix;
        Node *head = nullptr, *exit = nullptr;
        Node* tipSegment = nullptr;
        MirroredLines::eExitState exitState = MirroredLines::EXIT_IDLE;
    };
    // Copies of one template, shown as far as they are needed.
    struct Pieces {
        std::vector<Node*> nodes;
        size_t used = 0;
    };

    static constexpr Saved<int> savedStage{"STAGE_NUMBER", 1};

    // --- MGMetalBoxLock.cpp
    void onMGLogicOpened(const std::string& sceneID, const BValue::Map& params, GameSession* session) override;
    void initMGParams();
    bool onTouchBegan(const Touch& touch);
    void onTouchMoved(const Touch& touch);
    void onTouchEnded();
    void setHeadsActive(bool active);
    void processLines();
    void checkWinCondition();
    void runNextStageSequance();
    void onCatcherClickDown(QVCatcherNode* catcher, Touch* touch, Event* event) override;
    void onCatcherClickUp(QVCatcherNode* catcher, Touch* touch, Event* event) override;
    void onCatcherClickCanceled(QVCatcherNode* catcher, Touch* touch, Event* event) override;
    void onSceneCurtainFadeInFinish(const std::string& curtainID) override;
    void onSceneCurtainFadeOutFinish(const std::string& curtainID) override;
    void runMGSkipBehavior() override;
    void runFinalSequance();
    void openBox();
    void reportStages() const;
    float durationOf(Name sound) const { return getCasualSoundDuration(getCasualSoundGroup(sound), sound); }
    void startSoundWithBreak(Name sound) { playSoundSparingly(sound, durationOf(sound)); }

    // --- MGMetalBoxLock.Board.cpp
    void initPlayfield();
    void initNewStage();
    Node* buildForStage(Name name);
    void constructPort(const MirroredLines::Mark& mark);
    void constructDot(const MirroredLines::Mark& mark);
    Vec2 seenAs(eColor color, const Vec2& blue) const;
    Node* showPiece(Name name, const Vec2& position, float rotation);
    void drawLines();
    void drawLine(Side& side);
    void placeHead(const Side& side);
    void bounceLines();
    void updateExitState(Side& side);
    void updateDotState(sDot& dot, eDotState state);
    void flyToExit(sDot& dot);
    void returnToStart(sDot& dot);
    Side& sideOf(eColor color) { return sides_[color == COLOR_GREEN]; }

    sGameData data_;
    int stageNumber_ = 1;
    MirroredLines lines_;
    Node* zone_ = nullptr; // null in a game that can't be played
    Vec2 origin_;          // of the lines, in the zone
    std::array<Side, 2> sides_{Side{COLOR_BLUE, "_b"}, Side{COLOR_GREEN, "_g"}};
    std::map<std::string, Pieces> pieces_;
    std::vector<Node*> stageNodes_;
    std::vector<sDot> dots_;

    eColor activeColor_ = COLOR_NONE;
    Vec2 finger_, touchOffset_; // in the zone; the line runs ahead of the finger, to be seen
    bool isDragging_ = false, inputBlocked_ = false;
};
