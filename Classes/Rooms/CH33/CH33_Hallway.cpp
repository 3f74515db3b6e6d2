#include "Classes/Locations/House/LC_Hallway.h"
#include "Classes/Sessions/Scripts/Room.h"

// The control room is shut while Zivuz traces the spy camera's signal.
class CH33_Hallway : public LC_Hallway {
    void onLCLogicOpened() override { setEnabled("cr_control_blocker", between("DLG_CH33_D07@END", "DLG_CH33_D08@END")); }
};

const SceneLogic<CH33_Hallway> ch33Hallway{"HALLWAY", {"CH33"}};
