// Diruzo waylays Radoz for news of the patient.

#include "Classes/Locations/House/LC_Foyer.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH5_Foyer : public LC_Foyer {
    static constexpr Flag diruzoPlaced{"START_STATE_INITED"}, diruzoGone{"DIRUZO_CAME_OUT"};

    void onLCLogicOpened() override {
        if (after("CS_ZIVUZ_SECRET@END") && once(diruzoPlaced)) placeHere("CHAR_DIRUZO");
        if (after("DLG_CH5_D16@END") && once(diruzoGone)) dismiss("CHAR_DIRUZO", "State1");
        if (between("DLG_CH5_D12@START", "DLG_CH5_D16@END")) loop("CHAR_DIRUZO", "idle_1");
        continueStory();
    }

    void updateSceneDynamicState() override {
        if (between("DLG_CH5_D12@END", "BB_5_12@END")) return showStoryBBT("BB_5_12");
        if (diruzoPlaced && before("DLG_CH5_D12@END")) return runStoryDialog("DLG_CH5_D12");
    }

    void onQVCharSATouched(Name character, Name) override {
        if (character == "CHAR_DIRUZO" && after("DLG_CH5_D12@END")) runIdleDialog("DLG_CH5_IDLE_DIRUZO_01");
    }

    void onDialogStarts(Name dialog) override {
        if (dialog == "DLG_CH5_D12") play("CHAR_DIRUZO", "action_1").thenLoop("idle_2");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog != "DLG_CH5_D12") return;
        play("CHAR_DIRUZO", "action_2").thenLoop("idle_1");
        continueStory();
    }
};

const SceneLogic<CH5_Foyer> ch5Foyer{"FOYER", {"CH5"}};
