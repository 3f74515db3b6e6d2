// Zivuz sleeps through the afternoon.

#include "Classes/Locations/House/LC_MasterSuite.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH7_MasterSuiteDay : public LC_MasterSuite {
    static constexpr Flag zivuzPlaced{"STATE_INIT"};

    void onLCLogicOpened() override {
        if (after("CASTLE_SUITE_DOOR_OPENED") && once(zivuzPlaced)) {
            placeHere("CHAR_ZIVUZ", "State3");
            enable("cr_bbt");
        }
        continueStory();
    }
};

const SceneLogic<CH7_MasterSuiteDay> ch7MasterSuiteDay{"MASTER_SUITE", {"CH7_DAY"}};
