/*
 * Registers the corridor's door nodes by destination when the location opens, and ties the class
 * to its scene and modes.
 */
#include "Classes/Locations/House/LC_Corridor.h"

#include "Classes/Sessions/Scripts/Room.h"

void LC_Corridor::onLocationOpened() {
    addDoors("RAZORES_ROOM", {"anim_door_l", "anim_door_l_1", "anim_door_l_2"}, "idle_1");
    addDoors("STUDY", {"anim_door_r", "anim_door_r_1"});
}

const SceneLogic<LC_Corridor> corridorLocation{"CORRIDOR", {"DEFAULT", "NIGHT", "EXPLORATION"}};
