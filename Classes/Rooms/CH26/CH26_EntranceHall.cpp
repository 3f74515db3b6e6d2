#include "Classes/Locations/LC_EntranceHall.h"
#include "Classes/Rooms/Room.h"

// Chapter 25 ends by coming down here.
const SceneLogic<LC_EntranceHall> ch26EntranceHall{"ENTRANCE_HALL", {"CH26"}};
