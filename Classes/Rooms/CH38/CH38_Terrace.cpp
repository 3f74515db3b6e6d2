// On her way back with the cables, Radoz will overhear Diruzo on the phone.

#include "Classes/Locations/Island/LC_Terrace.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH38_Terrace : public LC_Terrace {
    static constexpr Flag phoneCallSet{"LOGIC_INITED"};

    void onLCLogicOpened() override {
        if (after("BB_38_03@END") && once(phoneCallSet)) addTransitionCS("FOYER", "CH38", "CS_DIRUZO_PHONE_CALL", OnTheWay::Optional);
    }
};

const SceneLogic<CH38_Terrace> ch38Terrace{"TERRACE", {"CH38"}};
