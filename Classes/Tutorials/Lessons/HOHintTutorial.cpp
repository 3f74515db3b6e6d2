#include "Classes/Tutorials/Lessons/HintButtonTutorial.h"

namespace {

// Presents the hint button to a player who has searched a scene in vain for ten seconds, or at once.
class HOHintTutorial : public HintButtonTutorial {
public:
    HOHintTutorial() : HintButtonTutorial(10, {"HO_HINT_PRIMARY", "HO_HINT_SECONDARY", "lbl_ho", 3, 5}) {}

private:
    void onTutorialStepStart(int step) override {
        if (step == 2) {
            if (getSceneName() == "HO_FOYER_SHELF") sendMetric(1);
            if (getSceneName() == "HO_VERANDA") sendMetric(2);
            presentHintButton();
        } else if (isSecondary()) {
            runAfter(0.5f, [this] { showNextStep(); });
            sendMetric(4);
        } else {
            unlockAllInteractions();
            startIdleTimer();
        }
    }

    void onTimerCountdownFinish(SimpleTimer*) override {
        lockAllInteractions();
        showNextStep();
    }

    // --- Whatever the player does starts the countdown anew.

    void onCUStartOpening(const std::string&) override { resetIdleTimer(); }
    void onCUStartClosing(const std::string&) override { resetIdleTimer(); }
    void onCatcherClickDown(const std::string&) override { resetIdleTimer(); }
    void onCatcherClickUp(const std::string&) override { resetIdleTimer(); }
    void onCatcherGestureCompleted(const std::string&, const std::string&) override { resetIdleTimer(); }
    void onCloseupCatcherClickDown(const std::string&) override { resetIdleTimer(); }
    void onCloseupCatcherClickUp(const std::string&) override { resetIdleTimer(); }
    void onCloseupCatcherGestureCompleted(const std::string&, const std::string&) override { resetIdleTimer(); }
    void onHiddenObjectTaken(const std::string&) override { resetIdleTimer(); }
    void onAnimateSceneAppearanceEnded() override { resetIdleTimer(); }
    void onDraggerStartDragNode(Node*) override { resetAndLockTimer("DRAG"); }
    void onDraggerSuccessDragNodeToDest(Node*) override { removeTimerLock("DRAG"); }
    void onDraggerFailDragNodeToDest(Node*) override { removeTimerLock("DRAG"); }
    void onDraggerReturnDragNodeToOrigin(Node*) override { resetIdleTimer(); }
    void onSessionZoomerStartZoomUp() override { resetAndLockTimer("ZOOM_UP_END"); }
    void onSessionZoomerEndsZoomUp() override { removeTimerLock("ZOOM_UP_END"); }
    void onSessionZoomerStartZoomDown() override { resetAndLockTimer("ZOOM_DOWN_END"); }
    void onSessionZoomerEndsZoomDown() override { removeTimerLock("ZOOM_DOWN_END"); }
};

const TutorialClass<HOHintTutorial> hoHintClass{"HO_HINT_PRIMARY", "HO_HINT_SECONDARY"};

} // namespace
