// Zivuz tells the Admiral and Radoz what really happened on the night of the fire.

#include "Classes/Locations/House/LC_DinningHall.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH39_DinningHall : public LC_DinningHall {
    static constexpr Flag bothPlaced{"INIT_A"};

    static bool areFilesRead() { return after("DLG_CH39_D06_A@END") || after("DLG_CH39_D06_B@END"); }
    static bool isAllTold() { return after("DLG_CH39_D08_A@END") || after("DLG_CH39_D08_B@END"); }

    void onLCLogicOpened() override {
        if (areFilesRead() && once(bothPlaced)) placeHere({"CHAR_ZIVUZ", "CHAR_ADMIRAL"}, "State1");
        updateCharIdleStates();
        continueStory();
    }

    void updateSceneDynamicState() override {
        if (areFilesRead() && before("DLG_CH39_D07@END")) return runStoryDialog("DLG_CH39_D07");
        if (between("DLG_CH39_D07@END", "CS_SLOW_BURN@END")) return runCutscene("CS_SLOW_BURN");
        if (after("CS_SLOW_BURN@END") && !isAllTold()) return runStoryDialog(after("SIGN@CHOICE") ? "DLG_CH39_D08_A" : "DLG_CH39_D08_B");
    }

    void updateCharIdleStates() {
        loop("CHAR_ZIVUZ", after("CS_SLOW_BURN@END") && !isAllTold() ? "idle_2" : "idle_1");
        loop("CHAR_ADMIRAL", "idle_1");
    }

    void onQVCharSATouched(Name character, Name) override {
        if (isAllTold()) chat({{character == "CHAR_ZIVUZ", "DLG_CH39_IDLE_ZIVUZ_08"}, {character == "CHAR_ADMIRAL", "DLG_CH39_IDLE_ADMIRAL_01"}});
    }

    void onDialogSpeechMarkTriggered(Name dialog, Name mark) override {
        if (dialog == "DLG_CH39_D07" && mark == "POSE_2") play("CHAR_ZIVUZ", "action_1").thenLoop("idle_2");
        if (isOneOf(dialog, {"DLG_CH39_D08_A", "DLG_CH39_D08_B"}) && mark == "TO_RADOZ") play("CHAR_ZIVUZ", "action_2").thenLoop("idle_1");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH39_D07") continueStory();
    }

    void onCSFinishShowLastPage(Name cutscene) override {
        LC_DinningHall::onCSFinishShowLastPage(cutscene);
        if (cutscene != "CS_SLOW_BURN") return;
        setCharState("CHAR_ZIVUZ", "State2");
        setCharState("CHAR_ADMIRAL", "State2");
        updateCharIdleStates();
    }

    void onCSEnded(Name cutscene) override {
        LC_DinningHall::onCSEnded(cutscene);
        continueStory();
    }
};

const SceneLogic<CH39_DinningHall> ch39DinningHall{"DINNING_HALL", {"CH39"}};
