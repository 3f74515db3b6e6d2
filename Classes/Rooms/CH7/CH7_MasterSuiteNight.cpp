// Zivuz's second night. Late in it, Kat comes back to sit with him.

#include "Classes/Locations/House/LC_MasterSuite.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH7_MasterSuiteNight : public LC_MasterSuite {
    static constexpr Flag zivuzPlaced{"STATE_INIT"}, katPlaced{"STATE_C_INIT"};

    void onLCLogicOpened() override {
        if (after("ICE_BAG_WITH_ICE@TAKEN") && once(zivuzPlaced)) placeZivuz();
        if (after("DLG_CH7_D13@END") && once(katPlaced)) {
            placeZivuz();
            placeHere("CHAR_KAT");
        }
        continueStory();
    }

    void placeZivuz() {
        enable("cr_bbt");
        placeHere("CHAR_ZIVUZ", "State2");
    }
};

const SceneLogic<CH7_MasterSuiteNight> ch7MasterSuiteNight{"MASTER_SUITE", {"CH7_NIGHT"}};
