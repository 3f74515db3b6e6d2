#include "Classes/Locations/House/LC_BasementHall.h"
#include "Classes/Sessions/Scripts/Room.h"

// While Radoz fetches the lantern, the storm gathers at the top of the stairs.
class CH13_BasementHall : public LC_BasementHall {
    static constexpr Flag stormSet{"CS_STORM_UPON_US_INITED"};

    void onLCLogicOpened() override { continueStory(); }

    void updateSceneDynamicState() override {
        if (after("LANTERN@TAKEN") && once(stormSet)) addTransitionCS("DINNING_HALL", "CH13", "CS_STORM_UPON_US", OnTheWay::Optional);
    }
};

const SceneLogic<CH13_BasementHall> ch13BasementHall{"BASEMENT_HALL", {"CH13"}};
