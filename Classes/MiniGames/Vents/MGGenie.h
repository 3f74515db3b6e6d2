#pragma once

#include "Classes/Gui/GuiManagerListener.h"
#include "Classes/MiniGames/MGSessionLogic.h"
#include "Classes/MiniGames/Vents/VentNetwork.h"
#include "engine/scene/Node.h"

// Fans blow a monkey through the ducts, and doors stop her where she is to change her way, until she reaches the exit.
class MGGenie : public MGSessionLogic, private engine::NodeListener, private GuiManagerListener {
public:
    MGGenie();
    ~MGGenie() override;

    const VentNetwork& getNetwork() const { return network_; }
    int getExit() const { return exit_; }
    bool isMonkeyMoving() const { return isMoving_; }
    // Points the tutorial's fan out for so long.
    void runMainTutorialAction(float seconds);

private:
    enum eFanState { FAN_OFF, FAN_TURNING_ON, FAN_ON };

    // What is seen of the fan of the same index. Its stream has all three nodes, or none.
    struct Vent {
        Node* ventNode;
        Node *windNode = nullptr, *windBody = nullptr, *windTip = nullptr;
        eFanState state = FAN_OFF;

        float tipHeight() const { return windTip->getContentSize().height; }
        void showWind(bool shown) const;
        void setWindLength(float length) const;
    };

    static constexpr Saved<int> fanClicks{"FAN_CLICKS"}, doorClicks{"DOOR_CLICKS"};
    static constexpr Flag wasStuck{"ACHIEVEMENT_CONDITION_EXECUTED"}, tutorialCompleted{"TUTORIAL_COMPLETED"};

    // --- MGGenie.Setup.cpp
    void onBGDFactoryNodeSkipped(const sBGDNodeInfo& info) override;
    void onMGLogicOpened(const std::string& sceneID, const BValue::Map& params, GameSession* session) override;
    void loadSettings();
    void initMonkey();
    void initGraph();
    void initFans();
    void initWindNode(Vent& vent);
    void initThrottles();
    void loadMGState();
    void loadSavedMonkeyData();
    void saveMGState() const;
    void debugDraw();
    void printDebugInfo() const;

    // --- MGGenie.Wind.cpp
    void updateFanState(int fan, eFanState state);
    void createFanActionTurnOn(const Vent& vent);
    void updateWindNodeSize(int fan);
    void updateWindNodes();
    void onNodeContentSizeChanged(Node* node, const engine::Size& size) override;
    void onNodePositionChanged(Node* node, const Vec2& position) override;
    void isMonkeyTouchWind();
    void onMonkeyTouchedWind(int fan);
    void onMonkeyTouchWindEnded();

    // --- MGGenie.cpp
    void onCatcherClickUp(QVCatcherNode* catcher, Touch* touch, Event* event) override;
    void toggleFan(int id);
    void updateVents();
    void toggleThrottle(int id);
    void setCatcherForThrottleGroup(int id, bool enabled);
    float getMovementTime(float distance) const;
    void updateMonkey();
    void moveMonkey(TimedAction action);
    void holdMonkey(int fan);
    void onMonkeyFinishedMoving();
    void onMonkeyRested();
    void sendMGFinishedMetrics() const;
    void escape();
    void runMGSkipBehavior() override;

    void onAnimateSceneAppearanceEnded() override;
    void onLeaveCurrentScene(const std::string& nextSceneID) override;
    void onWindowStartOpen(const std::string& windowID) override;
    void onWindowClosed(const std::string& windowID) override;
    void tutorialVentHighlight(bool on);

    Vent& vent(int fan) { return vents_[static_cast<size_t>(fan)]; }
    static std::string doorName(int id) { return "dc_" + std::to_string(id); }

    VentNetwork network_;
    int exit_ = 0;
    float tick_ = 0.15f; // in which the monkey travels her own width
    float maxWindSize_ = 1, maxWindLength_ = 0;
    bool debugInfo_ = false;
    const sBGDNodeInfo* dcActionsInfo_ = nullptr;
    std::map<std::string, const sBGDNodeInfo*> windInfos_;
    std::string windRatioKey_;

    std::vector<Vent> vents_;
    Node* monkeyNode_ = nullptr;
    std::vector<engine::WeakPtr<Node>> watched_;
    std::vector<int> path_; // the positions that she has left
    int touchedFanID_ = -1;
    bool isMoving_ = false, isStuck_ = false;
};
