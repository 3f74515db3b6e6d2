/*
 * Hides the raincoat when the suite opens, once CS_ROPE_CLIMB has ended.
 */
#include "Classes/Locations/House/LC_ForestSuite.h"

#include "Classes/Sessions/Scripts/Room.h"

void LC_ForestSuite::onLocationOpened() {
    if (after("CS_ROPE_CLIMB@END")) hide("sofa/raincoat");
}

const SceneLogic<LC_ForestSuite> forestSuiteLocation{"FOREST", {"DEFAULT", "NIGHT"}};
