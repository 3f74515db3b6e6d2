// Zod's suite has been searched. Radoz looks for his phone, and finds what Razore left in its case.

#include "Classes/Locations/House/LC_Safari.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH25_Safari : public LC_Safari {
    static constexpr const char* comic = "CS_ZOD_WHERES_PHONE";

    void onLCLogicOpened() override {
        if (after("DLG_CH25_04@END") && !isHere("CHAR_ZOD")) placeHere("CHAR_ZOD");
        else if (after("HO_SAFARI@TPL_1@COMPLETE")) closeErrand("HO_SAFARI", "cr_ho_safari");
        loop("CHAR_ZOD", after("DLG_CH25_06@END") ? "idle_2" : "idle_1");
        continueStory();
    }

    void updateSceneDynamicState() override {
        if (between("DLG_CH25_04@END", "DLG_CH25_05@END")) return runStoryDialog("DLG_CH25_05");
        if (between("HO_SAFARI@TPL_1@COMPLETE", "CS_ZOD_WHERES_PHONE@END")) return runCutsceneOnArrival(comic);
        if (between("GREEN_USB@TAKEN", "DLG_CH25_06@END")) return runStoryDialog("DLG_CH25_06");
    }

    void onQVCharSATouched(Name character, Name) override {
        if (character == "CHAR_ZOD") chat({{after("DLG_CH25_06@END"), "DLG_CH25_IDLE_ZOD_05"}, {after("DLG_CH25_05@END"), "DLG_CH25_IDLE_ZOD_04"}});
    }

    void onIBItemAdded(Name item) override {
        LC_Safari::onIBItemAdded(item);
        continueStory();
    }

    void onDialogSpeechMarkTriggered(Name, Name mark) override {
        if (mark == "ZOD_TURN") play("CHAR_ZOD", "action_1").thenLoop("idle_2");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH25_05") openErrand("HO_SAFARI", "cr_ho_safari");
    }

    void onCSFinishShowLastPage(Name cutscene) override {
        LC_Safari::onCSFinishShowLastPage(cutscene);
        if (cutscene == comic) receive("GREEN_USB");
    }

    void onCSEnded(Name cutscene) override {
        LC_Safari::onCSEnded(cutscene);
        if (cutscene == comic) checkReceivedItems();
    }
};

const SceneLogic<CH25_Safari> ch25Safari{"SAFARI", {"CH25"}};
