#pragma once

#include "Classes/Gui/GuiManagerListener.h"
#include "Classes/MiniGames/Arcade/RoadLine.h"
#include "Classes/MiniGames/MGSessionLogic.h"

// Freddie's video game: a car dodges other cars and fences on a road of three sides, up to the finish line.
class MGFreddieGame : public MGSessionLogic, private GuiManagerListener {
public:
    enum eRoadSideType : size_t { RS_LEFT, RS_MIDDLE, RS_RIGHT };

    MGFreddieGame();

    eRoadSideType getCarSide() const { return side_; }
    // An obstacle comes down that side, or has just reached the car.
    bool isThreatened(eRoadSideType side) const;
    int getStepsCount() const { return stepsCount_; }
    int getHP() const { return hp_; }

private:
    enum eAppearanceType : size_t { AP_DESERT_R, AP_DESERT_L, AP_TREES_L, AP_TREES_R, AP_CLOUDS_UP, AP_CLOUDS_DOWN, AP_ROAD_CP, AP_ROAD, AP_COUNT };

    struct sRoadSideInfo {
        RoadLine blockers;
        bool active = false; // it may carry an obstacle in this step
        bool blocked = false, byFence = false;
    };

    static constexpr Flag wasStarted{"MG_FREDDIE_WAS_STARTED"}, hitObstacle{"HIT_OBSTACLE"}, needRestart{"NEED_RESTART"};
    static constexpr Saved<int> savedSteps{"MG_STEPS_COUNT"};
    Saved<int> savedHP() const { return {"MG_HP_COUNT", hpMax_}; }

    // --- The course of a run
    void onMGLogicOpened(const std::string& sceneID, const BValue::Map& params, GameSession* session) override;
    void onCatcherClickUp(QVCatcherNode* catcher, Touch* touch, Event* event) override;
    void save() const;
    void startGame();
    void finishGame();
    void restartGame();
    void decreaseHP();
    void showHP();
    void showWindow(Name window);
    void showWinScreen();
    void hideLoseScreen();
    void onBtnMGSkipClicked() override;
    void onBtnMGSkipConfirmClicked() override;
    void onBtnMGInfoClicked() override;
    void onWindowClosed(const std::string& windowID) override;
    void runMGSkipBehavior() override;

    // --- The road
    void initLines();
    void eachLine(void (RoadLine::*deed)());
    void runAppearance(eAppearanceType type);
    void resetAppearance(eAppearanceType type);
    void runFinishLine();
    void undoFinishLine();
    void stopSpeed();

    // --- Obstacles
    void generateBlockers();
    void runBlockers(eRoadSideType side);
    void resetBlockers(eRoadSideType side);
    void unblockRoadBlocker(eRoadSideType side);
    Vec2 miniMapPlace(int steps) const;

    // --- The car
    void steer(const QVCatcherNode& controls, const Touch& touch);
    void moveCar(eRoadSideType side);
    void showCarImage(Name image);
    void updateCollision();
    void dropCarMove();

    std::vector<int> steps_, sides_;
    std::array<RoadLine, AP_COUNT> appearances_;
    std::array<sRoadSideInfo, 3> roadSides_;
    eRoadSideType side_ = RS_MIDDLE, prevSide_ = RS_LEFT;
    int hp_ = 5, hpMax_ = 5, stepsCount_ = 0, activeBlockers_ = 0, stepBlockersLimit_ = 2;
    float hpBarWidth_ = 0;
    Vec2 miniMapCarStart_;
    bool controlsLocked_ = true, restartShown_ = false, gameOver_ = false, finishLineStarted_ = false, generationArmed_ = false, hitFlag_ = false;
};
