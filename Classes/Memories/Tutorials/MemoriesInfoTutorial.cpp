#include "Classes/Gui/BaseWindow.h"
#include "Classes/Memories/Windows/MemoryWindows.h"
#include "Classes/Tutorials/TutorialBase.h"

namespace {

// The first modifier: three steps beside the level's popup, one that leads to the rules, and two over these. Each but that waits for a tap.
class MemoriesInfoTutorial : public TutorialBase {
    static constexpr int pointingStep = 4, lastStep = 6;

    Node* bubbleOf(int step) const { return getTutorialElement("tutor_mem_info_" + std::to_string(step)); }

    void onBeforeTutorialStepStart(int step) override {
        setBackgroundTouchEnable(false);
        const BaseWindow* popup = memoryWindows::windows().findWindow(memoryWindows::modifierLevelPopup);
        if (step > pointingStep || !popup || !popup->getContent()) return;
        if (GameDirector::getInstance().getNearestScreenRatio() == GameDirector::SR_16X9) fitBeside(bubbleOf(step), *popup->getContent());
    }

    void fitBeside(Node* bubble, const Node& panel) {
        if (!bubble) return;
        const Vec2 edge = panel.convertToWorldSpace({panel.getContentSize().width * 0.95f, 0});
        bubble->setAnchorPoint({0, 0.5f});
        bubble->setPositionX(getTutorialLayer()->convertToNodeSpace(edge).x);
        bubble->setScale(getFloatParam("bubble_scale_16x9", 0.9f));
    }

    void onTutorialStepStart(int step) override {
        pointerShown_ = step == pointingStep;
        if (pointerShown_) return setShown(getTutorialElement("anim_hand_1"), true);
        const std::string number = std::to_string(step);
        const double appearing = gui::playTrack(NodeHelper::getChild("lbl_cont_" + number, bubbleOf(step)), "show");
        const float delay = getFloatParam("touch_enable_delay_step_" + number) + (step == lastStep ? 0 : static_cast<float>(appearing));
        runAfter(delay, [this] { setBackgroundTouchEnable(true); });
    }

    void onTutorialLayerTouchEnded(engine::Touch*, engine::Event*) override {
        if (getCurrentStep() == pointingStep) return;
        setBackgroundTouchEnable(false);
        showNextStep();
    }

    // First the rules are asked for, and then they have scrolled to the modifiers.
    void onPlayerAction() override {
        if (getCurrentStep() != pointingStep) return;
        if (!std::exchange(pointerShown_, false)) return showNextStep();
        stopTouchAnim(getTutorialElement("hand_anim_1"));
        for (const char* element : {"hand_anim_1", "spotlight_4", "tutor_mem_info_4"}) setShown(getTutorialElement(element), false);
    }

    bool pointerShown_ = true;
};

const TutorialClass<MemoriesInfoTutorial> infoClass{"MEMORIES_INFO"};

} // namespace
