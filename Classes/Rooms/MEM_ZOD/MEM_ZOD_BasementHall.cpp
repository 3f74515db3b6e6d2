#include "Classes/Locations/House/LC_BasementHall.h"
#include "Classes/Rooms/MemoryScene.h"

// Zod only passes through, on his way to the kitchen.
class MEM_ZOD_BasementHall : public MemoryScene<LC_BasementHall> {};

const SceneLogic<MEM_ZOD_BasementHall> memZodBasementHall{"BASEMENT_HALL", {"MEM_ZOD"}};
