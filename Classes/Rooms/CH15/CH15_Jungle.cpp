// Tells the story when Radoz passes on her way to the lighthouse, and on her way back.

#include "Classes/Locations/Island/LC_Jungle.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH15_Jungle : public LC_Jungle {
    void onLCLogicOpened() override {
        if (after("BB_15_01@END")) report("CH15_JUNGLE_ENTER");
    }

    void onLeaveCurrentScene(Name nextScene) override {
        if (nextScene == "BACKYARD" && (after("BB_15_50@END") || after("BB_15_06@END"))) report("CH15_JUNGLE_LEAVE");
    }
};

const SceneLogic<CH15_Jungle> ch15Jungle{"JUNGLE", {"CH15"}};
