#include "Classes/Locations/Island/LC_AbandonedHouse.h"
#include "Classes/Rooms/MemoryScene.h"

// Where Freddie's walk ends, and the fourth act with it.
class MEM_DIRUZO_AbandonedHouse : public MemoryScene<LC_AbandonedHouse> {
    void setUpScene() override {
        if (!isAct(4) || before("DLG_MEM5_D16@END")) return;
        if (after("CS_MEM_FREDDIES_MURDER@END")) return removeCharFromCurrentScene("CHAR_FREDDIE");
        if (isHere("CHAR_FREDDIE")) return;
        placeHere("CHAR_FREDDIE");
        loop("CHAR_FREDDIE", "idle_1");
    }

    void updateSceneDynamicState() override {
        if (!isAct(4)) return;
        if (before("CS_MEM_LIKE_LAMB_SLAUGHTE@END")) return runCSPlayer("CS_MEM_LIKE_LAMB_SLAUGHTE", false);
        if (before("DLG_MEM5_D17@END")) return runStoryDialog("DLG_MEM5_D17");
        if (before("CS_MEM_FREDDIES_MURDER@END")) return runCutscene("CS_MEM_FREDDIES_MURDER", false);
        finishAct(); // the game was closed on the last page
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_MEM5_D17") continueStory();
    }

    void onCSEnded(Name cutscene) override {
        MemoryScene::onCSEnded(cutscene);
        if (cutscene == "CS_MEM_LIKE_LAMB_SLAUGHTE") continueStory();
        if (cutscene == "CS_MEM_FREDDIES_MURDER") finishAct();
    }
};

const SceneLogic<MEM_DIRUZO_AbandonedHouse> memDiruzoAbandonedHouse{"ABANDONED_HOUSE", {"MEM_DIRUZO"}};
