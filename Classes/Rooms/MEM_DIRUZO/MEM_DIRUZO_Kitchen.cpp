#include "Classes/Locations/House/LC_Kitchen.h"
#include "Classes/Rooms/MEM_DIRUZO/DiruzoDeeds.h"
#include "Classes/Rooms/MemoryScene.h"

// Bird is cooking next to the security office. Diruzo fetches her garlic to be rid of her.
class MEM_DIRUZO_Kitchen : public MemoryScene<LC_Kitchen> {
    bool isBirdDue() const { return isAct(1) && diruzo::phoneTaken && diruzo::greenKeyTaken; }
    static bool isGarlicFound() { return after("HO_FRIDGE@MEM_DIRUZO@COMPLETE"); }

    void setUpScene() override {
        if (!isBirdDue()) return;
        sideScenesDependences();
        updateSceneStaticState();
    }

    void sideScenesDependences() {
        if (after("DLG_MEM5_D5@END")) removeCharFromCurrentScene("CHAR_BIRD");
        else if (!isHere("CHAR_BIRD")) placeHere("CHAR_BIRD");
    }

    void updateSceneStaticState() {
        if (after("GARLIC@USED")) {
            loop("CHAR_BIRD", "idle_1");
            return disable("cr_bird", "cr_bird_dlg");
        }
        if (isGarlicFound() && after("DLG_MEM5_D4@END")) return askForGarlic();
        loop("CHAR_BIRD", isGarlicFound() ? "idle_2" : "idle_1");
    }

    void updateSceneDynamicState() override {
        if (!isAct(1)) return;
        if (isGarlicFound()) {
            if (between("GARLIC@USED", "DLG_MEM5_D5@END")) return runStoryDialog("DLG_MEM5_D5");
            if (between("GARLIC@USED", "BB_M_05_11@END")) return showStoryBBT("BB_M_05_11");
            if (between("BB_M_05_11@END", "BB_M_05_12@END")) return showStoryBBT("BB_M_05_12");
            if (before("DLG_MEM5_D4@END")) return runStoryDialog("DLG_MEM5_D4");
        } else if (isBirdDue() && before("DLG_MEM5_D3@END")) {
            play("CHAR_BIRD", "action_1").thenLoop("idle_2");
            runStoryDialog("DLG_MEM5_D3");
        }
    }

    void askForGarlic() {
        play("CHAR_BIRD", "action_2").thenLoop("idle_3");
        enable("cr_bird", "cr_bird_dlg");
    }

    void onQVCharSATouched(Name character, Name) override {
        if (character == "CHAR_BIRD") chat({{after("DLG_MEM5_D4@END"), "DLG_MEM5_IDLE_BIRD_02"}, {after("DLG_MEM5_D3@END"), "DLG_MEM5_IDLE_BIRD_01"}});
    }

    void onInvItemConsumed(Name item) override {
        if (item != "GARLIC" || !isEnabled("cr_bird")) return;
        disable("cr_bird", "cr_bird_dlg");
        play("CHAR_BIRD", "action_3").thenLoop("idle_1");
        runStoryDialog("DLG_MEM5_D5");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_MEM5_IDLE_BIRD_02") continueStory();
        if (dialog == "DLG_MEM5_D4") askForGarlic();
        if (dialog == "DLG_MEM5_D5") runCurtain("REMOVE_BIRD");
    }

    void onSceneCurtainFadeInFinish(Name curtain) override {
        MemoryScene::onSceneCurtainFadeInFinish(curtain);
        if (curtain != "REMOVE_BIRD") return;
        removeCharFromCurrentScene("CHAR_BIRD");
        stopCasualSound("MEM_M_KITCHEN", "BIRD_WORK");
    }

    void onSceneCurtainFadeOutFinish(Name curtain) override {
        MemoryScene::onSceneCurtainFadeOutFinish(curtain);
        if (curtain == "REMOVE_BIRD") showStoryBBT("BB_M_05_11");
    }

    void onBlackBarFinish(Name text) override {
        if (text == "BB_M_05_11") showStoryBBT("BB_M_05_12");
    }

    void onCSEnded(Name cutscene) override {
        MemoryScene::onCSEnded(cutscene);
        if (cutscene == "CS_MEM_DIRUZO_PERSPECTIVE") showStoryBBT("BB_M_05_01");
    }
};

const SceneLogic<MEM_DIRUZO_Kitchen> memDiruzoKitchen{"KITCHEN", {"MEM_DIRUZO"}};
