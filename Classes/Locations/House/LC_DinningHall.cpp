/*
 * Registers three door nodes for each of two destinations when the hall opens, with idle_1 named
 * for both sets.
 */
#include "Classes/Locations/House/LC_DinningHall.h"

#include "Classes/Sessions/Scripts/Room.h"

void LC_DinningHall::onLocationOpened() {
    addDoors("CLUB_ROOM", {"anim_door_left", "anim_door_left_1", "anim_door_left_2"}, "idle_1");
    addDoors("GARDEN", {"anim_door_right", "anim_door_right_1", "anim_door_right_2"}, "idle_1");
}

const SceneLogic<LC_DinningHall> dinningHallLocation{"DINNING_HALL", {"NIGHT", "EXPLORATION"}};
