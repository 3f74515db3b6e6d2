/*
 * Repairs the watering deed on opening, and awards its achievement when the story reaches the
 * deed's finish point.
 */
#include "Classes/Locations/Island/LC_Greenhouse.h"

#include "Classes/Sessions/Scripts/Room.h"

void LC_Greenhouse::onLocationOpened() { repair(watering); }

void LC_Greenhouse::onStoryPointReached(Name point) {
    if (point == "LEYKA_ACTION_FINISH") achieve("ACH_FLOWER_GIRL");
}

const SceneLogic<LC_Greenhouse> greenhouseLocation{"GREENHOUSE", {"DEFAULT", "NIGHT", "STORM_DAY", "STORM_NIGHT", "EXPLORATION"}};
