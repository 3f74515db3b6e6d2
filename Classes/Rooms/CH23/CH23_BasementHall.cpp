// Zivuz looks at the cut page. Later Zod is here, and hungry.

#include "Classes/Locations/House/LC_BasementHall.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH23_BasementHall : public LC_BasementHall {
    static bool isZodCured() { return after("CHOICE_ZOD@CHOICE"); }
    static bool isDiruzoCured() { return after("CHOICE_DIRUZO@CHOICE"); }
    static bool hasZodAsked() { return after("DLG_CH23_06J@END") || after("DLG_CH23_06M@END"); }

    void onLCLogicOpened() override {
        if (between("DLG_CH22_14@END", "DLG_CH23_01@END")) placeHere("CHAR_ZIVUZ");
        if (between("DLG_CH23_05@END", "BB_23_06@END")) placeHere("CHAR_ZOD");
        if (between("BB_23_06@END", "PROTEIN_BAR@USED")) enable("cr_protein_bar_consumer");
        updateCharIdleStates();
        continueStory();
    }

    void updateCharIdleStates() {
        loop("CHAR_ZIVUZ",
             {{after("DLG_CH23_02@END"), "idle_4"}, {after("NEWSPAPER_NEW@USED"), "idle_3"}, {after("DLG_CH23_01@END"), "idle_2"}, {true, "idle_1"}});
        loop("CHAR_ZOD", {{between("BB_23_06@END", "PROTEIN_BAR@USED"), "idle_3"},
                          {isZodCured(), after("PROTEIN_BAR@USED") ? "idle_4" : "idle_1"},
                          {isDiruzoCured(), "idle_2"}});
    }

    void updateSceneDynamicState() override {
        if (between("NEWSPAPER_NEW@USED", "DLG_CH23_02@END")) return runStoryDialog("DLG_CH23_02");
        if (after("DLG_CH23_05@END") && !hasZodAsked()) return hearZod();
        if (between("PROTEIN_BAR@USED", "DLG_CH23_09@END")) return runStoryDialog("DLG_CH23_09");
        if (between("DLG_CH23_09@END", "BB_23_08@END")) return showStoryBBT("BB_23_08");
    }

    void hearZod() {
        if (isZodCured()) return runStoryDialog("DLG_CH23_06J");
        if (isDiruzoCured()) return runStoryDialog("DLG_CH23_06M");
    }

    // --- Characters and items

    void onQVCharSATouched(Name character, Name) override {
        if (character == "CHAR_ZOD")
            chat({{after("DLG_CH23_09@END"), "DLG_CH23_IDLE_ZOD_03"}, {after("BB_23_06@END"), "DLG_CH23_IDLE_ZOD_02"}, {hasZodAsked(), "DLG_CH23_IDLE_ZOD_01"}});
        if (character != "CHAR_ZIVUZ") return;
        if (between("DLG_CH22_14@END", "DLG_CH23_01@END")) return runStoryDialog("DLG_CH23_01");
        chat({{after("DLG_CH23_02@END"), "DLG_CH23_IDLE_ZIVUZ_02"}, {after("DLG_CH23_01@END"), "DLG_CH23_IDLE_ZIVUZ_01"}});
    }

    void onInvItemConsumed(Name item) override {
        if (item == "NEWSPAPER_NEW") {
            disable("cr_newspaper_consumer");
            play("CHAR_ZIVUZ", "action_2").thenLoop("idle_3");
        }
        if (item == "PROTEIN_BAR") {
            disable("cr_protein_bar_consumer");
            play("CHAR_ZOD", isDiruzoCured() ? "action_3_margo" : "action_3").thenLoop(isDiruzoCured() ? "idle_2" : "idle_4");
        }
        continueStory();
    }

    // --- Dialogs, texts and leaving

    void onDialogSpeechMarkTriggered(Name dialog, Name mark) override {
        if (dialog != "DLG_CH23_02") return;
        if (mark == "CH23_SWITCH") play("CHAR_ZIVUZ", "action_3").thenLoop("idle_4");
        if (mark == "CH23_SWITCH_2") play("CHAR_ZIVUZ", "action_4").thenLoop("idle_5");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH23_09") showIdleBBT("BB_23_07");
        if (dialog != "DLG_CH23_01") return;
        enable("cr_newspaper_consumer");
        play("CHAR_ZIVUZ", "action_1").thenLoop("idle_2");
    }

    void onBlackBarFinish(Name text) override {
        if (text == "BB_23_07") continueStory();
    }

    void onLeaveCurrentScene(Name) override {
        if (after("DLG_CH23_02@END")) removeCharFromCurrentScene("CHAR_ZIVUZ");
        if (after("BB_23_08@END")) removeCharFromCurrentScene("CHAR_ZOD");
    }
};

const SceneLogic<CH23_BasementHall> ch23BasementHall{"BASEMENT_HALL", {"CH23"}};
