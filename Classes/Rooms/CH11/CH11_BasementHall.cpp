// Once Zod and Diruzo have both been asked, there is a knocking in the kitchen.

#include "Classes/Locations/House/LC_BasementHall.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH11_BasementHall : public LC_BasementHall {
    static constexpr Flag knockingSet{"CS_LOUD_KNOCKING_INITED"};

    void onLCLogicOpened() override {
        if ((after("DLG_CH11_D02_M@END") || after("DLG_CH11_D02_J@END")) && once(knockingSet))
            addTransitionCS("KITCHEN", "CH11", "CS_LOUD_KNOCKING", OnTheWay::Optional);
    }
};

const SceneLogic<CH11_BasementHall> ch11BasementHall{"BASEMENT_HALL", {"CH11"}};
