#include "Classes/Locations/House/LC_Foyer.h"
#include "Classes/Rooms/MEM_RAZORE/Nightfall.h"
#include "Classes/Rooms/MemoryScene.h"

// Razore passes through, by day and by night.
class MEM_Razore_Foyer : public MemoryScene<LC_Foyer> {
    void setUpScene() override { passNightOn("CORRIDOR"); }
};

const SceneLogic<MEM_Razore_Foyer> memRazoreFoyer{"FOYER", {"MEM_RAZORE_D", "MEM_RAZORE_N"}};
