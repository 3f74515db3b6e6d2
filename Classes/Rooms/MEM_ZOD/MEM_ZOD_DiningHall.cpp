#include "Classes/Locations/House/LC_DinningHall.h"
#include "Classes/Rooms/MemoryScene.h"

// Zod only passes through, to the basement and later to the club room.
class MEM_ZOD_DiningHall : public MemoryScene<LC_DinningHall> {};

const SceneLogic<MEM_ZOD_DiningHall> memZodDiningHall{"DINNING_HALL", {"MEM_ZOD"}};
