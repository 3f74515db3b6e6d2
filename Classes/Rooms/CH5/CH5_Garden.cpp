// Zod stops Radoz on her way back from the greenhouse, and loses his temper.

#include "Classes/Locations/Island/LC_Garden.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH5_Garden : public LC_Garden {
    static constexpr Flag zodPlaced{"START_STATE_INITED"};

    void onLCLogicOpened() override {
        const bool isOnHerWayBack = (after("ACTIVATED_CHARCOAL@CHOICE") && after("ACTIVATED_CHARCOAL@TAKEN")) ||
                                    (after("MORTAR_AND_PESTLE@CHOICE") && after("CHARCOAL_MIXTURE@TAKEN"));
        if (isOnHerWayBack && once(zodPlaced)) placeHere("CHAR_ZOD");
        loop("CHAR_ZOD", after("DLG_CH5_D9@END") ? "idle_2" : "idle_1");
        continueStory();
    }

    void updateSceneDynamicState() override {
        if (between("CS_ZOD_RAGE@END", "BB_5_02@END") && before("BB_5_03@END")) return showStoryBBT(after("ACTIVATED_CHARCOAL@CHOICE") ? "BB_5_02" : "BB_5_03");
        if (between("DLG_CH5_D9@END", "CS_ZOD_RAGE@END")) return runCutscene("CS_ZOD_RAGE");
        if (zodPlaced && before("DLG_CH5_D9@END")) return runStoryDialog("DLG_CH5_D9");
    }

    void onDialogSpeechMarkTriggered(Name dialog, Name mark) override {
        if (dialog != "DLG_CH5_D9" || mark != "ZOD_CHANGE_POSE") return;
        play("CHAR_ZOD", "action_1").thenLoop("idle_2");
        playSound("ZOD_CROSSES_HANDS");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH5_D9") continueStory();
    }

    void onCSStartShowFirstPage(Name cutscene) override {
        if (cutscene == "CS_ZOD_RAGE") dismiss("CHAR_ZOD", "State1");
    }

    void onCSEnded(Name cutscene) override {
        LC_Garden::onCSEnded(cutscene);
        if (cutscene == "CS_ZOD_RAGE") continueStory();
    }
};

const SceneLogic<CH5_Garden> ch5Garden{"GARDEN", {"CH5"}};
