#include "Classes/Locations/House/LC_CaveRoom.h"
#include "Classes/Rooms/MEM_DIRUZO/DiruzoDeeds.h"
#include "Classes/Rooms/MemoryScene.h"

// Freddie has seen too much. Diruzo knows something about him too, and makes him her helper.
class MEM_DIRUZO_CaveSuite : public MemoryScene<LC_CaveRoom> {
    static bool isCaseGiven() { return after("ELECTRONIC_CASE_M@USED"); }

    void setUpScene() override {
        if (!isAct(2)) return;
        const char* state = after("CS_MEM_TRUTH_ABOUT_LUKAS@END") ? "State2" : "State1";
        isHere("CHAR_FREDDIE") ? setCharState("CHAR_FREDDIE", state) : placeHere("CHAR_FREDDIE", state);
    }

    void updateSceneDynamicState() override {
        if (!isAct(2)) return;
        setEnabled("cr_freddie_idle", after("DLG_MEM5_D8@END") && !isCaseGiven());
        setEnabled("cr_freddie", diruzo::caseTaken && !isCaseGiven());

        if (before("DLG_MEM5_D6@END")) return startleFreddie();
        if (before("CS_MEM_TRUTH_ABOUT_LUKAS@END")) return runCutscene("CS_MEM_TRUTH_ABOUT_LUKAS");
        if (before("DLG_MEM5_D7@END")) return runStoryDialog("DLG_MEM5_D7");
        if (before("CS_MEM_FREDDIE_ACCIDENT@END")) return runCutscene("CS_MEM_FREDDIE_ACCIDENT");
        if (before("DLG_MEM5_D8@END")) return runStoryDialog("DLG_MEM5_D8");
        if (!isCaseGiven()) return loop("CHAR_FREDDIE", diruzo::caseTaken ? "idle_2" : "idle_1");
        if (before("DLG_MEM5_D9@END")) {
            loop("CHAR_FREDDIE", "idle_3");
            return runStoryDialog("DLG_MEM5_D9");
        }
        if (before("CS_MEM_THE_DRAWING@END")) return runCutscene("CS_MEM_THE_DRAWING");
    }

    void startleFreddie() {
        play("CHAR_FREDDIE", "action_1").hudLocked().thenLoop("idle_2").then([this] { runStoryDialog("DLG_MEM5_D6"); });
    }

    void onCatcherClickUp(Name catcher) override {
        if (catcher != "cr_freddie_idle" || before("DLG_MEM5_D8@END")) return;
        chat({{!diruzo::caseTaken, "DLG_MEM5_IDLE_FREDDIE_01"}, {!isCaseGiven(), "DLG_MEM5_IDLE_FREDDIE_02"}});
    }

    void onInvItemConsumed(Name item) override {
        if (item == "ELECTRONIC_CASE_M" && isEnabled("cr_freddie")) play("CHAR_FREDDIE", "action_2").then([this] { continueStory(); });
    }

    void onDialogCompleted(Name dialog) override {
        if (isOneOf(dialog, {"DLG_MEM5_D6", "DLG_MEM5_D7", "DLG_MEM5_D8", "DLG_MEM5_D9"})) continueStory();
    }

    void onCSStartShowFirstPage(Name cutscene) override {
        if (cutscene == "CS_MEM_TRUTH_ABOUT_LUKAS") setCharState("CHAR_FREDDIE", "State2");
    }

    void onCSFinishShowLastPage(Name cutscene) override {
        cutscene == "CS_MEM_THE_DRAWING" ? finishActWith(cutscene) : MemoryScene::onCSFinishShowLastPage(cutscene);
    }

    void onCSEnded(Name cutscene) override {
        MemoryScene::onCSEnded(cutscene);
        if (isOneOf(cutscene, {"CS_MEM_TRUTH_ABOUT_LUKAS", "CS_MEM_FREDDIE_ACCIDENT"})) continueStory();
    }
};

const SceneLogic<MEM_DIRUZO_CaveSuite> memDiruzoCaveSuite{"CAVE_ROOM", {"MEM_DIRUZO"}};
