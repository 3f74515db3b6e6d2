// Diruzo is asked where she was. The chapter ends when Radoz goes to bed.

#include "Classes/Locations/Island/LC_PoolPatio.h"
#include "Classes/Sessions/Scripts/Room.h"

// Holds the questioning of Diruzo, DLG_CH10_D8, and the way out of the chapter. Diruzo appears
// once questioning is open, and the end of the dialog brings a text that depends on whether Razore
// has been asked in the master suite. Leaving for the aqua room when the story allows it enters
// CH11 and shows the title card.
class CH10_PoolPatio : public LC_PoolPatio {
    static constexpr Flag diruzoPlaced{"STATE_A_INITED"};

    // Asked both before the teleport and on leaving, so that the new chapter and the title card
    // come together.
    static bool endsChapter(Name scene) { return scene == "AQUA_ROOM" && (leavesAfter("BB_10_09") || after("DLG_CH10_D15@END")); }

    void onLCLogicOpened() override {
        const bool isQuestionTime = after("QUESTION_GUESTS@CHOICE") || (after("SEARCH_WRECKAGE@CHOICE") && after("DLG_CH10_D14@END"));
        if (isQuestionTime && once(diruzoPlaced)) placeHere("CHAR_DIRUZO");
        loop("CHAR_DIRUZO", "idle_1");
        setSlotShown("CHAR_DIRUZO", "shadow1", false);
        continueStory();
    }

    void updateSceneDynamicState() override {
        if (before("DLG_CH10_D8@END") || after("BB_10_07@END") || after("BB_10_08@END") || after("BB_10_09@END")) return;
        // With Razore not yet asked this is BB_10_07; with both asked, BB_10_08 or BB_10_09 by the
        // choice made.
        showStoryBBT(firstOf({{before("DLG_CH10_D9@END"), "BB_10_07"}, {after("QUESTION_GUESTS@CHOICE"), "BB_10_08"}, {true, "BB_10_09"}}));
    }

    void onQVCharSATouched(Name character, Name) override {
        if (character != "CHAR_DIRUZO") return;
        before("DLG_CH10_D8@START") ? runStoryDialog("DLG_CH10_D8") : chat({{after("DLG_CH10_D8@END"), "DLG_CH10_IDLE_DIRUZO_01"}});
    }

    void onDialogStarts(Name dialog) override {
        if (dialog == "DLG_CH10_D8") play("CHAR_DIRUZO", "action_1").thenLoop("idle_2");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog != "DLG_CH10_D8") return;
        play("CHAR_DIRUZO", "action_2").thenLoop("idle_1");
        continueStory();
    }

    void onBeforeTeleportToScene(std::string& scene, std::string& mode) override {
        if (!endsChapter(scene)) return;
        enterChapter("CH11");
        // Written into the caller's string, so the room opens as CH11_AquaRoom.
        mode = "CH11";
    }

    void onLeaveCurrentScene(Name nextScene) override {
        if (endsChapter(nextScene)) showTitleCard("TT_CH10_01");
    }
};

const SceneLogic<CH10_PoolPatio> ch10PoolPatio{"POOL_PATIO", {"CH10"}};
