// Kat sits with Zivuz until the explosion. Later Razore does, and is asked where she was.

#include "Classes/Locations/House/LC_MasterSuite.h"
#include "Classes/Sessions/Scripts/Room.h"

// Changes who sits with Zivuz as the story moves: Kat before the explosion, nobody after it, and
// Razore when the guests may be questioned. A tap on Razore runs DLG_CH10_D9, and its end leads to
// one closing text. That text depends on whether Diruzo has been asked in the pool patio, so the
// two rooms must be changed together.
class CH10_MasterSuite : public LC_MasterSuite {
    static constexpr Flag katPlaced{"STATE_C_INITED"}, katGone{"STATE_B_INITED"}, razorePlaced{"STATE_A_INITED"};

    void onLCLogicOpened() override {
        sideScenesDependences();
        if (before("CS_UNEXPECTED_INTERRUPTION@END")) loop("CHAR_ZIVUZ", "idle_1");
        continueStory();
    }

    void sideScenesDependences() {
        // Questioning opens at once with QUESTION_GUESTS; with SEARCH_WRECKAGE it waits for the
        // end of DLG_CH10_D14.
        const bool isQuestionTime = after("QUESTION_GUESTS@CHOICE") || (after("SEARCH_WRECKAGE@CHOICE") && after("DLG_CH10_D14@END"));
        if (isQuestionTime && once(razorePlaced)) return placeHere({"CHAR_ZIVUZ", "CHAR_RAZORE"});
        if (after("CS_UNEXPECTED_INTERRUPTION@END") && once(katGone)) {
            placeHere("CHAR_ZIVUZ");
            return sendAway("CHAR_KAT");
        }
        if (between("DLG_CH9_D12@END", "CS_UNEXPECTED_INTERRUPTION@END") && once(katPlaced)) placeHere({"CHAR_ZIVUZ", "CHAR_KAT"});
    }

    void updateSceneDynamicState() override {
        if (before("DLG_CH10_D9@END") || after("BB_10_08@END") || after("BB_10_09@END") || after("BB_10_10@END")) return;
        // DLG_CH10_D8 is Diruzo's dialog. Razore asked before her gives BB_10_10; Razore asked
        // last gives BB_10_08 or, without QUESTION_GUESTS, BB_10_09. The line above then stops a
        // second text.
        showStoryBBT(firstOf({{before("DLG_CH10_D8@END"), "BB_10_10"}, {after("QUESTION_GUESTS@CHOICE"), "BB_10_08"}, {true, "BB_10_09"}}));
    }

    void onQVCharSATouched(Name character, Name) override {
        if (character == "CHAR_KAT") runIdleDialog("DLG_CH9_IDLE_KAT_04");
        if (character == "CHAR_ZIVUZ") after("CS_UNEXPECTED_INTERRUPTION@END") ? showIdleBBT("BB_10_25") : runIdleDialog("DLG_CH9_IDLE_ZIVUZ_02");
        if (character != "CHAR_RAZORE") return;
        before("DLG_CH10_D9@START") ? runStoryDialog("DLG_CH10_D9") : chat({{after("DLG_CH10_D9@END"), "DLG_CH10_IDLE_RAZORE_01"}});
    }

    void onDialogStarts(Name dialog) override {
        if (dialog == "DLG_CH10_D9") play("CHAR_RAZORE", "action_1").thenLoop("idle_2");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog != "DLG_CH10_D9") return;
        play("CHAR_RAZORE", "action_2").thenLoop("idle_1");
        continueStory();
    }
};

const SceneLogic<CH10_MasterSuite> ch10MasterSuite{"MASTER_SUITE", {"CH10"}};
