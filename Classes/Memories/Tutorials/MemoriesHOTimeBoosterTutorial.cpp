#include "Classes/Memories/Windows/MemoryWindows.h"
#include "Classes/Tutorials/TutorialBase.h"

using memoryWindows::hud;

namespace {

// A round is about to be lost, and the player is given a booster to save it with.
class MemoriesHOTimeBoosterTutorial : public TutorialBase {
    static constexpr char hand[] = "hand_anim_booster";

    void onBeforeTutorialStepStart(int step) override {
        setBackgroundTouchEnable(false);
        if (step != 1 || !hud()) return;
        moveElement("spotlight_timer", hud()->getElementWorldPosition(MGE_BTN_TIMER));
        for (const char* element : {"spotlight_booster", hand}) moveElement(element, hud()->getElementWorldPosition(MGE_BTN_HO_MEM_TIME_BOOST));
    }

    void onTutorialStepStart(int) override {
        runAfter(getFloatParam("tap_enable_delay", 1), [this] {
            showTouchAnim(hand, 0);
            setBackgroundTouchEnable(true);
        });
    }

    void onTutorialLayerTouchEnded(engine::Touch* touch, engine::Event*) override {
        Node* target = getTutorialElement(hand);
        if (!target || !target->getBoundingBox().contains(getTutorialLayer()->convertToNodeSpace(touch->location))) return;
        setBackgroundTouchEnable(false);
        memoryWindows::inventory().useTimeBooster(true);
        const float seconds = getFloatParam("fade_out_duration", 0.5f);
        stopTouchAnim(target);
        fadeOut(target, seconds);
        fadeOut(getTutorialElement("popup_window_time"), seconds);
        fadeOut(getTutorialLayer(), seconds, [this] { finishTutorial(); });
    }
};

const TutorialClass<MemoriesHOTimeBoosterTutorial> timeBoosterClass{"MEMORIES_HO_TIME_BOOST"};

} // namespace
