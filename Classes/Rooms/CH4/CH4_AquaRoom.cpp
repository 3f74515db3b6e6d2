// Radoz's own suite, where nothing happens until she goes to bed.

#include "Classes/Locations/LC_AquariumRoom.h"
#include "Classes/Rooms/Room.h"

class CH4_AquaRoom : public LC_AquariumRoom {
    void onLCLogicOpened() override { continueStory(); }
};

const SceneLogic<CH4_AquaRoom> ch4AquaRoom{"AQUA_ROOM", {"CH4"}};
