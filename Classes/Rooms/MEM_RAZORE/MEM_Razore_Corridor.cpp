#include "Classes/Locations/House/LC_Corridor.h"
#include "Classes/Rooms/MEM_RAZORE/Nightfall.h"
#include "Classes/Rooms/MemoryScene.h"

// The way to the study, by day and by night.
class MEM_Razore_Corridor : public MemoryScene<LC_Corridor> {
    void setUpScene() override { passNightOn("STUDY"); }
};

const SceneLogic<MEM_Razore_Corridor> memRazoreCorridor{"CORRIDOR", {"MEM_RAZORE_D", "MEM_RAZORE_N"}};
