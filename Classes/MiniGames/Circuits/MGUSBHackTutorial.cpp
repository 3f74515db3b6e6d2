#include "Classes/MiniGames/Circuits/MGUSBHack.h"
#include "Classes/Sessions/SessionServices.h"
#include "Classes/Tutorials/TutorialBase.h"
#include "engine/actions/Changes.h"
#include "engine/input/Events.h"

// Lights up the start button, and again at every tap beside it, until it is pressed.
class MGUSBHackTutorial : public TutorialBase {
    void onTutorialStepStart(int step) override {
        if (step == 2) return finishTutorial();
        if (step != 1) return;
        swallowTouches(getTutorialElement("spotlight_1"), {}, [this](const Vec2& place) { return onTouchBegan(place); });
        if (const Node* button = getStartButton()) moveElement("spotlight_1", button->getParent()->convertToWorldSpace(button->getPosition()));
        runMainTutorialAction();
    }

    void onReciveUniformEventFromSessionLogic(const std::string& name, const BValue&) override {
        if (name == "MG_USB_HACK_TUTORIAL_END") showNextStep();
    }

    static MGUSBHack* getGame() { return sessions::hud() ? dynamic_cast<MGUSBHack*>(sessions::hud()->getSessionLogic()) : nullptr; }
    static Node* getStartButton() { return getGame() ? getGame()->nodeOf("button_start") : nullptr; }

    bool onTouchBegan(const Vec2& place) {
        const Node* button = getStartButton();
        if (!button || getCurrentStep() != 1) return false;
        const bool isOnButton = button->getBoundingBox().contains(button->getParent()->convertToNodeSpace(place));
        if (!isOnButton && !canReplay_) return false;
        if (!isOnButton) runMainTutorialAction();
        getGame()->onTutorialLayerTouched(!isOnButton);
        return isOnButton;
    }

    void runMainTutorialAction() {
        canReplay_ = false;
        runTutorialElementsFade(static_cast<uint8_t>(std::clamp(getFloatParam("layer_opacity", 150), 0.0f, 255.0f)));
        runAfter(getFadeActionTime() + getFloatParam("show_time"), [this] {
            runTutorialElementsFade(0);
            runAfter(getFadeActionTime(), [this] { canReplay_ = true; });
        });
    }

    void runTutorialElementsFade(uint8_t opacity) {
        if (!getTutorialLayer() || isEnding()) return;
        getTutorialLayer()->runAction(engine::fadeTo(getFadeActionTime(), opacity));
        playTrack(getTutorialElement("spotlight_1"), opacity > 0 ? "show" : "hide");
    }

    bool canReplay_ = true;
};

const TutorialClass<MGUSBHackTutorial> usbHackTutorial{"MG_USB_HACK"};
