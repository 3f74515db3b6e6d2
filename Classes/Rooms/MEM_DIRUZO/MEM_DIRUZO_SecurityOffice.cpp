#include "Classes/Locations/House/LC_Security.h"
#include "Classes/Rooms/MEM_DIRUZO/DiruzoDeeds.h"
#include "Classes/Rooms/MemoryScene.h"

// Diruzo wipes what the cameras have seen of her.
class MEM_DIRUZO_SecurityOffice : public MemoryScene<LC_Security> {
    void setUpScene() override {
        if (isAct(1) && between("CS_MEM_ERASING_SECURITY@END", "BB_M_05_13@END")) showStoryBBT("BB_M_05_13");
    }

    void updateSceneDynamicState() override {
        if (isAct(1) && diruzo::securityUnlocked && before("CS_MEM_ERASING_SECURITY@END")) runCSPlayer("CS_MEM_ERASING_SECURITY", false);
    }

    void onCSEnded(Name cutscene) override {
        MemoryScene::onCSEnded(cutscene);
        if (cutscene == "CS_MEM_ERASING_SECURITY") showStoryBBT("BB_M_05_13");
    }
};

const SceneLogic<MEM_DIRUZO_SecurityOffice> memDiruzoSecurityOffice{"SECURITY", {"MEM_DIRUZO"}};
