/*
 * Registers doors to three destinations on opening; of these, only the courtyard's gate has
 * several nodes and names a track.
 */
#include "Classes/Locations/Island/LC_PoolPatio.h"

#include "Classes/Sessions/Scripts/Room.h"

void LC_PoolPatio::onLocationOpened() {
    addDoors("AQUA_ROOM", {"right_door_2"});
    addDoors("COURTYARD", {"anim_gate", "anim_gate_1", "anim_gate_2"}, "idle_0");
    addDoors("GOTHIC_ROOM", {"door_left_1"});
}

const SceneLogic<LC_PoolPatio> poolPatioLocation{"POOL_PATIO", {"DEFAULT", "NIGHT", "BRIGHT", "STORM_DAY", "STORM_NIGHT", "EXPLORATION"}};
