/*
 * Hides the raincoat on opening if CS_ROPE_CLIMB has already ended.
 */
#include "Classes/Locations/LC_ForestSuite.h"

#include "Classes/Rooms/Room.h"

void LC_ForestSuite::onLocationOpened() {
    if (after("CS_ROPE_CLIMB@END")) hide("sofa/raincoat");
}

const SceneLogic<LC_ForestSuite> forestSuiteLocation{"FOREST", {"DEFAULT", "NIGHT"}};
