#include "Classes/Locations/House/LC_DinningHall.h"
#include "Classes/Rooms/MemoryScene.h"

// Q carries the last seedling in out of the storm. By the morning it has bloomed.
class MEM_Q_DinningHall : public MemoryScene<LC_DinningHall> {
    static constexpr ActFlag plantTaken{"MIRACULUS_NEW_TAKEN"};

    void setUpScene() override {
        if (!isAct(3)) return;
        if (before("CS_MEM_INTO_THE_STORM@END")) runCSPlayer("CS_MEM_INTO_THE_STORM", false);
        updateCharIdleState();
    }

    void updateCharIdleState() {
        if (after("CS_MEM_MIRACULUS_BLOOMS@END")) return removeCharFromCurrentScene("CHAR_ZIVUZ");
        if (!isHere("CHAR_ZIVUZ")) placeHere("CHAR_ZIVUZ");
        loop("CHAR_ZIVUZ", after("DLG_MEM1_D7@END") ? "idle_2" : "idle_1");
    }

    void updateSceneDynamicState() override {
        if (!isAct(3) || before("CS_MEM_INTO_THE_STORM@END")) return;
        if (before("DLG_MEM1_D7@END")) return runStoryDialog("DLG_MEM1_D7");
        if (before("CS_MEM_MIRACULUS_BLOOMS@END")) return runCSPlayer("CS_MEM_MIRACULUS_BLOOMS", false);
        playAmbient("DINING_DAY");
        if (once(plantTaken)) {
            receive("MIRACULUS_NEW");
            return checkReceivedItems();
        }
        if (between("MIRACULUS_NEW@TAKEN", "BB_M_01_34@END")) showStoryBBT("BB_M_01_34");
    }

    void onItemReceivedWndClosed() override {
        if (plantTaken) showStoryBBT("BB_M_01_34");
    }

    // --- Dialogs and comics

    void onDialogSpeechMarkTriggered(Name dialog, Name mark) override {
        if (dialog == "DLG_MEM1_D7" && mark == "ON_Q") play("CHAR_ZIVUZ", "action_1").thenLoop("idle_2");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_MEM1_D7") showTitleCard("TT_MEM_Q_02");
    }

    void onTransitionEffectHideBegin(Name effect) override {
        MemoryScene::onTransitionEffectHideBegin(effect);
        if (effect == "TT_MEM_Q_02") continueStory();
    }

    void onCSFinishShowLastPage(Name cutscene) override {
        MemoryScene::onCSFinishShowLastPage(cutscene);
        if (cutscene == "CS_MEM_MIRACULUS_BLOOMS") removeCharFromCurrentScene("CHAR_ZIVUZ");
    }

    void onCSEnded(Name cutscene) override {
        MemoryScene::onCSEnded(cutscene);
        if (cutscene == "CS_MEM_INTO_THE_STORM") updateCharIdleState();
        if (isOneOf(cutscene, {"CS_MEM_INTO_THE_STORM", "CS_MEM_MIRACULUS_BLOOMS"})) continueStory();
    }
};

const SceneLogic<MEM_Q_DinningHall> memQDinningHall{"DINNING_HALL", {"MEM_Q"}};
