#include "Classes/Locations/Island/LC_Ruins.h"
#include "Classes/Sessions/Scripts/Room.h"

// Whoever ran from the lighthouse has been digging in the ruins, for an antique box.
class CH32_Ruins : public LC_Ruins {
    void onLCLogicOpened() override {
        if (between("DLG_CH32_D11@END", "DLG_CH32_D14@END") && !isHere("CHAR_ZIVUZ")) placeHere("CHAR_ZIVUZ");
        if (after("HO_RUINS@TPL_4@COMPLETE")) closeErrand("HO_RUINS", "cr_ho_ruins");
        updateCharsIdleStates();
        continueStory();
    }

    void updateCharsIdleStates() {
        loop("CHAR_ZIVUZ", {{after("DLG_CH32_D14@END"), "idle_5"},
                            {after("ANTIQUE_BOX@USED"), "idle_4"},
                            {after("DLG_CH32_D13@END"), "idle_3"},
                            {after("HO_RUINS@TPL_4@COMPLETE"), "idle_2"},
                            {true, "idle_1"}});
    }

    void updateSceneDynamicState() override {
        if (between("DLG_CH32_D11@END", "DLG_CH32_D12@END")) return runStoryDialog("DLG_CH32_D12");
        if (between("ANTIQUE_BOX@TAKEN", "BB_32_05@END")) return showStoryBBT("BB_32_05");
        if (between("BB_32_05@END", "DLG_CH32_D13@END")) return runStoryDialog("DLG_CH32_D13");
        if (between("ANTIQUE_BOX@USED", "DLG_CH32_D14@END")) return runStoryDialog("DLG_CH32_D14");
    }

    void zivuzMoves(Name action) {
        play("CHAR_ZIVUZ", action).then([this] { updateCharsIdleStates(); });
    }

    void onQVCharSATouched(Name character, Name) override {
        if (character != "CHAR_ZIVUZ") return;
        chat({{after("DLG_CH32_D14@END"), "DLG_CH32_IDLE_ZIVUZ_08"},
              {after("DLG_CH32_D13@END"), "DLG_CH32_IDLE_ZIVUZ_10"},
              {after("DLG_CH32_D12@END"), "DLG_CH32_IDLE_ZIVUZ_13"}});
    }

    void onIBItemAdded(Name item) override {
        LC_Ruins::onIBItemAdded(item);
        if (item == "ANTIQUE_BOX") continueStory();
    }

    void onInvItemConsumed(Name item) override {
        if (item != "ANTIQUE_BOX") return;
        zivuzMoves("action_4");
        disable("cr_box_consumer");
        continueStory();
    }

    void onDialogSpeechMarkTriggered(Name dialog, Name mark) override {
        if (dialog == "DLG_CH32_D12" && mark == "CH32_RUB_S2") play("CHAR_ZIVUZ", "action_1").thenLoop("idle_2");
        if (dialog == "DLG_CH32_D14" && mark == "POSE_1") play("CHAR_ZIVUZ", "action_5").thenLoop("idle_5");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH32_D12") {
            zivuzMoves("action_2");
            openErrand("HO_RUINS", "cr_ho_ruins");
        }
        if (dialog != "DLG_CH32_D13") return;
        zivuzMoves("action_3");
        enable("cr_box_consumer");
    }

    void onBlackBarFinish(Name text) override {
        LC_Ruins::onBlackBarFinish(text);
        if (text == "BB_32_05") continueStory();
    }

    void onLeaveCurrentScene(Name) override {
        if (after("DLG_CH32_D14@END")) removeCharFromCurrentScene("CHAR_ZIVUZ");
    }
};

const SceneLogic<CH32_Ruins> ch32Ruins{"RUINS", {"CH32"}};
