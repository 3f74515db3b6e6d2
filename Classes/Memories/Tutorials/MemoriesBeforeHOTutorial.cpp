#include "Classes/Director/GameDirector.h"
#include "Classes/Gui/BaseWindow.h"
#include "Classes/Gui/GuiManager.h"
#include "Classes/Gui/MainGuiTypes.h"
#include "Classes/Gui/NodeHelper.h"
#include "Classes/Tutorials/TutorialBase.h"

namespace {

// From the pause menu to the memories, to the acts of the first, and on to the map.
class MemoriesBeforeHOTutorial : public TutorialBase {
    // From the store, the tab has been tapped already.
    int getStartStepNum() override {
        const GuiManager& windows = GuiManager::getInstance();
        return windows.checkWindowState("WND_MEMORIES_MENU", WS_CLOSING) || windows.checkWindowState("WND_MEMORIES_MENU", WS_CLOSED) ? 1 : 2;
    }

    void onBeforeTutorialStepStart(int step) override {
        if (step == 2) setBackgroundTouchEnable(false);
    }

    void onTutorialStart() override {
        // It may have had to wait for other windows until the menu has gone, whose next opening begins it again.
        const GuiManager& windows = GuiManager::getInstance();
        if (windows.checkWindowState("WND_PAUSE", WS_CLOSING) || windows.checkWindowState("WND_PAUSE", WS_CLOSED)) return interruptTutorial();
        lockAllInteractions();
        getGuiManager().lockPauseWndButtons();
        pointAtTab();
    }

    // On a wide screen the lesson's view puts them there. Here the spotlight begins where the tab does.
    void pointAtTab() {
        const BaseWindow* pause = GameDirector::getInstance().getAdaptiveScreenRatio() ? nullptr : GuiManager::getInstance().findWindow("WND_PAUSE");
        const Node* tab = pause ? pause->findPart("btn_memories_menu") : nullptr;
        Node *spotlight = getTutorialElement("spotlight_mem_menu"), *hand = getTutorialElement("hand_anim_mem_menu");
        if (!tab || !spotlight) return;
        const Vec2 edge = getTutorialLayer()->convertToNodeSpace(tab->convertToWorldSpace({0, tab->getContentSize().height / 2}));
        spotlight->setAnchorPoint({0, tab->getAnchorPoint().y});
        spotlight->setPosition(edge);
        if (!hand) return;
        hand->setAnchorPoint({0.5f, 0.5f});
        hand->setPosition(edge + Vec2(spotlight->getContentSize().width / 2, 0));
    }

    void onTutorialStepStart(int step) override {
        if (step != 3) return;
        runAfter(getFloatParam("lbl_cont_show_delay", 2), [this] {
            setBackgroundTouchEnable(true);
            Node* label = NodeHelper::getChild("lbl_cont", getTutorialElement("tutor_mem_before_ho_2"));
            setShown(label, true);
            playTrack(label, "show");
        });
    }

    void onWindowStartOpen(const std::string& windowID) override {
        if (windowID == "WND_MEMORIES_MENU" && getCurrentStep() == 1) showNextStep();
    }

    // The back key has closed the menu under it. It begins again with the next visit.
    void onWindowStartClose(const std::string& windowID) override {
        if (windowID == "WND_PAUSE") interruptTutorial();
    }

    void onMainGuiViewSwitchingEnded(eMainGuiViewState current, eMainGuiViewState) override {
        if (current == MGVS_MEMORIES_MENU) getMainGui().setAllGuiElementsLocked(true);
    }

    void onPlayerAction() override {
        if (getCurrentStep() == 2) showNextStep();
    }

    void onTutorialLayerTouchEnded(engine::Touch*, engine::Event*) override {
        if (getCurrentStep() != 3) return;
        setBackgroundTouchEnable(false);
        showNextStep();
    }

    void onSceneCurtainFadeInStart(const std::string& id) override {
        if (id != "OPEN_MEM_MAP") return;
        unlockAllInteractions();
        getGuiManager().unlockPauseWndButtons();
        finishTutorial();
    }

    bool handleBackButtonReleaseEvent() override { return false; }
};

const TutorialClass<MemoriesBeforeHOTutorial> beforeHOClass{"MEMORIES_BEFORE_HO"};

} // namespace
