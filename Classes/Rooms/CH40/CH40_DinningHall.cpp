// The boat is on its way, and Zivuz has something to show Radoz first.

#include "Classes/Locations/House/LC_DinningHall.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH40_DinningHall : public LC_DinningHall {
    void onLCLogicOpened() override {
        if (after("DLG_CH40_D01@END")) removeCharFromCurrentScene("CHAR_ZIVUZ");
        else if (!isHere("CHAR_ZIVUZ")) placeHere("CHAR_ZIVUZ");
        continueStory();
    }

    void updateSceneDynamicState() override {
        if (before("DLG_CH40_D01@END")) runStoryDialog("DLG_CH40_D01");
    }

    void onQVCharSATouched(Name character, Name) override {
        if (character == "CHAR_ZIVUZ" && after("DLG_CH40_D01@END")) runIdleDialog("DLG_CH40_IDLE_ZIVUZ_01");
    }
};

const SceneLogic<CH40_DinningHall> ch40DinningHall{"DINNING_HALL", {"CH40"}};
