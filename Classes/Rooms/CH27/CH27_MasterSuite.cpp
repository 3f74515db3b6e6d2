#include "Classes/Locations/House/LC_MasterSuite.h"
#include "Classes/Sessions/Scripts/Room.h"

// Zivuz is given the stick: alone where he is told first, and in Zod's presence otherwise.
class CH27_MasterSuite : public LC_MasterSuite {
    static constexpr Flag alone{"LOGIC_A"}, withZod{"LOGIC_B"}, zivuzGone{"ZIVUZ_TO_VOID"};

    void onLCLogicOpened() override {
        if (after("BB_27_02@END") && once(alone)) placeHere("CHAR_ZIVUZ");
        if (after("BB_27_06@END") && once(withZod)) {
            placeHere("CHAR_ZIVUZ", "State2");
            placeHere("CHAR_ZOD");
        }
        updateCharsIdleStates();
        continueStory();
    }

    void updateCharsIdleStates() {
        if (alone) {
            loop("CHAR_ZIVUZ", {{before("DLG_CH27_D02@END"), "idle_1"},
                                {before("GREEN_USB_NEW@USED"), "idle_3"},
                                {before("DLG_CH27_D03@END"), "idle_4"},
                                {!zivuzGone, "idle_5"}});
        } else if (withZod) {
            loop("CHAR_ZIVUZ", {{between("DLG_CH27_D07@END", "GREEN_USB_NEW@USED"), "idle_2"},
                                {between("GREEN_USB_NEW@USED", "DLG_CH27_D08@END"), "idle_3"},
                                {true, "idle_1"}});
            loop("CHAR_ZOD", "idle_1");
        }
    }

    void updateSceneDynamicState() override {
        if (alone) {
            if (before("DLG_CH27_D02@END")) return runStoryDialog("DLG_CH27_D02");
            if (between("GREEN_USB_NEW@USED", "DLG_CH27_D03@END")) return runStoryDialog("DLG_CH27_D03");
        } else if (withZod) {
            if (before("DLG_CH27_D07@END")) return runStoryDialog("DLG_CH27_D07");
            if (between("GREEN_USB_NEW@USED", "DLG_CH27_D08@END")) return runStoryDialog("DLG_CH27_D08");
            if (between("DLG_CH27_D08@END", "BB_27_07@END")) return showStoryBBT("BB_27_07");
        }
    }

    // --- The two men and the stick

    void onQVCharSATouched(Name character, Name) override {
        if (character == "CHAR_ZOD") chat({{after("DLG_CH27_D08@END"), "DLG_CH27_IDLE_ZOD_01_1"}, {after("DLG_CH27_D07@END"), "DLG_CH27_IDLE_ZOD_02"}});
        if (character != "CHAR_ZIVUZ") return;
        if (alone)
            chat({{between("DLG_CH27_D02@END", "GREEN_USB_NEW@USED"), "DLG_CH27_IDLE_ZIVUZ_01"},
                  {between("DLG_CH27_D03@END", "BB_27_06@END"), "DLG_CH27_IDLE_ZIVUZ_03"}});
        else chat({{after("DLG_CH27_D08@END"), "DLG_CH27_IDLE_ZIVUZ_02_1"}, {after("DLG_CH27_D07@END"), "DLG_CH27_IDLE_ZIVUZ_01"}});
    }

    void onInvItemConsumed(Name item) override {
        if (item != "GREEN_USB_NEW") return;
        disable("cr_green_usb_new_consumer", "cr_green_usb_new_con_2");
        if (alone) {
            play("CHAR_ZIVUZ", "action_3").thenLoop("idle_4").then([this] { watchVideo(); });
        } else {
            play("CHAR_ZIVUZ", "action_2").thenLoop("idle_3");
            continueStory();
        }
    }

    void watchVideo() { act("CHAR_ZIVUZ", "delay").locked().hudLocked().then([this] { continueStory(); }); }

    // --- Dialogs and leaving

    void onDialogSpeechMarkTriggered(Name dialog, Name mark) override {
        if (dialog == "DLG_CH27_D02" && mark == "ZIVUZ_TURNS") play("CHAR_ZIVUZ", "action_1").thenLoop("idle_2");
        if (dialog == "DLG_CH27_D03" && mark == "ZIVUZ_TURNS_2") play("CHAR_ZIVUZ", "action_4").thenLoop("idle_5");
        if (dialog == "DLG_CH27_D08" && mark == "ZIVUZ_TURNS_3") play("CHAR_ZIVUZ", "action_3").thenLoop("idle_1");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH27_D02") {
            enable("cr_green_usb_new_consumer");
            play("CHAR_ZIVUZ", "action_2").thenLoop("idle_3");
        } else if (dialog == "DLG_CH27_D07") {
            enable("cr_green_usb_new_con_2");
            play("CHAR_ZIVUZ", "action_1").thenLoop("idle_2");
        } else if (dialog == "DLG_CH27_D08") {
            continueStory();
        }
    }

    void onLeaveCurrentScene(Name) override {
        if (after("DLG_CH27_D03@END") && once(zivuzGone)) removeCharFromCurrentScene("CHAR_ZIVUZ");
    }
};

const SceneLogic<CH27_MasterSuite> ch27MasterSuite{"MASTER_SUITE", {"CH27"}};
