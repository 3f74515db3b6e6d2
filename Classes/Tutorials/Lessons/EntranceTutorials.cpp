#include "Classes/Gui/Locks/MSGTouchesLockProvider.h"
#include "Classes/Sessions/SessionServices.h"
#include "Classes/Tutorials/TutorialBase.h"

#include <set>

namespace {

// Leads into a hidden-object scene, in one lesson or two. In each the player is left alone at first; after five seconds, or three
// taps on nothing, the scene scrolls to a catcher, and that is all that can be tapped.
class EntranceTutorial : public TutorialBase {
protected:
    enum Phase { Waiting, Suspended, Aligning, Prompting, Pointing };

    struct Lesson {
        int firstState; // its phases are saved as the numbers from this on
        int step;
        const char* catcher;
    };

    // Of the catcher that the spotlight falls on.
    virtual const char* getLitCatcher() const = 0;
    virtual void onHelpDue() {}
    bool handleBackButtonReleaseEvent() override { return distractions_.empty(); } // else it is for what distracts

    bool isIn(const Lesson& lesson, Phase phase) const { return lesson_ == &lesson && phase_ == phase; }
    bool isIn(Phase phase) const { return lesson_ && phase_ == phase && !isEnding(); }

    void setupState(const Lesson& lesson, Phase phase) {
        lesson_ = &lesson;
        setupState(phase);
    }

    void setupState(Phase phase) {
        phase_ = phase;
        if (phase == Waiting || phase == Aligning) setInt("STATE", lesson_->firstState + phase);
        phase < Aligning ? unlockAllInteraction() : lockAllInteraction();
        cancel(counterTag);
        switch (phase) {
        case Waiting:
            setCatcherLocked("cr_click_counter", false);
            return runAfter(5, [this] { if (isIn(Waiting)) setupState(getGameSession().isTouchLocked() ? Waiting : Aligning); }, counterTag);
        case Suspended: return;
        case Aligning:
            onHelpDue();
            return alignSceneTo(getGameSession().getCatcherWorldPoints(getLitCatcher()));
        case Prompting:
            moveElement("spotlight", getGameSession().getCatcherWorldPos(getLitCatcher()), {"hand_anim", "hand_anim_swipe", "swipe_anim"});
            return showStep(lesson_->step);
        case Pointing: return setCatcherLocked(lesson_->catcher, false);
        }
    }

    // False where the saved state is none of this lesson's.
    bool resume(const Lesson& lesson) {
        const int phase = getInt("STATE", -1) - lesson.firstState;
        if (phase < Waiting || phase > Pointing) return false;
        // It may begin anew under the store, where the player has bought what he lacked for it.
        setupState(lesson, phase >= Aligning && !getGameSession().isSessionPaused() ? Aligning : getFreePhase());
        return true;
    }

    // For its beginning: what has begun before it was heard by nobody.
    Phase getFreePhase() {
        if (getGameSession().isSessionPaused()) distractions_.insert("PAUSE");
        if (getDialogElementsContainer().isDialogActive()) distractions_.insert("DIALOG");
        if (getMainGui().isBBTRunning()) distractions_.insert("BBT");
        return distractions_.empty() ? Waiting : Suspended;
    }

    void restartWaiting() {
        if (!isIn(Waiting)) return;
        missClicks_ = 0;
        setupState(Waiting);
    }

    // Who reads, listens or looks at something else doesn't hesitate.
    void suspend(const char* distraction) {
        distractions_.insert(distraction);
        if (isIn(Waiting)) setupState(Suspended);
    }

    void goOn(const char* distraction) {
        distractions_.erase(distraction);
        if (isIn(Suspended) && distractions_.empty()) setupState(Waiting);
    }

    void onSessionParallaxerAlignFinish() override {
        if (isIn(Aligning)) setupState(Prompting);
    }

    void onCatcherClickUp(const std::string& catcher) override {
        if (catcher != "cr_click_counter") return restartWaiting();
        if (isIn(Waiting) && ++missClicks_ == 3) setupState(Aligning);
    }

    void onQVStoryLineBBTTriggered() override { restartWaiting(); }
    void onBBTStarted(const std::string&) override { suspend("BBT"); }
    void onBBTFinished(const std::string&) override { startOver("BBT"); }
    void onDialogStart() override { suspend("DIALOG"); }
    void onDialogFinish() override { startOver("DIALOG"); }
    void onDialogHistoryViewerStartOpen() override { suspend("HISTORY"); }
    void onDialogHistoryViewerStartClosing() override { startOver("HISTORY"); }

