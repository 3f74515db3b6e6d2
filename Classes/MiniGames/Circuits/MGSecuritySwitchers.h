#pragma once

#include "Classes/MiniGames/MGSessionLogic.h"

#include <map>

// Each slide switch sends its energy to the left relay or to the right one. Both must get exactly what they ask for.
class MGSecuritySwitchers : public MGSessionLogic {
public:
    enum eSide { SIDE_NONE, SIDE_LEFT, SIDE_RIGHT };
    struct sSwitcher {
        std::string id;
        Node *lineNode = nullptr, *slider = nullptr, *indLeft = nullptr, *indRight = nullptr;
        float leftX = 0, middleX = 0, rightX = 0;
        eSide side = SIDE_NONE, finalSide = SIDE_NONE;
        int energy = 0;
    };

    const std::vector<sSwitcher>& getSwitchers() const { return switchers_; }

private:
    struct sRelay {
        Node *arrow = nullptr, *mainIndicator = nullptr;
        float minAngle = 0, anglePerEnergy = 0;
        int finalEnergy = 0, deadZoneMin = 0, deadZoneMax = 0;
        int getShownEnergy(int energy) const;
    };

    static constexpr Saved<int> moveCount{"MOVE_COUNT"};

    void onMGLogicOpened(const std::string& sceneID, const BValue::Map& params, GameSession* session) override;
    void onNodeCallStrAction(Node* node, const std::string& text) override;
    void runMGSkipBehavior() override;

    static eSide getSideByString(std::string_view text) { return text == "left" ? SIDE_LEFT : text == "right" ? SIDE_RIGHT : SIDE_NONE; }
    void initMGConfig();
    void initSwitchers();
    void initRelays();

    bool onTouchBegan(const Touch& touch);
    void onTouchMoved(const Touch& touch);
    void onTouchEnded(const Touch& touch);
    void switchSwitcher(sSwitcher& switcher, eSide side, bool animate, bool animateLamps);
    void moveSlider(const sSwitcher& switcher, eSide side);
    void playMGSoundWithBreak(Name sound);
    void updateRelays(bool animate);
    void turnArrow(const sRelay& relay, int energy, bool animate);
    void runFinalSequence();
    void showClosingText();
    void reportMoveCountMetric() const { reportCount(eMetricType::MG_SECURITY_SWITCHERS_MOVE_COUNT, moveCount); }

    std::vector<sSwitcher> switchers_;
    std::map<eSide, sRelay> relays_;
    sSwitcher* draggedSwitcher_ = nullptr;
    float rotationSpeed_ = 0, moveSoundBreakTime_ = 0.1f, dragThreshold_ = 0, sliderMoveSpeed_ = 0;
    bool dragging_ = false, soundsMuted_ = false, ending_ = false, closingTextShown_ = false;
};
