// Bird waits to hear what was in the lighthouse.

#include "Classes/Locations/Island/LC_Garden.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH15_Garden : public LC_Garden {
    static constexpr Flag birdPlaced{"BIRD_INITED"}, birdGone{"BIRD_REMOVED"};

    void onLCLogicOpened() override {
        sideScenesDependencies();
        updateCharIdleStates();
        continueStory();
    }

    void sideScenesDependencies() {
        if ((after("BB_15_06@END") || after("BB_15_50@END")) && once(birdPlaced)) return placeHere("CHAR_BIRD");
        if (after("CS_UNEXPECTED_ARGUMENT@END") && once(birdGone)) return sendAway("CHAR_BIRD");
    }

    void updateCharIdleStates() {
        if (!birdPlaced || birdGone) return;
        placeHere("CHAR_BIRD");
        loop("CHAR_BIRD", "idle");
    }

    void updateSceneDynamicState() override {
        if (birdPlaced && before("DLG_CH15_D02@END")) return runStoryDialog("DLG_CH15_D02");
    }

    void onQVCharSATouched(Name character, Name) override {
        if (character == "CHAR_BIRD" && after("DLG_CH15_D02@END")) runIdleDialog("DLG_CH15_IDLE_BIRD_02");
    }
};

const SceneLogic<CH15_Garden> ch15Garden{"GARDEN", {"CH15"}};
