#include "Classes/Cutscenes/TranstionCSManager.h"
#include "Classes/Locations/Island/LC_Garden.h"
#include "Classes/Rooms/MemoryScene.h"

// The poem has shaken Zod. The first act ends when he goes back to his suite.
class MEM_Zod_Garden : public MemoryScene<LC_Garden> {
    static constexpr ActFlag handbagDone{"CU_HANDBAG_COMPLETED"};

    void updateSceneDynamicState() override {
        if (!isAct(1) || !handbagDone) return;
        // Else it would be on the way in again in the next act.
        if (after("CS_MEM_THE_POEM@END")) TranstionCSManager::getInstance().addTransitionCS("GARDEN", "MEM_ZOD", "", TranstionCSManager::TT_NONE);
        if (before("BB_M_04_01@END")) showStoryBBT("BB_M_04_01");
        enable("cr_safary_gr");
        profile().setSceneMode("SAFARI", "MEM_ZOD_N");
    }

    void onBlackBarFinish(Name text) override {
        if (text == "BB_M_04_01") showStoryBBT("BB_M_04_02");
    }

    void onCSEnded(Name cutscene) override {
        MemoryScene::onCSEnded(cutscene);
        if (cutscene == "CS_MEM_THE_POEM") continueStory();
    }

    // What opens next is for the memories to say: the next act may not be bought.
    void onBeforeTeleportToScene(std::string& scene, std::string& mode) override {
        if (!isAct(1) || scene != "SAFARI" || mode != "MEM_ZOD_N") return;
        setIsNeedToOpenNewScene(false);
        finishAct();
    }
};

const SceneLogic<MEM_Zod_Garden> memZodGarden{"GARDEN", {"MEM_ZOD"}};
