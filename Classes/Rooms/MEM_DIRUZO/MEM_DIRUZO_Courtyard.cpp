#include "Classes/Locations/Island/LC_Courtyard.h"
#include "Classes/Rooms/MEM_DIRUZO/DiruzoDeeds.h"
#include "Classes/Rooms/MemoryScene.h"

// Where the first two acts begin. On her way back from the dish, Diruzo runs into Freddie.
class MEM_DIRUZO_Courtyard : public MemoryScene<LC_Courtyard> {
    bool isNeedToPlayAmbientOnStart() override { return !isAct(1) || after("CS_MEM_DIRUZO_PERSPECTIVE@END"); }

    void setUpScene() override {
        if (!isAct(1)) return;
        sideScenesDependences();
        updateSceneStaticState();
    }

    void sideScenesDependences() {
        if (after("DLG_MEM5_D1@END")) removeCharFromCurrentScene("CHAR_FREDDIE");
        else if (diruzo::dishRigged && !isHere("CHAR_FREDDIE")) placeHere("CHAR_FREDDIE");
    }

    void updateSceneStaticState() {
        if (before("CS_MEM_DIRUZO_PERSPECTIVE@END")) return runCSPlayer("CS_MEM_DIRUZO_PERSPECTIVE", false);
        if (after("BB_M_05_01@END")) unlockScene("CLIFFSIDE");
        if (diruzo::dishRigged) loop("CHAR_FREDDIE", "idle_1");
    }

    void updateSceneDynamicState() override {
        if (isAct(2) && before("BB_M_05_86@END")) return showStoryBBT("BB_M_05_86");
        if (!isAct(1) || before("CS_MEM_DIRUZO_PERSPECTIVE@END")) return;
        if (before("BB_M_05_01@END")) return showStoryBBT("BB_M_05_01");
        if (!diruzo::dishRigged) return;
        if (before("DLG_MEM5_D1@END")) return runStoryDialog("DLG_MEM5_D1");
        if (before("BB_M_05_02@END")) return showStoryBBT("BB_M_05_02");
        if (before("BB_M_05_03@END")) return showStoryBBT("BB_M_05_03");
        if (before("MEM_DIRUZO_Courtyard")) return showTitleCard("TT_MEM_M_01");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_MEM5_D1") runCurtain("REMOVE_FREDDIE");
    }

    void onSceneCurtainFadeInFinish(Name curtain) override {
        MemoryScene::onSceneCurtainFadeInFinish(curtain);
        if (curtain == "REMOVE_FREDDIE") removeCharFromCurrentScene("CHAR_FREDDIE");
    }

    void onSceneCurtainFadeOutFinish(Name curtain) override {
        MemoryScene::onSceneCurtainFadeOutFinish(curtain);
        if (curtain == "REMOVE_FREDDIE") showStoryBBT("BB_M_05_02");
    }

    void onBlackBarFinish(Name text) override {
        if (text == "BB_M_05_01") unlockScene("CLIFFSIDE");
        if (text == "BB_M_05_02") showStoryBBT("BB_M_05_03");
        if (text != "BB_M_05_03") return;
        unlockScene("POOL_PATIO");
        showTitleCard("TT_MEM_M_01");
        teleportToScene("POOL_PATIO", "MEM_DIRUZO_D");
    }

    void onCSEnded(Name cutscene) override {
        MemoryScene::onCSEnded(cutscene);
        if (cutscene == "CS_MEM_DIRUZO_PERSPECTIVE") showStoryBBT("BB_M_05_01");
    }
};

const SceneLogic<MEM_DIRUZO_Courtyard> memDiruzoCourtyard{"COURTYARD", {"MEM_DIRUZO", "MEM_DIRUZO_N", "MEM_DIRUZO_S"}};
