// Radoz restarts the air at the wall panel. Later she and Zivuz lay out the plans of the ducts, and he gives her the door's code.

#include "Classes/Data/ValueFields.h"
#include "Classes/Locations/House/LC_CreativeHub.h"
#include "Classes/Rooms/CH18/Dizziness.h"
#include "Classes/Sessions/GameContainer.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH37_CreativeHub : public LC_CreativeHub {
    enum class eCUAirPanelState { Shut = 0, KeyFound = 1, Unlocking = 3, Charging = 4, Ready = 5, Switched = 9 };
    using enum eCUAirPanelState;

    static constexpr Saved<eCUAirPanelState> airPanel{"CU_AIR_PANEL_STATE"};
    static constexpr Flag zivuzPlaced{"ZIVUZ_INIT"}, codeTaken{"ZIVUZ_TOUCHED"}, dizzinessOver{"HEAD_DIZZ_ON"};
    static constexpr const char* timer = "air_panel_timer";

    float timerElapsed_ = 0;
    bool redBulbLit_ = false;

    float secondsOf(Name parameter) const { return numberOf(getSessionParam(parameter)); }

    void onLCLogicOpened() override {
        if (after("DLG_CH37_D07@END") && once(zivuzPlaced)) placeHere("CHAR_ZIVUZ");
        if (after("HO_CREATIVE_HUB@TPL_4@COMPLETE") && isEnabled("cr_ho_creative_hub")) {
            closeErrand("HO_CREATIVE_HUB", "cr_ho_creative_hub");
            disable("cr_cu_air_panel");
        }
        if (after("MG_VENT_MAPS@END")) disable("cr_mg_vent_maps");
        if (between("BB_37_08@END", "BB_37_04@START")) lockScene("HALLWAY");
        updateSceneStaticState();
        updateCharIdleStates();
        continueStory();
    }

    void updateSceneStaticState() {
        const bool isOpen = airPanel == Charging || airPanel == Ready;
        setShown("panel_door_shield", !isOpen);
        setShown("panel_opened", isOpen);
        setShown("red_bulb", airPanel < Ready);
        setShown("green_bulb", airPanel >= Ready);

        if (before("VENT_BLUEPRINTS@USED")) return hide("mg_map", "mg_map2", "mg_map3", "mg_print", "mg_print2");
        act("mg_map", "show_fast");
        for (const char* joined : {"mg_map2", "mg_map3"}) setShown(joined, after("MG_VENT_MAPS@END"));
        for (const char* loose : {"mg_print", "mg_print2"}) {
            setShown(loose, before("MG_VENT_MAPS@END"));
            if (Node* sheet = nodeOf(loose)) sheet->setOpacity(255);
        }
    }

    void updateSceneDynamicState() override {
        if (between("DLG_CH37_D05@END", "BB_37_08@END")) return showStoryBBT("BB_37_08");
        if (between("PANEL_KEY@TAKEN", "BB_37_01@END")) return showStoryBBT("BB_37_01");
        if (after("BB_37_01@END") && !dizzinessOver) return swoon();
        if (dizzinessOver && before("BB_37_02@END")) return showStoryBBT("BB_37_02");
        if (airPanel == Switched && before("BB_37_04@END")) return showStoryBBT("BB_37_04");
        if (between("DLG_CH37_D07@END", "DLG_CH37_D08@END")) return runStoryDialog("DLG_CH37_D08");
        if (between("MG_VENT_MAPS@END", "BB_37_09@END")) return showStoryBBT("BB_37_09");
        if (between("BB_37_09@END", "CAMERA@VENT_BLUEPRINTS@END")) return runCameraWithTemplate("VENT_BLUEPRINTS");
        if (between("CAMERA@VENT_BLUEPRINTS@END", "DLG_CH37_D09@END")) return runStoryDialog("DLG_CH37_D09");
        if (between("PANEL_CODE@TAKEN", "DLG_CH37_D10@END")) return runStoryDialog("DLG_CH37_D10");
    }

    void swoon() {
        if (isBeingLeft() || nodeOf("a_dizziness")) return;
        if (hud()) hud()->cancelInventoryItemDragging();
        const auto comeRound = [this] {
            dizzinessOver.set();
            continueStory();
        };
        if (!headDizziness(*this, comeRound, "CH37")) comeRound();
    }

    // --- Zivuz

    void updateCharIdleStates() {
        if (between("DLG_CH37_D07@END", "MG_VENT_MAPS@END")) {
            setCharState("CHAR_ZIVUZ", "State1");
            loop("CHAR_ZIVUZ", "idle");
        } else if (between("MG_VENT_MAPS@END", "DLG_CH37_D10@END")) {
            setCharState("CHAR_ZIVUZ", "State2");
            loop("CHAR_ZIVUZ", after("DLG_CH37_D09@END") && !codeTaken ? "idle_2" : "idle_1");
        }
    }

    void onQVCharSATouched(Name character, Name) override {
        if (character != "CHAR_ZIVUZ") return;
        chat({{between("DLG_CH37_D08@END", "VENT_BLUEPRINTS@USED"), "DLG_CH37_IDLE_ZIVUZ_07"},
              {between("VENT_BLUEPRINTS@USED", "MG_VENT_MAPS@END"), "DLG_CH37_IDLE_ZIVUZ_11"},
              {after("DLG_CH37_D10@END"), "DLG_CH37_IDLE_ZIVUZ_08"}});
    }

    // --- Taps and items

    void onCatcherClickUp(Name catcher) override {
        LC_CreativeHub::onCatcherClickUp(catcher);
        if (catcher != "cr_zivuz") return;
        disable(catcher);
        codeTaken.set();
        receive("PANEL_CODE");
        lockTouches();
        lockMainGui();
        runAfter(secondsOf("delay_before_panel_code_popup"), [this] {
            checkReceivedItems();
            unlockTouches();
            unlockMainGui();
        });
        play("CHAR_ZIVUZ", "action_2").thenLoop("idle_1");
    }

    void onSceneTeleportDisabledClick(QVSceneTeleport* teleport) override {
        if (teleport && teleport->checkTeleportSceneID("HALLWAY")) showIdleBBT("BB_37_16");
    }

    void onIBItemAdded(Name item) override {
        LC_CreativeHub::onIBItemAdded(item);
        if (item == "PANEL_KEY") airPanel.set(KeyFound);
        if (item == "PANEL_KEY" || item == "PANEL_CODE") continueStory();
    }

    void onInvItemConsumed(Name item) override {
        if (item == "PANEL_KEY") {
            airPanel.set(Unlocking);
            openCloseupFrom("cu_air_panel", "cr_air_panel_item");
        }
        if (item != "VENT_BLUEPRINTS") return;
        disable("cr_table_item");
        openErrand("MG_VENT_MAPS", "cr_mg_vent_maps");
        act("mg_map", "show").locked().hudLocked().then([this] {
            if (payForPuzzle("MG_VENT_MAPS")) teleportToScene("MG_VENT_MAPS", "DEFAULT");
        });
    }

    // --- The air panel

    static Thing panel() { return cu("anim_clip/anim_air_panel"); }

    void onCloseupBeforeOpened(Name) override { updateCUAirPanel(); }

    void updateCUAirPanel() {
        setEnabled(cu("cr_all_closeup"), airPanel != Switched);
        setEnabled(cu("cr_switcher"), airPanel == Ready);
        show(panel(), cu("indicator"), cu("indicator_new"), cu("indicator_new_2"));
        setShown(cu("red_bulb"), airPanel < Ready);
        setShown(cu("green_bulb"), airPanel >= Ready);

        if (airPanel == Unlocking) return unlockPanel();
        if (airPanel != Switched) loop(panel(), airPanel < Unlocking ? "idle_1" : "idle_2");
        if (airPanel == KeyFound) enable(cu("cr_all_closeup_item"));
        if (airPanel == Ready) act(cu("green_bulb"), "show");
        if (airPanel != Charging) return;
        if (!redBulbLit_) act(cu("red_bulb"), "show");
        after("BB_37_03@END") ? runTimer() : showStoryBBT("BB_37_03");
    }

    void unlockPanel() {
        airPanel.set(Charging);
        disable(cu("cr_all_closeup_item"), "cr_air_panel_item");
        act(cu("red_bulb"), "show");
        redBulbLit_ = true;
        play(panel(), "action_1").locked().hudLocked().then([this] {
            updateSceneStaticState();
            updateCUAirPanel();
        });
    }

    // It goes on from where the closing of the close-up stopped it. There is never more than one.
    void runTimer() {
        stopTimer();
        getContainer()->getContainerNode()->schedule(timer, [this, duration = secondsOf("timer_delay")](float seconds) {
            timerElapsed_ += seconds;
            if (timerElapsed_ >= duration) onTimerEnded();
        });
    }

    void stopTimer() { getContainer()->getContainerNode()->unschedule(timer); }

    void onTimerEnded() {
        stopTimer();
        airPanel.set(Ready);
        updateCUAirPanel();
        updateSceneStaticState();
    }

    void onCloseupInvItemConsumed(Name closeup, Name item) override {
        if (closeup == "cu_air_panel" && item == "PANEL_KEY") unlockPanel();
    }

    void onCloseupCatcherClickUp(Name, Name catcher) override {
        if (catcher == "cr_switcher") return throwSwitch();
        if (catcher != "cr_all_closeup") return;
        if (before("BB_37_02@END") && before("PANEL_KEY@TAKEN")) return showIdleBBT("BB_37_15");
        if (holds("PANEL_KEY")) {
            showIdleBBT("BB_37_10");
            play(panel(), "action_shake").locked().then([this] { updateCUAirPanel(); });
        } else if (airPanel == Ready || airPanel == Charging) {
            showIdleBBT(airPanel == Ready ? "BB_37_12" : "BB_37_11");
        }
    }

    void throwSwitch() {
        airPanel.set(Switched);
        disable("cr_cu_air_panel", cu("cr_switcher"), cu("cr_all_closeup"));
        play(panel(), "action_2").locked().hudLocked().thenLoop("idle_3").then([this] { lightIndicators(); });
    }

    void lightIndicators() {
        stop(cu("green_bulb"), "show");
        act(cu("indicator_new"), "show").locked().hudLocked().then([this] {
            act(cu("indicator_new_2"), "show").locked().hudLocked().then([this] { closeCU(); });
        });
    }

    void onCloseupBeforeClosed(Name closeup) override {
        if (closeup == "cu_air_panel" && airPanel == Switched) updateSceneStaticState();
    }

    void onCloseupClosed(Name closeup) override {
        if (closeup != "cu_air_panel") return;
        if (airPanel == Switched) return continueStory();
        stopTimer();
        redBulbLit_ = false;
    }

    // --- Dialogs, texts and leaving

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH37_D08") enable("cr_table_item");
        if (dialog != "DLG_CH37_D09") return;
        play("CHAR_ZIVUZ", "action_1").thenLoop("idle_2");
        enable("cr_zivuz");
    }

    void onBlackBarStart(Name text) override {
        if (text == "BB_37_04") unlockScene("HALLWAY");
    }

    void onBlackBarFinish(Name text) override {
        if (text == "BB_37_08") {
            enable("cr_cu_air_panel");
            openErrand("HO_CREATIVE_HUB", "cr_ho_creative_hub");
            lockScene("HALLWAY");
        }
        if (text == "BB_37_02") enable("cr_cu_air_panel", "cr_air_panel_item");
        if (text == "BB_37_03" && airPanel == Charging) runTimer();
        if (text == "BB_37_01" || text == "BB_37_09") continueStory();
    }

    void onCameraTemplateFinish(Name photo) override {
        if (photo == "VENT_BLUEPRINTS") continueStory();
    }

    void onLeaveCurrentScene(Name) override {
        if (after("DLG_CH37_D10@END")) removeCharFromCurrentScene("CHAR_ZIVUZ");
    }
};

const SceneLogic<CH37_CreativeHub> ch37CreativeHub{"CREATIVE_HUB", {"CH37"}};
