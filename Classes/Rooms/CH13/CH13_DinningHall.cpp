#include "Classes/Locations/House/LC_DinningHall.h"
#include "Classes/Sessions/Scripts/Room.h"

// The storm breaks over the whole island.
class CH13_DinningHall : public LC_DinningHall {
    static constexpr Flag stormBroken{"MODS_SWITCHED_TO_STORM"};

    void onLCLogicOpened() override { continueStory(); }

    void updateSceneDynamicState() override {
        if (after("CS_STORM_UPON_US@START") && once(stormBroken)) profile().applyMidChapterSwitchByName("TO_STORM_DAY");
    }
};

const SceneLogic<CH13_DinningHall> ch13DinningHall{"DINNING_HALL", {"CH13"}};
