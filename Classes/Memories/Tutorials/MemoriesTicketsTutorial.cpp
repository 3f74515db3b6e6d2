#include "Classes/Memories/Windows/MemoriesMapWindow.h"
#include "Classes/Memories/Windows/MemoryWindows.h"
#include "Classes/Tutorials/TutorialBase.h"

using memoryWindows::hud;

namespace {

// The tickets are used up: they come back with time, and meanwhile energy will do.
class MemoriesTicketsTutorial : public TutorialBase {
    bool isOnMap() const { return getID() == memoryWindows::ticketsTutorial; }
    engine::Widget* getCompleteButton() const { return NodeHelper::getChild<engine::Widget>("complete_btn", getTutorialElement("tutor_mem_tick_2")); }
    bool isOnCompleteButton(const engine::Touch& touch) const { return getCompleteButton() && getCompleteButton()->hitTest(touch.location); }

    void onBeforeTutorialStepStart(int step) override {
        setBackgroundTouchEnable(step == 2);
        if (step == 1 && hud()) moveElement("spotlight_tickets", hud()->getElementWorldPosition(MGE_BTN_TICKET));
        if (step != 2) return;
        setShown(getTutorialElement("tutor_mem_tick_1"), false);
        setShown(getTutorialElement("spotlight_tickets"), false);
        if (getCompleteButton()) getCompleteButton()->setSwallowingTouches(false);
        if (const Node* button = NodeHelper::getChild("btn_action_energy", MemoriesMapWindow::find())) moveElement("spotlight_btn", memoryWindows::worldMiddleOf(button));
    }

    void onTutorialStepStart(int step) override {
        if (step != 1 || !isOnMap()) return;
        playTrack(NodeHelper::getChild("lbl_cont", getTutorialElement("tutor_mem_tick_1")), "show");
        runAfter(getFloatParam("tap_enable_delay", 1), [this] { setBackgroundTouchEnable(true); });
    }

    bool onTutorialLayerTouchBegan(engine::Touch* touch, engine::Event*) override {
        if (getCurrentStep() != 2) return true;
        if (isOnCompleteButton(*touch)) playSpecSound(SSG_GUI, "GUI_TAP");
        return isOnCompleteButton(*touch);
    }

    void onTutorialLayerTouchEnded(engine::Touch* touch, engine::Event*) override {
        if (getCurrentStep() == 1 && isOnMap()) showNextStep();
        if (getCurrentStep() == 2 && isOnCompleteButton(*touch)) finishTutorial();
    }
};

const TutorialClass<MemoriesTicketsTutorial> ticketsClass{"MEMORIES_TICKETS", "MEMORIES_TICKETS_END"};

} // namespace
