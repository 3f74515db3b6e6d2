#include "Classes/Metrics/MetricEventsManager.h"
#include "Classes/Nodes/QVSceneTeleport.h"
#include "Classes/SceneTools/SceneHelper.h"
#include "Classes/Tutorials/Lessons/IdlingTutorial.h"

namespace {

// Points at an exit once the player has tapped beside it three times, or has stayed for ten seconds. Taking the exit ends it.
class ExitTutorial : public IdlingTutorial {
protected:
    ExitTutorial() : IdlingTutorial(10) {}

    // Null where the room has none.
    virtual QVSceneTeleport* getExit() = 0;
    virtual void placeSpotlight() = 0;
    virtual void prompt() {
        lockAllInteraction();
        showNextStep();
    }

    void onBeforeTutorialStepStart(int step) override {
        if (step == 2) placeSpotlight();
    }

    void onTutorialStepStart(int step) override {
        if (step == 1) {
            unlockAllInteraction();
            return startIdleTimer();
        }
        QVSceneTeleport* exit = getExit();
        if (!exit) return finishTutorial();
        exit->setIsTeleportEnabled(true);
        setCatcherLocked(exit->getName(), false);
    }

private:
    static constexpr int maxTaps = 3;

    void onCatcherClickUp(const std::string& catcher) override {
        if (catcher == "cr_tutorial_tapdrop" && ++tapCount_ == maxTaps) stepIn(1);
    }

    void onTimerCountdownFinish(SimpleTimer*) override { stepIn(2); }

    void stepIn(int metric) {
        if (getCurrentStep() != 1 || std::exchange(prompted_, true)) return;
        sendMetric(metric);
        prompt();
    }

    void onOpenTeleportClicked(const std::string& teleport) override {
        if (!getExit() || teleport != getExit()->getName()) return;
        sendMetric(prompted_ ? 3 : 0);
        setShown(getTutorialElement("hand_anim"), false);
        finishTutorial();
    }

    // Who has found the hint button needs no lesson in it.
    void onHintButtonPressed() override {
        const std::string lesson = "SCENE_HINT_PRIMARY";
        if (TutorialsSystem::getInstance().isTutorialCompleted(lesson)) return;
        sendMetric(lesson, 0);
        MetricEventsManager::getInstance().reportEvent(eMetricType::TUTORIAL_END, {{"tutorial_id", lesson}, {"step", 0}});
        TutorialsSystem::getInstance().terminateTutorial(lesson);
    }

    void onCUStartOpening(const std::string&) override { addTimerLock("CU"); }
    void onCUStartClosing(const std::string&) override { removeTimerLock("CU"); }
    void onStartDragItem() override { addTimerLock("ITEM_DRAG"); }
    void onFinishDragItem() override { removeTimerLock("ITEM_DRAG"); }
    void onPhoneGuiStartOpen() override { addTimerLock("PHONE"); }
    void onPhoneGuiFinishClose() override { removeTimerLock("PHONE"); }
    void onAnimateSceneAppearanceEnded() override { resetIdleTimer(); }

    int tapCount_ = 0;
    bool prompted_ = false;
};

class BackTransitionTutorial : public ExitTutorial {
    // A way back that is a door like the others doesn't follow the screen.
    QVSceneTeleport* getExit() override {
        QVSceneTeleport* exit = getGameSession().getTeleportToPrevScene();
        return exit ? exit : getGameSession().getTeleportByName("cr_to_foyer");
    }

    void prompt() override {
        if (getGameSession().getTeleportToPrevScene()) return ExitTutorial::prompt();
        lockAllInteraction();
        alignSceneTo(getGameSession().getTeleportWorldPoints("cr_to_foyer"));
    }

    void placeSpotlight() override {
        const QVSceneTeleport* exit = getExit();
        const Node* spotlight = getTutorialElement("spotlight");
        if (!exit || !spotlight) return;
        const Vec2 aside = spotlight->getAnchorPoint() - exit->getAnchorPoint();
        const Vec2 place = exit->convertToWorldSpaceFromAnchor({}) + Vec2(aside.x * exit->getContentSize().width, aside.y * exit->getContentSize().height);
        moveElement("spotlight", place);
        moveElement("hand_anim", place);
    }
};

class ForwardNavigationTutorial : public ExitTutorial {
    QVSceneTeleport* getExit() override { return getGameSession().getTeleportByName("cr_to_foyer"); }

    void prompt() override {
        lock();
        alignSceneTo(getGameSession().getTeleportWorldPoints("cr_to_foyer"));
    }

    void lock() {
        lockAllInteraction();
        getGameSession().lockAllCollectibles();
    }

    // The room may mark better places than the exit's own.
    void placeSpotlight() override {
        const auto placeOf = [&](const char* mark) {
            const Vec2 place = getGameSession().getCatcherWorldPos(mark);
            return place == Vec2() ? getGameSession().getCatcherWorldPos("cr_to_foyer") : place;
        };
        moveElement("spotlight", placeOf("spotlight_align"));
        moveElement("hand_anim", placeOf("tap_anim_align"));
    }

    // The darkness would lie over the pause menu.
    void onSessionPaused() override {
        ExitTutorial::onSessionPaused();
        if (getCurrentStep() != 2) return;
        pausedAtPrompt_ = true;
        showStep(1);
    }

    void onSessionResumed() override {
        ExitTutorial::onSessionResumed();
        if (!std::exchange(pausedAtPrompt_, false)) return;
        lock();
        showStep(2);
    }

    bool pausedAtPrompt_ = false;
};

// Shows that a room is wider than the screen, by scrolling it once.
class SceneScrollingTutorial : public TutorialBase {
    void onTutorialStart() override { lockPhone(); }
    void onMainGuiViewSwitchingEnded(eMainGuiViewState, eMainGuiViewState) override { lockPhone(); }
    void lockPhone() { getMainGui().setGuiElelmentLocked(MGE_BTN_PHONE, true); }

    void onTutorialStepStart(int step) override {
        if (step == 1) runAfter(getFloatParam("delay_before_scrolling", 1), [this] { showNextStep(); });
        if (step == 2) getGameSession().alignSessionParallaxer(getFloatParam("screens", 1) * SceneHelper::getScreenSize().width);
    }

    void onSessionParallaxerAlignFinish() override {
        sendMetric(1);
        finishTutorial();
    }
};

const TutorialClass<BackTransitionTutorial> backClass{"BACK_TRANSITION"};
const TutorialClass<ForwardNavigationTutorial> forwardClass{"FORWARD_TRANSITION"};
const TutorialClass<SceneScrollingTutorial> scrollingClass{"SCENE_SCROLLING"};

} // namespace