    void onSessionPaused() override {
        suspend("PAUSE");
        setLayerShown(false);
    }

    void onSessionResumed() override {
        goOn("PAUSE");
        setLayerShown(true);
    }

    void startOver(const char* distraction) {
        goOn(distraction);
        restartWaiting();
    }

    const Lesson* lesson_ = nullptr;

private:
    static constexpr int counterTag = 0;

    Phase phase_ = Waiting;
    int missClicks_ = 0;
    std::set<std::string> distractions_;
};

// To the shelf in the foyer.
class FoyerTutorial : public EntranceTutorial, public MSGTouchesLockProvider {
    static constexpr Lesson shelf{1, 2, "cr_ho_shelf"};

    const char* getLitCatcher() const override { return shelf.catcher; }

    void onTutorialStart() override {
        if (getInt("STATE", -1) == shelf.firstState + Aligning && !getGameSession().isSessionPaused()) lockMainGui();
    }

    void onTutorialStepStart(int step) override {
        if (step == shelf.step) {
            unlockMainGui();
            setupState(Pointing);
        } else if (!lesson_ && !resume(shelf)) {
            setupState(shelf, getFreePhase());
        }
    }

    void onOpenTeleportClicked(const std::string& teleport) override {
        if (teleport != shelf.catcher || !(isIn(Waiting) || isIn(Suspended) || isIn(Pointing))) return;
        sendMetric(isIn(Pointing) ? 6 : 5);
        finishTutorial();
    }

    void onLockTeleportClicked(const std::string&) override { restartWaiting(); }
    void onPhoneGuiStartOpen() override { suspend("PHONE"); }
    void onCUOpened(const std::string&) override { suspend("CLOSEUP"); }
    void onPhoneGuiFinishClose() override { startOver("PHONE"); }
    void onCUClosed(const std::string&) override { startOver("CLOSEUP"); }

    void onSessionPaused() override {
        EntranceTutorial::onSessionPaused();
        unlockMainGui(); // or the window couldn't be closed
    }

    void onSessionResumed() override {
        EntranceTutorial::onSessionResumed();
        restartWaiting();
    }
};

// To the luggage in the seaplane, which has to be opened first.
class SeaplaneTutorial : public EntranceTutorial {
    static constexpr Lesson box{2, 2, "cr_ho_seaplane_swiper"}, entrance{7, 3, "cr_ho_seaplane"};

    const char* getLitCatcher() const override { return box.catcher; }
    void onHelpDue() override { TutorialsSystem::getInstance().terminateTutorial("FOYER"); }

    void onTutorialStepStart(int step) override {
        if (step > 1) return setupState(Pointing);
        if (lesson_ || resume(box) || resume(entrance)) return;
        // The first time, the waiting begins when the view has come back from the luggage.
        setInt("STATE", box.firstState);
        pointerEnded_ ? setupState(box, getFreePhase()) : unlockAllInteraction();
    }

    void onSessionAttentionPointerEnded() override {
        pointerEnded_ = true;
        if (!lesson_ && getInt("STATE", -1) == box.firstState) setupState(box, getFreePhase());
    }

    void onCatcherClickUp(const std::string& catcher) override {
        const bool isOpen = sessions::profile().isSceneUnlock("RADOZ_BAGGAGE_HO"); // unless there was no energy for it
        if (catcher != box.catcher || !isOpen || lesson_ == &entrance) return EntranceTutorial::onCatcherClickUp(catcher);
        boxHelped_ = isIn(Pointing);
        setupState(entrance, boxHelped_ ? Aligning : Waiting);
        sendMetric(boxHelped_);
    }

    void onCatcherGestureCompleted(const std::string& catcher, const std::string&) override { onCatcherClickUp(catcher); }

    // In any phase: the luggage also opens at a tap on its locked entrance, and then there is nothing left to teach.
    void onOpenTeleportClicked(const std::string& teleport) override {
        if (teleport != entrance.catcher) return;
        if (isIn(entrance, Waiting) && !boxHelped_) sendMetric(2);
        if (isIn(entrance, Pointing)) sendMetric(boxHelped_ ? 4 : 3);
        finishTutorial();
    }

    void onGainFocus() override { restartWaiting(); }
    void onAfterGainFocus() override { restartWaiting(); }

    bool pointerEnded_ = false, boxHelped_ = false;
};

const TutorialClass<FoyerTutorial> foyerClass{"FOYER"};
const TutorialClass<SeaplaneTutorial> seaplaneClass{"SEAPLANE"};

} // namespace
