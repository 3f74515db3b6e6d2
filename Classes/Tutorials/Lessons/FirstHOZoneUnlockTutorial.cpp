#include "Classes/Gui/GuiManager.h"
#include "Classes/Memories/Windows/KeyButton.h"
#include "Classes/Memories/Windows/MemoriesMapWindow.h"
#include "Classes/Tutorials/TutorialBase.h"

namespace {

// Accompanies the unlocking of the first zone on the memories' map, a step for each thing that the window reports. A last tap ends it.
class FirstHOZoneUnlockTutorial : public TutorialBase {
    static constexpr int lastStep = 5;

    void onTutorialStart() override {
        lockAllInteractions();
        setBackgroundTouchEnable(false);
    }

    void onTutorialStepStart(int step) override {
        if (step == 1) adaptActiveNodesToKeyButtonPosition();
        if (step == 2) stopTrack(getTutorialElement("hand_anim_key"), "tutorial_action");
        if (step == 3) getMainGui().setAllGuiElementsLocked(true);
        if (step == 4) stopTrack(getTutorialElement("hand_anim_open"), "tutorial_action");
        if (step == lastStep) runAfter(getFloatParam("last_step_touch_lock_duration", 2), [this] { setBackgroundTouchEnable(true); });
    }

    void onPlayerAction() override {
        if (getCurrentStep() < 1 || getCurrentStep() >= lastStep) return;
        if (getCurrentStep() <= 2) setBackgroundTouchEnable(getCurrentStep() == 2);
        showNextStep();
    }

    void onTutorialLayerTouchEnded(engine::Touch*, engine::Event*) override {
        if (getCurrentStep() == lastStep) showNextStep();
    }

    void onDeviceOrientationChanged(eDeviceOrientation) override {
        if (getCurrentStep() == 1) adaptActiveNodesToKeyButtonPosition();
    }

    void adaptActiveNodesToKeyButtonPosition() {
        const auto* map = GuiManager::getInstance().getWindowAs<MemoriesMapWindow>("WND_MEMORIES_MAP");
        const Node* key = map ? map->getKeyButton() : nullptr;
        if (!key) return;
        const Vec2 middle = key->convertToWorldSpace(key->getContentSize().toVec() / 2);
        moveElement("hand_anim_key", middle);
        moveElement("spotlight_key", middle);
        const Node* spotlight = getTutorialElement("spotlight_key");
        const Node* popup = getTutorialElement("popup_window_key");
        if (spotlight && popup) moveElement("popup_window_key", middle + Vec2((spotlight->getContentSize().width + popup->getContentSize().width) / 2, 0));
    }
};

const TutorialClass<FirstHOZoneUnlockTutorial> zoneUnlockClass{"MEMORIES_HO_NEW_ZONE"};

} // namespace
