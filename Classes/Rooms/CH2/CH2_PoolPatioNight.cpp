// The patio on the way to dinner: nobody has washed the blood away.

#include "Classes/Locations/Island/LC_PoolPatio.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH2_PoolPatioNight : public LC_PoolPatio {
    void onLCLogicOpened() override { show("gate_closed", "blood_floor", "blood_corner"); }
};

const SceneLogic<CH2_PoolPatioNight> ch2PoolPatioNight{"POOL_PATIO", {"CH2_NIGHT"}};
