// Bird knows where the house's only newspaper is kept.

#include "Classes/Locations/House/LC_Kitchen.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH22_Kitchen : public LC_Kitchen {
    static bool hasBirdCome() { return after("DLG_CH22_12@END") || after("DLG_CH22_13@END"); }

    void onLCLogicOpened() override {
        if (hasBirdCome() && before("DLG_CH22_14@START")) placeHere("CHAR_BIRD");
        else if (after("BB_22_11@END")) removeCharFromCurrentScene("CHAR_BIRD");
        loop("CHAR_BIRD", after("DLG_CH22_14@END") ? "idle_2" : "idle_1");
    }

    void onQVCharSATouched(Name character, Name) override {
        if (character != "CHAR_BIRD") return;
        if (after("DLG_CH22_14@END")) return runIdleDialog("DLG_CH22_IDLE_BIRD_01");
        if (hasBirdCome()) return runStoryDialog("DLG_CH22_14");
    }

    void onDialogStarts(Name dialog) override {
        if (dialog == "DLG_CH22_14") play("CHAR_BIRD", "action_1").thenLoop("idle_2");
    }
};

const SceneLogic<CH22_Kitchen> ch22Kitchen{"KITCHEN", {"CH22"}};
