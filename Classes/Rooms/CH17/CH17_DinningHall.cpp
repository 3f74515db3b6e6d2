// Zod and Diruzo are at breakfast. Later Zod remembers who has the two insignias.

#include "Classes/Locations/House/LC_DinningHall.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH17_DinningHall : public LC_DinningHall {
    static constexpr Flag breakfastBegun{"LOGIC_START"}, diruzoGone{"DIRUZO_REMOVED"}, breakfastOver{"LOGIC_END"};

    static bool isBreakfast() { return breakfastBegun && !breakfastOver; }

    void onLCLogicOpened() override {
        sideScenesDependences();
        updateCharIdleStates();
        setShown("breakfast", isBreakfast());
        continueStory();
    }

    void sideScenesDependences() {
        if (after("DLG_CH17_D12@END") && once(breakfastBegun)) return placeHere({"CHAR_ZOD", "CHAR_DIRUZO"});
        if (after("DLG_CH17_D03@END") && once(diruzoGone)) return removeCharFromCurrentScene("CHAR_DIRUZO");
        if (after("DLG_CH17_D05@END") && once(breakfastOver)) return removeCharFromCurrentScene("CHAR_ZOD");
    }

    void updateCharIdleStates() {
        if (!isBreakfast()) return;
        loop("CHAR_ZOD", between("DLG_CH17_D03@END", "DLG_CH17_D04@END") ? "idle_2" : "idle_1");
        loop("CHAR_DIRUZO", "idle_1");
    }

    void updateSceneDynamicState() override {
        if (breakfastBegun && before("BB_17_06@END")) return showStoryBBT("BB_17_06");
        if (between("DLG_CH17_D03@END", "DLG_CH17_D04@END")) return runStoryDialog("DLG_CH17_D04");
        if (between("DLG_CH17_D04@END", "BB_17_07@END")) return showStoryBBT("BB_17_07");
    }

    // --- Characters

    void onQVCharSATouched(Name character, Name) override {
        const bool isZod = character == "CHAR_ZOD";
        if (!isZod && character != "CHAR_DIRUZO") return;
        if (isZod && after("DLG_CH17_D03@END")) return chat({{after("DLG_CH17_D04@END"), "DLG_CH17_IDLE_ZOD_02"}});
        if (before("DLG_CH17_D01@END")) return runStoryDialog("DLG_CH17_D01");
        runIdleDialog(isZod ? "DLG_CH17_IDLE_ZOD_01" : "DLG_CH17_IDLE_DIRUZO_01");
    }

    void lookUp(const char* character) { play(character, "action_1").thenLoop("idle_2"); }
    void eatOn(const char* character) { play(character, "action_2").thenLoop("idle_1"); }

    // A door that has shaken stays as the shake leaves it.
    void onSpineAnimTrackComplete(Name, Name) override {}

    // --- Dialogs and texts

    void onDialogStarts(Name dialog) override {
        if (dialog != "DLG_CH17_D01") return;
        lookUp("CHAR_ZOD");
        lookUp("CHAR_DIRUZO");
    }

    void onDialogCompleted(Name dialog) override {
        if (isOneOf(dialog, {"DLG_CH17_D01", "DLG_CH17_D04"})) eatOn("CHAR_ZOD");
        if (dialog == "DLG_CH17_D01") eatOn("CHAR_DIRUZO");
        continueStory();
    }

    void onBlackBarFinish(Name text) override {
        if (text == "BB_17_07") updateCharIdleStates();
    }
};

const SceneLogic<CH17_DinningHall> ch17DinningHall{"DINNING_HALL", {"CH17"}};
