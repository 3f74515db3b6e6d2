// Zivuz sleeps on.

#include "Classes/Locations/House/LC_MasterSuite.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH6_MasterSuite : public LC_MasterSuite {
    static constexpr Flag zivuzPlaced{"ZIVUZ_MASTER_SUITE_INITED"};

    void onLCLogicOpened() override {
        if (after("DLG_CH5_D14@END") && once(zivuzPlaced)) placeHere("CHAR_ZIVUZ", "State3");
    }

    void onQVCharSATouched(Name character, Name state) override {
        if (character == "CHAR_ZIVUZ" && state == "State3" && after("DLG_CH5_D14@END")) showIdleBBT("BB_5_13");
    }
};

const SceneLogic<CH6_MasterSuite> ch6MasterSuite{"MASTER_SUITE", {"CH6"}};
