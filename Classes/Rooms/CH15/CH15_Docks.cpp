// Vovir catches Radoz coming back from her dive.

#include "Classes/Locations/Island/LC_Docks.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH15_Docks : public LC_Docks {
    static constexpr Flag vovirPlaced{"CHARS_INIT"};

    static bool hasTalked() { return after("DLG_CH15_D03_1@END") || after("DLG_CH15_D03_2@END"); }

    void onLCLogicOpened() override {
        if (after("CS_PROJ_RAVODAVU_NOTE@END") && once(vovirPlaced)) placeHere("CHAR_VOVIR");
        loop("CHAR_VOVIR", {{hasTalked(), "idle_2"}, {after("CS_PROJ_RAVODAVU_NOTE@END"), "idle_1"}});
        continueStory();
    }

    void updateSceneDynamicState() override {
        if (after("CS_PROJ_RAVODAVU_NOTE@END") && !hasTalked()) return runStoryDialog(after("DLG_CH15_D04@END") ? "DLG_CH15_D03_1" : "DLG_CH15_D03_2");
        if (between("DLG_CH15_D03_1@END", "BB_15_12@END")) return showStoryBBT("BB_15_12");
    }

    void onQVCharSATouched(Name character, Name) override {
        if (character == "CHAR_VOVIR" && hasTalked()) runIdleDialog("DLG_CH15_IDLE_VOVIR_01");
    }

    void onDialogCompleted(Name dialog) override {
        if (!isOneOf(dialog, {"DLG_CH15_D03_1", "DLG_CH15_D03_2"})) return;
        play("CHAR_VOVIR", "action_1").thenLoop("idle_2");
        continueStory();
    }
};

const SceneLogic<CH15_Docks> ch15Docks{"DOCKS", {"CH15"}};
