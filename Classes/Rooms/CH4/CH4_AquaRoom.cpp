// Radoz's own suite, where nothing happens until she goes to bed.

#include "Classes/Locations/House/LC_AquariumRoom.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH4_AquaRoom : public LC_AquariumRoom {
    void onLCLogicOpened() override { continueStory(); }
};

const SceneLogic<CH4_AquaRoom> ch4AquaRoom{"AQUA_ROOM", {"CH4"}};
