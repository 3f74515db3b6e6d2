#include "Classes/Locations/Island/LC_Backyard.h"
#include "Classes/Sessions/Scripts/Room.h"

// Nobody waits in this rain: the others are in the greenhouse.
class CH13_Backyard : public LC_Backyard {
    void onLCLogicOpened() override { continueStory(); }

    void updateSceneDynamicState() override {
        if (between("CS_STORM_UPON_US@END", "BB_13_03@END")) return showStoryBBT("BB_13_03");
    }
};

const SceneLogic<CH13_Backyard> ch13Backyard{"BACKYARD", {"CH13"}};
