#include "Classes/SceneTools/BlurNode.h"
#include "Classes/Tutorials/TutorialBase.h"

namespace {

// Explains the camera in a popup. Then, whenever the player waits five seconds, a hand shows where to focus, or the shutter.
class TerraceSelfieTutorial : public TutorialBase {
    enum Step { Popup = 1, PopupLeaving, Blurred, FocusHand, Sharp, ShutterHand };
    static constexpr int timerTag = 1;

    Node* popup() const { return getTutorialElement("popup_window"); }

    // Focused before the popup has come, the picture would never be seen to turn sharp.
    void onTutorialStart() override { swallowTouches(getTutorialElement("lock_layer")); }

    void onTutorialStepStart(int step) override {
        switch (step) {
        case Popup: return showPopup();
        case PopupLeaving:
            releaseTouches(popup());
            return fadeOut(popup(), 0.25f, [this] { if (getCurrentStep() == PopupLeaving) showNextStep(); });
        case FocusHand:
            focusHandShown_ = true;
            return showTouchAnim("hand_anim_layer", 0.2f);
        case ShutterHand:
            shutterHandShown_ = true;
            return showTouchAnim("hand_anim_btn", 0.2f);
        default: return runAfter(5, [this, step] { showStep(step + 1); }, timerTag);
        }
    }

    void showPopup() {
        const auto onTap = [this](const engine::Touch&) {
            if (getCurrentStep() != Popup) return;
            sendMetric(1);
            showNextStep();
        };
        moveElement("spotlight", getMainGui().getBtnCameraWorldPos(), {"hand_anim_btn"});
        swallowTouches(getTutorialElement("lock_layer"), onTap);
        swallowTouches(popup(), onTap);
        fadeIn(popup(), 0.25f);
        runAfter(0.25f, [this] { releaseTouches(getTutorialElement("lock_layer")); });
    }

    static bool isMainLayer(const BlurNode* blur) {
        const Node* picture = blur && blur->getTarget() ? blur->getTarget()->getChildByName("img") : nullptr;
        return picture && picture->getCustomID() == "MAIN";
    }

    void onUnblurFinished(BlurNode* blur) override {
        if (!isMainLayer(blur) || getCurrentStep() < PopupLeaving || getCurrentStep() > FocusHand) return;
        if (getCurrentStep() == FocusHand && !std::exchange(focusReported_, true)) sendMetric(2);
        switchTo(Sharp, "hand_anim_layer");
    }

    void onBlurStarted(BlurNode* blur) override {
        if (isMainLayer(blur) && getCurrentStep() >= Sharp) switchTo(Blurred, "hand_anim_btn");
    }

    void switchTo(Step step, const std::string& leavingHand) {
        cancel(timerTag);
        hideTouchAnim(leavingHand);
        showStep(step);
    }

    void onBtnCameraClickedSuccessful() override {
        if (shutterHandShown_ || !focusHandShown_) sendMetric(shutterHandShown_ ? 3 : 0);
        hideTouchAnim("hand_anim_btn");
        finishTutorial();
    }

    bool focusReported_ = false, focusHandShown_ = false, shutterHandShown_ = false;
};

const TutorialClass<TerraceSelfieTutorial> selfieClass{"TERRACE_SELFIE"};

} // namespace
