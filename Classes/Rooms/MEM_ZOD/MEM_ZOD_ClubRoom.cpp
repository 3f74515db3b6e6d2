#include "Classes/Locations/House/LC_ClubRoom.h"
#include "Classes/Rooms/MEM_ZOD/ZodsNight.h"
#include "Classes/Rooms/MemoryScene.h"

// Diruzo can't sleep either. Zod fetches the whiskey, and they drink to it.
class MEM_ZOD_ClubRoom : public MemoryScene<LC_ClubRoom> {
    static constexpr ActFlag bottleTaken{"WHISKEY_BOTTLE_TAKEN"}, bottlePlaced{"WHISKEY_BOTTLE_PLACED"};
    static constexpr const char* whiskey = "clip_anim/anim_whiskey";

    void setUpScene() override {
        if (!isAct(2)) return;
        if (after("BB_M_04_05@END") && !isHere("CHAR_DIRUZO")) placeHere("CHAR_DIRUZO");
        loop("CHAR_DIRUZO", "idle_1");
        updateSceneStaticState();
    }

    void updateSceneStaticState() {
        setEnabled("cr_cu_whiskey_bottle", after("DLG_MEM4_D4@END") && !bottleTaken);
        setEnabled("cr_diruzo_1", after("DLG_MEM4_D4@END") && !bottlePlaced);
        setEnabled("cr_table", bottleTaken && !bottlePlaced);
        if (Node* table = nodeOf("cr_table"); table && bottleTaken) table->setCustomID("WHISKEY_BOTTLE");
        if (bottleTaken) hide("cu_glass", "cu_bottle");
        setShown("whiskey_kit", bottlePlaced);
        if (after("CS_MEM_THE_TOAST@END")) show("glass_1");
    }

    void updateSceneDynamicState() override {
        if (!isAct(2)) return;
        if (between("BB_M_04_05@END", "DLG_MEM4_D4@END")) return runStoryDialog("DLG_MEM4_D4");
        if (bottlePlaced && before("CS_MEM_THE_TOAST@END")) return pour();
        if (between("CS_MEM_THE_TOAST@END", "DLG_MEM4_D5@END")) return runStoryDialog("DLG_MEM4_D5");
        if (between("DLG_MEM4_D5@END", "CS_MEM_GET_A_ROOM@END")) return runCutscene("CS_MEM_GET_A_ROOM");
    }

    void onCatcherClickUp(Name catcher) override {
        LC_ClubRoom::onCatcherClickUp(catcher);
        if (catcher == "cr_cu_whiskey_bottle" && !bottleTaken) openCloseupFrom("cu_whiskey_bottle");
        if (catcher == "cr_diruzo_1") chat({{bottleTaken, "DLG_MEM4_IDLE_DIRUZO_04"}, {after("DLG_MEM4_D4@END"), "DLG_MEM4_IDLE_DIRUZO_01"}});
    }

    // --- The bottle

    void onCloseupOpened(Name closeup) override {
        if (closeup != "cu_whiskey_bottle" || bottleTaken) return;
        loop(cu(whiskey), "idle_1");
        enable(cu("cr_glass_bottle"));
        disable(cu("cr_all_close_up"));
    }

    void onCloseupCatcherClickUp(Name, Name catcher) override {
        if (catcher != "cr_glass_bottle" || !once(bottleTaken)) return;
        receive("WHISKEY_BOTTLE");
        disable(cu("cr_glass_bottle"), cu("cr_all_close_up"));
        play(cu(whiskey), "action_1").thenLoop("idle_2");
        act(cu(whiskey), "delay").then([this] {
            if (getCU()) showStoryBBT("BB_M_04_08");
        });
    }

    void onBlackBarFinish(Name text) override {
        if (text == "BB_M_04_08") closeCU();
    }

    void onCloseupClosed(Name closeup) override {
        if (closeup == "cu_whiskey_bottle") updateSceneStaticState();
    }

    void onInvItemConsumed(Name item) override {
        if (item != "WHISKEY_BOTTLE" || !isEnabled("cr_table")) return;
        bottlePlaced.set();
        updateSceneStaticState();
        pour();
    }

    void pour() {
        act("whiskey_kit", "anim").hudLocked().then([this] { runCutscene("CS_MEM_THE_TOAST"); });
    }

    // --- Dialogs and comics

    void onDialogSpeechMarkTriggered(Name dialog, Name mark) override {
        if (dialog != "DLG_MEM4_D5") return;
        if (mark == "NEUTRAL") play("CHAR_DIRUZO", "action_1").thenLoop("idle_2");
        if (mark == "SMILE") play("CHAR_DIRUZO", "action_2").then([this] { play("CHAR_DIRUZO", "action_3").thenLoop("idle_4"); });
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_MEM4_D4") updateSceneStaticState();
        if (dialog != "DLG_MEM4_D5") return;
        zodsNight.set(after("BUSINESS@CHOICE") ? ZodsNight::Alliance : ZodsNight::Beginning);
        continueStory();
    }

    void onCSFinishShowLastPage(Name cutscene) override {
        MemoryScene::onCSFinishShowLastPage(cutscene);
        if (cutscene == "CS_MEM_THE_TOAST") {
            setCharState("CHAR_DIRUZO", "State2");
            loop("CHAR_DIRUZO", "idle_1");
            show("glass_1");
        }
        if (cutscene != "CS_MEM_GET_A_ROOM") return;
        MemoryScene::onCSEnded(cutscene);
        finishAct();
    }

    void onCSEnded(Name cutscene) override {
        MemoryScene::onCSEnded(cutscene);
        if (cutscene == "CS_MEM_THE_TOAST") continueStory();
    }
};

const SceneLogic<MEM_ZOD_ClubRoom> memZodClubRoom{"CLUB_ROOM", {"MEM_ZOD"}};
