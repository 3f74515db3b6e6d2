#include "Classes/Memories/Windows/MemoryWindows.h"
#include "Classes/Tutorials/TutorialBase.h"

using memoryWindows::hud;

namespace {

// There are enough shards for an act: what they are for.
class MemoriesAfterHOTutorial : public TutorialBase {
    void onTutorialStart() override {
        setBackgroundTouchEnable(false);
        if (hud()) moveElement("spotlight_shards", hud()->getElementWorldPosition(MGE_BTN_SHARDS), {"tutor_mem_after_ho_1"});
        gui::onTap(getTutorialElement("tutor_mem_after_ho_2"), "btn_mem_scroll", [this] {
            if (getCurrentStep() == 2) showNextStep();
        });
    }

    void onTutorialStepStart(int step) override {
        if (step != 1) return;
        runAfter(getFloatParam("lbl_cont_show_delay", 2), [this] {
            playTrack(NodeHelper::getChild("lbl_cont", getTutorialElement("tutor_mem_after_ho_1")), "show");
            setBackgroundTouchEnable(true);
        });
    }

    void onTutorialLayerTouchEnded(engine::Touch*, engine::Event*) override {
        if (getCurrentStep() == 1) showNextStep();
    }

    void onPlayerAction() override {
        if (getCurrentStep() != 1) return;
        unlockAllInteractions();
        getGuiManager().unlockPauseWndButtons();
        showNextStep();
    }
};

const TutorialClass<MemoriesAfterHOTutorial> afterHOClass{"MEMORIES_AFTER_HO"};

} // namespace
