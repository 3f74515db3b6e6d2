#include "Classes/Locations/Island/LC_Ruins.h"
#include "Classes/Sessions/Scripts/Room.h"

// Once Radoz is out of the old house, she stays out until she has been seen to.
class CH18_Ruins : public LC_Ruins {
    static constexpr Flag houseReopened{"INIT_B"};

    void onLCLogicOpened() override {
        if (after("DLG_CH18_03@END") && reportOnce("CH19_ABANDONED_CLOSED")) return lockScene("ABANDONED_HOUSE");
        if (after("DLG_CH18_05@END") && once(houseReopened)) unlockScene("ABANDONED_HOUSE");
    }
};

const SceneLogic<CH18_Ruins> ch18Ruins{"RUINS", {"CH18"}};
