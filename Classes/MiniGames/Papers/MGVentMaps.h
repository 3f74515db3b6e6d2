#pragma once

#include "Classes/MiniGames/MGSessionLogic.h"
#include "Classes/MiniGames/Papers/PaperGestures.h"

#include <optional>

// The pages of a plan are brought from their panels to the table, one at a time, and turned until each lies upright on its outline.
class MGVentMaps : public MGSessionLogic, private PaperGestures {
public:
    // All three nodes are there.
    struct sPagePanel {
        Node *page, *panel, *outline;
        std::string catcher;
        bool isPlaced = false, isOnTable = false; // never both
        bool isTurned = false;                    // since it last came to rest
    };

    const std::vector<sPagePanel>& getPages() const { return pages_; }
    // Where a page that was let go at an angle comes to rest: it goes on to the next step once it has passed one by more than the deviation.
    static int snapAngle(int angle, bool clockwise, int step, int deviation);

private:
    using Pages = std::vector<sPagePanel*>;

    struct sGameData {
        int pageAmount = 0, pageOnTable = 0, tableZOrder = 0, rotationDegree = 0, rotationDeviation = 0;
        float finPercent = 0, rotEaseTime = 0, returnToTableTime = 0, returnToPanelTime = 0, rotateToPanelTime = 0;
        float positionCorrectionTime = 0, skipMoveDuration = 0;
        std::string connectTrack;
    };
    struct sFinActionNode {
        std::string name;
        std::vector<Pages> groups;
    };
    struct Grip {
        bool byIcon = false, hasRotated = false;
    };

    static constexpr Flag laidOut{"FIRST_START_INIT"};
    static constexpr Saved<int> pagesBrought{"MG_METRIC_COUNTER"};

    // --- MGVentMaps.Setup.cpp
    void onBGDFactoryNodeSkipped(const sBGDNodeInfo& info) override;
    void onMGLogicOpened(const std::string& sceneID, const BValue::Map& params, GameSession* session) override;
    void onLeaveCurrentScene(const std::string& nextSceneID) override;
    void initMGParams();
    void initPages();
    void initTemplateActions();
    void setMGFirstOpenPageStartPosition();
    void setCurrentScreenPagePosition();
    Pages pagesNamed(Setting names);
    void loadMGState();
    void saveMGState() const;

    // --- MGVentMaps.cpp
    void onCatcherClickUp(QVCatcherNode* catcher, Touch* touch, Event* event) override;
    void activatePagePanel(sPagePanel& page);
    void deactivatePagePanel();
    void updatePageOnTableButNotFinList(sPagePanel& page, bool onTop);

    void onFingerDown(const Touch& finger) override;
    void onFingerMoved(const Touch& finger) override;
    void onTwoFingersMoved(const Touch& first, const Touch& second, float degrees) override;
    void onFingerUp() override;
    void turnActivePage(float degrees);
    void checkBroughtToTable();

    bool isBeyondEnergyPoint(const Vec2& place) const { return energyPoint_ && place.x > energyPoint_->x && place.y > energyPoint_->y; }
    Vec2 pulledIntoZone(Vec2 place) const;
    void returnPageToPanel(sPagePanel& page);
    void checkRotation(sPagePanel& page);
    void checkCorrectPosition(sPagePanel& page);
    void onPagePlacedToCorrectPosition(sPagePanel& page);
    void takeOffPanel(sPagePanel& page);

    void finishGame();
    void runEndGameActionTrack();
    void runMGSkipBehavior() override;

    sGameData data_;
    const sBGDNodeInfo *pageTemplate_ = nullptr, *panelTemplate_ = nullptr, *sampleTemplate_ = nullptr;
    Node *rotationIcon_ = nullptr, *zone_ = nullptr;
    std::optional<Vec2> energyPoint_;
    std::vector<sPagePanel> pages_;
    std::vector<sFinActionNode> connections_;
    Pages touchOrder_, tableOrder_; // the page handled last is the first of the one, and the last of the other
    sPagePanel* active_ = nullptr;
    std::optional<Grip> grip_;
    bool clockwise_ = false;
    Vec2 lastMoveStep_;
};
