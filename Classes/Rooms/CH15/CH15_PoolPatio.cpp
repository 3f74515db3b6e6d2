// Bird knows the way to the lighthouse. When the day's work is done, the door of Radoz's suite ends the chapter.

#include "Classes/Locations/Island/LC_PoolPatio.h"
#include "Classes/Sessions/Scripts/Room.h"

// Places Bird by the pool for the chapter's first dialogue and sends Bird away when the player
// leaves after it. The same class turns the way to AQUA_ROOM into the passage to CH16 once the
// closing dialogues are over: endsChapter() decides this both for the teleport and for the title
// card.
class CH15_PoolPatio : public LC_PoolPatio {
    static constexpr Flag birdPlaced{"FIRST_INIT"}, birdGone{"BIRD_REMOVED"};

    void onLCLogicOpened() override {
        if (after("BB_14_06@END") && once(birdPlaced)) placeHere("CHAR_BIRD");
        loop("CHAR_BIRD", "idle");
        continueStory();
    }

    void updateSceneDynamicState() override {
        if (between("BB_14_06@END", "DLG_CH15_D01@END")) return runStoryDialog("DLG_CH15_D01");
        if (between("DLG_CH15_D01@END", "BB_15_01@END")) return showStoryBBT("BB_15_01");
    }

    void onQVCharSATouched(Name character, Name) override {
        if (character == "CHAR_BIRD" && after("DLG_CH15_D01@END")) runIdleDialog("DLG_CH15_IDLE_BIRD_01");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH15_D01") continueStory();
    }

    // --- Leaving

    static bool endsChapter(Name nextScene) {
        // Either D03_1 or D03_2 will do, but D07 must have ended as well.
        return nextScene == "AQUA_ROOM" && after("DLG_CH15_D07@END") && (after("DLG_CH15_D03_1@END") || after("DLG_CH15_D03_2@END"));
    }

    void onBeforeTeleportToScene(std::string& scene, std::string& mode) override {
        if (!endsChapter(scene)) return;
        // Written through the reference, so the suite is entered in the mode CH16.
        mode = "CH16";
        enterChapter("CH16");
    }

    void onLeaveCurrentScene(Name nextScene) override {
        if (after("DLG_CH15_D01@END") && once(birdGone)) sendAway("CHAR_BIRD");
        if (endsChapter(nextScene)) showTitleCard("TT_CH15_01");
    }
};

const SceneLogic<CH15_PoolPatio> ch15PoolPatio{"POOL_PATIO", {"CH15"}};
