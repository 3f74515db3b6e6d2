#include "Classes/Achievements/Collectibles/CollectiblesManager.h"
#include "Classes/Gui/GuiManager.h"
#include "Classes/Inventory/InventorySystem.h"
#include "Classes/Profile/PlayerProfile.h"
#include "Classes/Tutorials/TutorialBase.h"

namespace {

// Points at the button that tracks a collection.
class CollectiblesTrackTutorial : public TutorialBase {
    void onTutorialStepStart(int step) override {
        if (step == 1) {
            // It may have had to wait for other windows. The next room welcomes the player again.
            if (GuiManager::getInstance().checkWindowState("WND_COLLECTIBLES", WS_CLOSED)) return interruptTutorial();
            lockAllInteractions();
            return runAfter(0.1f, [this] { showNextStep(); });
        }
        setShown(getTutorialElement("spotlight"), false);
        runAfter(0.4f, [this] { setupTutorialNodes(); }); // when the window has come to rest
    }

    void setupTutorialNodes() {
        for (const char* element : {"spotlight", "hand_anim"}) moveElement(element, getGuiManager().getCollectibleWndTrackBtnWorldPosition());
        setShown(getTutorialElement("spotlight"), true);
        playTrack(getTutorialElement("hand_anim"), "show");
    }

    void onWindowOpened(const std::string& windowID) override {
        if (windowID == "WND_PAUSE") getGuiManager().lockPauseWndButtons();
    }

    void onTrackBtnOnCollectiblesWndPresssed() override {
        setShown(getTutorialElement("hand_anim"), false);
        getGuiManager().unlockPauseWndButtons();
        finishTutorial();
    }
};

// Three popups on how hints lead to collectibles, told apart by the id's last character; the first has two pages.
// Each ends with a press of the hint button, which gives no hint meanwhile.
class CollectiblesHintsTutorial : public TutorialBase {
    static constexpr int pageTag = 0;
    static constexpr char secondPageKey[] = "SECOND_POPUP_SHOWN";

    bool hasTwoPages() const { return getID() == "COLLECTIBLES_X1"; }
    bool isRepeated() const { return hasTwoPages() && PlayerProfile::getInstance().getSessionBool(secondPageKey, false); }
    Node* popup() const { return getTutorialElement(std::string("exp_hint_tutor_") + getID().back()); }

    // At once, or a window that is due would open beneath it.
    void onTutorialStart() override { getMainGui().addInfoBadgeLock("TUTORIAL"); }

    void onTutorialStepStart(int step) override {
        if (step == 1) {
            lockAllInteractions();
            return runAfter(getFirstPause(), [this] { isRepeated() ? showStep(3) : showNextStep(); });
        }
        if (step == 3) switchPopupLabels();
        if (step == 2 || !hasTwoPages() || isRepeated()) showPopup();
        if (step == 2 && hasTwoPages()) {
            swallowTouches(popup(), [this](const engine::Touch&) { turnPage(); });
            return runAfter(getFloatParam("delay_for_second_popup"), [this] { turnPage(); }, pageTag);
        }
        if (hasTwoPages()) PlayerProfile::getInstance().setSessionBool(secondPageKey, true);
        setHintButtonFakeActive();
    }

    // What the player has just set off must have played.
    float getFirstPause() const {
        const struct {
            const char* id;
            int state;
            const char* param;
        } pauses[] = {{"COLLECTIBLES_X1", 2, "delay_for_task_visualization"}, {"COLLECTIBLES_X2", 6, "delay_for_perimetr_hint_anim"},
                      {"COLLECTIBLES_X3", 9, "delay_for_x2_hint_anim"}};
        for (const auto& pause : pauses)
            if (getID() == pause.id && CollectiblesManager::getInstance().getHintsTutorialState() == pause.state) return getFloatParam(pause.param);
        return 0.2f;
    }

    void showPopup() {
        if (popup()) popup()->setOpacity(0);
        setShown(popup(), true);
        playTrack(popup(), "show");
    }

    void turnPage() {
        cancel(pageTag);
        releaseTouches(popup());
        showNextStep();
    }

    void switchPopupLabels() {
        if (!popup()) return;
        setShown(popup()->getChildByName("lbl"), false);
        setShown(popup()->getChildByName("lbl2"), true);
    }

    void setHintButtonFakeActive() {
        InventorySystem::getInstance().setHintTutorialEnabled(true); // the button may be reloading
        CollectiblesManager::getInstance().setGeneratingHintAvailable(false);
        getMainGui().setGuiElelmentLocked(MGE_BTN_HINT, false);
    }

    // The lesson begins with its room, whose HUD comes only now, with every button free.
    void onMainGuiViewSwitchingEnded(eMainGuiViewState, eMainGuiViewState) override {
        getMainGui().setAllGuiElementsLocked(true);
        if (getCurrentStep() > (hasTwoPages() ? 2 : 1)) getMainGui().setGuiElelmentLocked(MGE_BTN_HINT, false);
    }

    void onHintButtonPressed() override {
        playTrack(popup(), "hide");
        finishTutorial();
    }

    void onCleanup() override {
        InventorySystem::getInstance().setHintTutorialEnabled(false);
        CollectiblesManager::getInstance().setGeneratingHintAvailable(true);
    }
    bool handleBackButtonReleaseEvent() override { return getCurrentStep() > 1; }
};

const TutorialClass<CollectiblesTrackTutorial> trackClass{"COLLECTIBLES_TRACK"};
const TutorialClass<CollectiblesHintsTutorial> hintsClass{"COLLECTIBLES_X*"};

} // namespace
