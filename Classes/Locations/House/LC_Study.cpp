/*
 * Registers one door node each for the library and the master suite on opening.
 */
#include "Classes/Locations/House/LC_Study.h"

#include "Classes/Sessions/Scripts/Room.h"

void LC_Study::onLocationOpened() {
    addDoors("LIBRARY", {"anim_door_r"});
    addDoors("MASTER_SUITE", {"anim_door_l"});
}

const SceneLogic<LC_Study> studyLocation{"STUDY", {"DEFAULT", "NIGHT", "EXPLORATION"}};
