/*
 * Drives the kitchen's steps from story marks: one character comes and goes, one dialog runs, and
 * three short texts follow at different points of the chapter.
 */
#include "Classes/Locations/House/LC_Kitchen.h"
#include "Classes/Sessions/Scripts/Room.h"

// Bird hasn't seen Zod. Later, the Haven's alarm is heard from here.
class CH28_Kitchen : public LC_Kitchen {
    static constexpr Flag birdPlaced{"CHARS_INIT_A"}, birdGone{"BIRD_REMOVED_A"};

    void onLCLogicOpened() override {
        // The flag is tested last, so it isn't used up before the mark is reached. Later visits
        // find it set and don't place Bird again.
        if (after("BB_28_01@END") && once(birdPlaced)) placeHere("CHAR_BIRD");
        if (after("DLG_CH28_D08_1@END") && once(birdGone)) removeCharFromCurrentScene("CHAR_BIRD");
        updateCharsIdleStates();
        continueStory();
    }

    void updateCharsIdleStates() { loop("CHAR_BIRD", before("DLG_CH28_D03@END") ? "idle_1" : "idle_2"); }

    void updateSceneDynamicState() override {
        if (between("BB_28_01@END", "DLG_CH28_D03@END")) return runStoryDialog("DLG_CH28_D03");
        // Needs both D03 and BB_28_02 to have ended; either one alone isn't enough.
        if (after("DLG_CH28_D03@END") && between("BB_28_02@END", "BB_28_17@END")) return showStoryBBT("BB_28_17");
        if (between("BB_28_04@END", "BB_28_05@END")) return showStoryBBT("BB_28_05");
        if (between("BB_28_05@END", "BB_28_06@END")) return showStoryBBT("BB_28_06");
    }

    void onQVCharSATouched(Name character, Name) override { chat({{character == "CHAR_BIRD", "DLG_CH28_IDLE_BIRD_01"}}); }

    void onDialogStarts(Name dialog) override {
        if (dialog == "DLG_CH28_D03") play("CHAR_BIRD", "action_1").thenLoop("idle_2");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog != "DLG_CH28_D03") return;
        updateCharsIdleStates();
        continueStory();
    }

    void onBlackBarFinish(Name text) override {
        // The end of this text makes the row for BB_28_06 hold, so the story is asked to go on at
        // once.
        if (text == "BB_28_05") continueStory();
    }
};

const SceneLogic<CH28_Kitchen> ch28Kitchen{"KITCHEN", {"CH28"}};
