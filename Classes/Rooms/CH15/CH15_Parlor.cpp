// Radoz thinks over the quarrel that she has overheard.

#include "Classes/Locations/House/LC_Parlor.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH15_Parlor : public LC_Parlor {
    void onLCLogicOpened() override { continueStory(); }

    void updateSceneDynamicState() override {
        if (between("CS_UNEXPECTED_ARGUMENT@END", "BB_15_07@END")) return showStoryBBT("BB_15_07");
    }
};

const SceneLogic<CH15_Parlor> ch15Parlor{"PARLOR", {"CH15"}};
