/*
 * Registers the greenhouse's single door node on opening, with idle_1 as its track.
 */
#include "Classes/Locations/Island/LC_Backyard.h"

#include "Classes/Sessions/Scripts/Room.h"

void LC_Backyard::onLocationOpened() { addDoors("GREENHOUSE", {"anim_doors"}, "idle_1"); }

const SceneLogic<LC_Backyard> backyardLocation{"BACKYARD", {"DEFAULT", "NIGHT", "STORM_DAY", "STORM_NIGHT", "EXPLORATION"}};
