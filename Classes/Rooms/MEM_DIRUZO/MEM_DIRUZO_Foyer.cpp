#include "Classes/Locations/House/LC_Foyer.h"
#include "Classes/Rooms/MemoryScene.h"

// If Diruzo hasn't thought of the gun in the corridor, she does here.
class MEM_DIRUZO_Foyer : public MemoryScene<LC_Foyer> {
    void updateSceneDynamicState() override {
        if (isAct(5) && between("BB_M_05_24@END", "BB_M_05_25@END")) showStoryBBT("BB_M_05_25");
    }
};

const SceneLogic<MEM_DIRUZO_Foyer> memDiruzoFoyer{"FOYER", {"MEM_DIRUZO_D", "MEM_DIRUZO_N", "MEM_DIRUZO_S"}};
