// The way to the basement, where Zod and Vovir come to blows.

#include "Classes/Locations/House/LC_DinningHall.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH7_DinningHall : public LC_DinningHall {
    static constexpr Flag fightSet{"CS_ZOD_VOVIR_FIGHT_INITED"};

    void onLCLogicOpened() override {
        if (after("DLG_CH7_D10@END") && once(fightSet)) addTransitionCS("BASEMENT_HALL", "CH7", "CS_ZOD_VOVIR_FIGHT", OnTheWay::Optional);
        continueStory();
    }

    void updateSceneDynamicState() override {
        if (between("ICE_MACHINE_COMPLETED", "BB_7_06@END")) return showStoryBBT("BB_7_06");
    }
};

const SceneLogic<CH7_DinningHall> ch7DinningHall{"DINNING_HALL", {"CH7"}};
