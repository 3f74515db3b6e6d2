#include "Classes/Locations/House/LC_Foyer.h"
#include "Classes/Sessions/Scripts/Room.h"

// Bird agrees to wear the brooch.
class CH35_Foyer : public LC_Foyer {
    void onLCLogicOpened() override {
        if (between("DLG_CH35_D06@END", "BB_35_02@END") && !isHere("CHAR_BIRD")) placeHere("CHAR_BIRD");
        if (after("BB_35_02@END")) removeCharFromCurrentScene("CHAR_BIRD");
        loop("CHAR_BIRD", {{before("DLG_CH35_D07@END"), "idle_1"},
                           {before("BROOCH_NEW@USED"), "idle_3"},
                           {before("DLG_CH35_D08@END"), "idle_4"},
                           {true, "idle_2"}});
        continueStory();
    }

    void updateSceneDynamicState() override {
        if (between("DLG_CH35_D06@END", "DLG_CH35_D07@END")) return runStoryDialog("DLG_CH35_D07");
        if (between("BROOCH_NEW@USED", "DLG_CH35_D08@END")) return runStoryDialog("DLG_CH35_D08");
        if (between("DLG_CH35_D08@END", "BB_35_01@END")) return showStoryBBT("BB_35_01");
    }

    void onQVCharSATouched(Name character, Name) override {
        if (character != "CHAR_BIRD") return;
        chat({{after("DLG_CH35_D08@END"), "DLG_CH35_IDLE_BIRD_02"}, {after("DLG_CH35_D07@END"), "DLG_CH35_IDLE_BIRD_01"}});
    }

    void onInvItemConsumed(Name item) override {
        if (item != "BROOCH_NEW") return;
        disable("cr_brooch_consumer");
        play("CHAR_BIRD", "action_3").thenLoop("idle_4");
        continueStory();
    }

    void onDialogSpeechMarkTriggered(Name dialog, Name mark) override {
        if (mark != "ON_RADOZ_1") return;
        if (dialog == "DLG_CH35_D07") play("CHAR_BIRD", "action_1").thenLoop("idle_2");
        if (dialog == "DLG_CH35_D08") play("CHAR_BIRD", "action_4").thenLoop("idle_2");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH35_D07") {
            enable("cr_brooch_consumer");
            play("CHAR_BIRD", "action_2").thenLoop("idle_3");
        }
        if (dialog == "DLG_CH35_D08") continueStory();
    }
};

const SceneLogic<CH35_Foyer> ch35Foyer{"FOYER", {"CH35"}};
