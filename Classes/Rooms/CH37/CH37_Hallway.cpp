// While the air is failing, Radoz has no time for the control room or the keep.

#include "Classes/Locations/House/LC_Hallway.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH37_Hallway : public LC_Hallway {
    static constexpr Flag waysCleared{"LOGIC_B_INITED"};

    void onLCLogicOpened() override {
        if (between("DLG_CH37_D05@END", "BB_37_04@END")) enable("cr_control_blocker", "cr_ravodavu_blocker");
        else if (after("BB_37_04@END") && once(waysCleared)) disable("cr_control_blocker", "cr_ravodavu_blocker");
    }
};

const SceneLogic<CH37_Hallway> ch37Hallway{"HALLWAY", {"CH37"}};
