#include "Classes/Locations/Island/LC_Terrace.h"
#include "Classes/Rooms/MemoryScene.h"

// Diruzo and Freddie watch the boat go down.
class MEM_DIRUZO_Terrace : public MemoryScene<LC_Terrace> {
    void setUpScene() override {
        if (!isAct(4)) return;
        sideScenesDependences();
        updateSceneStaticState();
    }

    void sideScenesDependences() {
        if (after("DLG_MEM5_D14@END")) removeCharFromCurrentScene("CHAR_FREDDIE");
        else if (!isHere("CHAR_FREDDIE")) placeHere("CHAR_FREDDIE");
    }

    void updateSceneStaticState() {
        setSlotShown("anim_sea", "ship", false);
        if (before("CS_MEM_WATCHING_THE_BOAT@END")) runCSPlayer("CS_MEM_WATCHING_THE_BOAT", false);
        if (before("DLG_MEM5_D14@END")) loop("CHAR_FREDDIE", "idle");
    }

    void updateSceneDynamicState() override {
        if (!isAct(4) || before("CS_MEM_WATCHING_THE_BOAT@END")) return;
        if (before("DLG_MEM5_D14@END")) return runStoryDialog("DLG_MEM5_D14");
        if (before("BB_M_05_45@END")) return showStoryBBT("BB_M_05_45");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_MEM5_D14") runCurtain("REMOVE_FREDDIE");
    }

    void onSceneCurtainFadeInFinish(Name curtain) override {
        MemoryScene::onSceneCurtainFadeInFinish(curtain);
        if (curtain == "REMOVE_FREDDIE") removeCharFromCurrentScene("CHAR_FREDDIE");
    }

    void onSceneCurtainFadeOutFinish(Name curtain) override {
        MemoryScene::onSceneCurtainFadeOutFinish(curtain);
        if (curtain == "REMOVE_FREDDIE") continueStory();
    }

    void onBlackBarFinish(Name text) override {
        if (text == "BB_M_05_45") continueStory();
    }

    void onCSEnded(Name cutscene) override {
        MemoryScene::onCSEnded(cutscene);
        if (cutscene == "CS_MEM_WATCHING_THE_BOAT") continueStory();
    }
};

const SceneLogic<MEM_DIRUZO_Terrace> memDiruzoTerrace{"TERRACE", {"MEM_DIRUZO"}};
