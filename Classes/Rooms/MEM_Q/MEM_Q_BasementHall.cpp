#include "Classes/Locations/House/LC_Foyer.h"
#include "Classes/Rooms/MemoryScene.h"

// Q only passes through.
class MEM_Q_BasementHall : public MemoryScene<LC_Foyer> {};

const SceneLogic<MEM_Q_BasementHall> memQBasementHall{"BASEMENT_HALL", {"MEM_Q"}};
