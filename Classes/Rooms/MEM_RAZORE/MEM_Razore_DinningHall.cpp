#include "Classes/Cutscenes/TranstionCSManager.h"
#include "Classes/Locations/House/LC_DinningHall.h"
#include "Classes/Rooms/MEM_RAZORE/Nightfall.h"
#include "Classes/Rooms/MemoryScene.h"
#include "Classes/Sessions/CharactersManager.h"

// Zivuz leaves the table early, and on her way out Razore overhears a phone call. The next day she names her price here.
class MEM_Razore_DinningHall : public MemoryScene<LC_DinningHall> {
    void setUpScene() override {
        passNightOn("FOYER");
        const sCharacterGameState* vovir = CharactersManager::getInstance().getCharState("CHAR_VOVIR");
        if (after("CS_MEM_RAZORE_BLACKMAILS_VOVIR@START") && vovir && vovir->sceneID == "BASEMENT_HALL" && vovir->modeID == "MEM_RAZORE") sendAway("CHAR_VOVIR");
        if (!isAct(2) || after("RAZORE_FADE_ENDS")) return;
        placeHere("CHAR_ZIVUZ");
        loop("CHAR_ZIVUZ", "idle_1");
    }

    void updateSceneDynamicState() override {
        if (isAct(2)) {
            if (before("DLG_MEM3_D2@END")) return runStoryDialog("DLG_MEM3_D2");
            if (before("RAZORE_FADE_ENDS")) return runCurtain("AFTER_DLG_MEM3_D2", 0.3f, 0, 0.3f);
            if (before("BB_M_03_32@END")) return showStoryBBT("BB_M_03_32");
        }
        if (isAct(3) && after("CS_MEM_RAZORE_BLACKMAILS_VOVIR@END")) {
            // Else it would be on the way in again when an act is replayed.
            TranstionCSManager::getInstance().addTransitionCS("DINNING_HALL", "MEM_RAZORE", "", TranstionCSManager::TT_NONE);
            if (before("BB_M_03_04@END")) return showStoryBBT("BB_M_03_04");
            if (before("BB_M_03_18@END")) return showStoryBBT("BB_M_03_18");
        }
    }

    // --- Dialogs, texts and comics

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_MEM3_D2") continueStory();
    }

    void onSceneCurtainFadeInFinish(Name curtain) override {
        MemoryScene::onSceneCurtainFadeInFinish(curtain);
        if (curtain == "AFTER_DLG_MEM3_D2") sendAway("CHAR_ZIVUZ");
    }

    void onSceneCurtainFadeOutFinish(Name curtain) override {
        MemoryScene::onSceneCurtainFadeOutFinish(curtain);
        if (curtain != "AFTER_DLG_MEM3_D2") return;
        reportOnce("RAZORE_FADE_ENDS");
        showStoryBBT("BB_M_03_32");
    }

    void onBlackBarFinish(Name text) override {
        if (text == "BB_M_03_04") showStoryBBT("BB_M_03_18");
        if (text == "BB_M_03_18") profile().setSceneMode("FOYER", "MEM_RAZORE_N");
    }

    void onCSFinishShowLastPage(Name cutscene) override {
        if (cutscene != "CS_MEM_JANETS_PHONE_CALL") return MemoryScene::onCSFinishShowLastPage(cutscene);
        MemoryScene::onCSEnded(cutscene);
        finishAct();
    }

    void onCSEnded(Name cutscene) override {
        MemoryScene::onCSEnded(cutscene);
        if (cutscene == "CS_MEM_RAZORE_BLACKMAILS_VOVIR") continueStory();
    }

    // --- Leaving. In the second act every way out leads to the phone call.

    void onBeforeTeleportToScene(std::string&, std::string&) override {
        if (!between("RAZORE_ACT_2_START", "RAZORE_ACT_2_END")) return;
        setIsNeedToOpenNewScene(false);
        runCutscene("CS_MEM_JANETS_PHONE_CALL");
    }
};

const SceneLogic<MEM_Razore_DinningHall> memRazoreDinningHall{"DINNING_HALL", {"MEM_RAZORE"}};
