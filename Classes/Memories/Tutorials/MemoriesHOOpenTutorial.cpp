#include "Classes/Memories/Windows/MemoryWindows.h"
#include "Classes/Tutorials/TutorialBase.h"
#include "engine/actions/Changes.h"

using memoryWindows::hud;

namespace {

// The first round: from the map through the slot machine, and, under a second id, the round's clock.
class MemoriesHOOpenTutorial : public TutorialBase {
    static constexpr int reshowTag = 0;

    bool isInRound() const { return getID() == "MEMORIES_HO_OPEN_END"; }

    void onBeforeTutorialStepStart(int step) override {
        setBackgroundTouchEnable(false);
        if (step != 1) return;
        lockAllInteractions();
        if (!isInRound()) return getGuiManager().lockPauseWndButtons();
        runAfter(getFloatParam("delay_to_unlock_touch"), [this] {
            setBackgroundTouchEnable(true);
            unlockAllInteractions();
        });
    }

    void onTutorialStepStart(int step) override {
        if (step == 1 && isInRound() && hud()) moveElement("spotlight_timer", hud()->getElementWorldPosition(MGE_BTN_TIMER));
    }

    // The round lets its clock go on by itself when this is completed.
    void onPlayerAction() override {
        skipDelayedStep();
        if (isInRound() || getCurrentStep() == 2) finish();
        else if (getCurrentStep() == 1) showNextStep();
    }

    void onTutorialLayerTouchEnded(engine::Touch*, engine::Event*) override {
        if (!isInRound() || getCurrentStep() != 1) return;
        setBackgroundTouchEnable(false);
        finish();
    }

    void finish() {
        unlockAllInteractions();
        getGuiManager().unlockPauseWndButtons();
        finishTutorial();
    }

    void onHideTutorialPreviousStep() override { hideTouchAnim("hand_anim_button"); }

    // --- The rules can be read from the slot machine, without the hand over them

    void onWindowStartOpen(const std::string& windowID) override {
        if (windowID != memoryWindows::infoWindow) return;
        skipDelayedStep();
        cancel(reshowTag);
        fadeOut(getTutorialElement("spotlight_slot_button"), getFadeActionTime());
        hideTouchAnim("hand_anim_button_slots");
        if (const uint8_t opacity = getTutorialLayer()->getOpacity(); opacity > 0) overlayOpacity_ = opacity;
        getTutorialLayer()->runAction(engine::fadeTo(getFadeActionTime(), 0));
    }

    void onWindowClosed(const std::string& windowID) override {
        if (windowID != memoryWindows::infoWindow) return;
        runAfter(getFloatParam("step_2_elements_reshow_delay"), [this] {
            if (isEnding()) return;
            fadeIn(getTutorialElement("spotlight_slot_button"), getFadeActionTime());
            showTouchAnim("hand_anim_button_slots", 0);
            getTutorialLayer()->runAction(engine::fadeTo(getFadeActionTime(), overlayOpacity_));
        }, reshowTag);
    }

    // The back key has closed the map under it. It begins again with the next visit.
    void onWindowStartClose(const std::string& windowID) override {
        if (windowID == memoryWindows::mapWindow) interruptTutorial();
    }

    bool handleBackButtonReleaseEvent() override { return false; }

    uint8_t overlayOpacity_ = 150;
};

const TutorialClass<MemoriesHOOpenTutorial> hoOpenClass{"MEMORIES_HO_OPEN", "MEMORIES_HO_OPEN_END"};

} // namespace
