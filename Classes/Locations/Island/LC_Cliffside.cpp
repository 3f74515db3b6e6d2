/*
 * Registers one door node for the starship when the cliffside opens, naming no track.
 */
#include "Classes/Locations/Island/LC_Cliffside.h"

#include "Classes/Sessions/Scripts/Room.h"

void LC_Cliffside::onLocationOpened() { addDoors("STARSHIP", {"anim_door_scn"}); }

const SceneLogic<LC_Cliffside> cliffsideLocation{"CLIFFSIDE", {"DEFAULT", "NIGHT", "STORM_DAY", "STORM_NIGHT", "EXPLORATION"}};
