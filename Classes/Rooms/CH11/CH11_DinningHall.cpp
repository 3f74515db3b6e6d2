// Nobody has laid breakfast. This is the hall's plain mode, so it runs in other chapters too, with nothing to say.

#include "Classes/Locations/House/LC_DinningHall.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH11_DinningHall : public LC_DinningHall {
    void onLCLogicOpened() override { continueStory(); }

    void updateSceneDynamicState() override {
        if (between("BB_11_05@END", "BB_11_24@END")) showStoryBBT("BB_11_24");
    }
};

const SceneLogic<CH11_DinningHall> ch11DinningHall{"DINNING_HALL", {"DEFAULT"}};
