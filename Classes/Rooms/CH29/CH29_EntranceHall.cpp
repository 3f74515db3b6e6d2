#include "Classes/Locations/House/LC_EntranceHall.h"
#include "Classes/Sessions/Scripts/Room.h"

// The alarm is off and the inner door open. Zivuz wants to see what has set it off.
class CH29_EntranceHall : public LC_EntranceHall {
    static bool isOpening() { return between("CH28_CU_PANEL_END", "DLG_CH29_D01@END"); }

    void onLCLogicOpened() override {
        if (isOpening() && !isHere("CHAR_ZIVUZ")) placeHere("CHAR_ZIVUZ");
        continueStory();
    }

    void updateSceneDynamicState() override {
        if (isOpening()) runStoryDialog("DLG_CH29_D01");
    }

    void onQVCharSATouched(Name character, Name) override {
        if (character == "CHAR_ZIVUZ" && after("DLG_CH29_D01@END")) runIdleDialog("DLG_CH29_IDLE_ZIVUZ_01");
    }

    void onLeaveCurrentScene(Name) override {
        if (after("DLG_CH29_D01@END")) removeCharFromCurrentScene("CHAR_ZIVUZ");
    }
};

const SceneLogic<CH29_EntranceHall> ch29EntranceHall{"ENTRANCE_HALL", {"CH29"}};
