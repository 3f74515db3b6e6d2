#include "Classes/Locations/House/LC_ClubRoom.h"
#include "Classes/Sessions/Scripts/Room.h"

// Zod isn't at the bar either.
class CH28_ClubRoom : public LC_ClubRoom {
    void onLCLogicOpened() override { continueStory(); }

    void updateSceneDynamicState() override {
        if (between("BB_28_01@END", "BB_28_02@END")) return showStoryBBT("BB_28_02");
        if (after("DLG_CH28_D03@END") && between("BB_28_02@END", "BB_28_17@END")) return showStoryBBT("BB_28_17");
    }

    void onBlackBarFinish(Name text) override {
        if (text == "BB_28_02") continueStory();
    }
};

const SceneLogic<CH28_ClubRoom> ch28ClubRoom{"CLUB_ROOM", {"CH28"}};
