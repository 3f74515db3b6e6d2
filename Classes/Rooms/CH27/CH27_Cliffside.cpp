#include "Classes/Locations/Island/LC_Cliffside.h"
#include "Classes/Sessions/Scripts/Room.h"

// The Admiral keeps watch outside Kat's suite.
class CH27_Cliffside : public LC_Cliffside {
    static constexpr Flag admiralPlaced{"CHARS_INIT_A"};

    void onLCLogicOpened() override {
        if (after("BB_27_13@END") && once(admiralPlaced)) placeHere("CHAR_ADMIRAL");
        loop("CHAR_ADMIRAL", "idle_1");
        continueStory();
    }

    void updateSceneDynamicState() override {
        if (between("BB_27_13@END", "DLG_CH27_D10@END")) runStoryDialog("DLG_CH27_D10");
    }

    void onQVCharSATouched(Name character, Name) override { chat({{character == "CHAR_ADMIRAL", "DLG_CH27_IDLE_ADMIRAL_01"}}); }

    void onDialogStarts(Name dialog) override {
        if (dialog == "DLG_CH27_D10") play("CHAR_ADMIRAL", "action_1").thenLoop("idle_2");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH27_D10") play("CHAR_ADMIRAL", "action_2").thenLoop("idle_1");
    }
};

const SceneLogic<CH27_Cliffside> ch27Cliffside{"CLIFFSIDE", {"CH27"}};
