#include "Classes/Locations/House/LC_ForestSuite.h"
#include "Classes/Rooms/MemoryScene.h"

// Zod comforts Vovir, who shows him a book of poems from her handbag.
class MEM_Zod_ForestSuite : public MemoryScene<LC_ForestSuite> {
    static constexpr ActFlag bagOpen{"CU_HANDBAG_OPENED"}, handbagDone{"CU_HANDBAG_COMPLETED"};
    static constexpr const char* bag = "clipping/anim_bag";

    static bool hasShared() { return after("CS_MEM_SHARING_MEMORY_A@END") || after("CS_MEM_SHARING_MEMORY_B@END"); }
    static bool isComforted() { return after("DLG_MEM4_D2A@END") || after("DLG_MEM4_D2B@END"); }

    void setUpScene() override {
        if (!isAct(1)) return;
        if (!isHere("CHAR_VOVIR")) placeHere("CHAR_VOVIR");
        if (before("DLG_MEM4_D1@END") && memories().isMemTransitionRunning()) playSound("VOVIR_CRY");
        loop("CHAR_VOVIR", after("DLG_MEM4_D1@END") ? "idle_4" : "idle_1");
        if (!handbagDone) updateBagOnChair();
    }

    void updateBagOnChair() {
        setShown("chair3/green_bag", !bagOpen);
        setShown("chair3/green_bag_open", bagOpen);
    }

    void updateSceneDynamicState() override {
        if (!isAct(1)) return;
        if (before("DLG_MEM4_D1@END")) return runStoryDialog("DLG_MEM4_D1");
        if (!hasShared() && after("RANCHO@CHOICE")) return runCutscene("CS_MEM_SHARING_MEMORY_A");
        if (!hasShared() && after("WORSE@CHOICE")) return runCutscene("CS_MEM_SHARING_MEMORY_B");
        if (!hasShared()) return;
        if (!isComforted()) return runStoryDialog(after("CS_MEM_SHARING_MEMORY_A@END") ? "DLG_MEM4_D2A" : "DLG_MEM4_D2B");
        if (!handbagDone) return enable("cr_cu_handbag", "cr_vovir_1");
        if (before("CS_MEM_THE_POEM@END")) leaveForGarden();
    }

    void onQVCharSATouched(Name character, Name) override {
        if (character == "CHAR_VOVIR" && isComforted() && !handbagDone) runIdleDialog("DLG_MEM4_IDLE_VOVIR_01");
    }

    // --- The handbag

    void onCatcherClickUp(Name catcher) override {
        if (catcher == "cr_cu_handbag" && !handbagDone) openCloseupFrom("cu_handbag");
    }

    void onCloseupBeforeOpened(Name closeup) override {
        if (closeup != "cu_handbag") return;
        if (bagOpen) play(cu(bag), "idle_2");
        else loop(cu(bag), "idle_1");
        enable(cu(bagOpen ? "cr_book" : "cr_bag"), cu("cr_all"));
    }

    void onCloseupCatcherClickUp(Name closeup, Name catcher) override {
        if (closeup != "cu_handbag") return;
        if (catcher == "cr_all") showIdleBBT(bagOpen ? "BB_M_04_41" : "BB_M_04_54");
        if (catcher == "cr_bag") openBag();
        if (catcher == "cr_book") readBook();
    }

    void openBag() {
        completeHint("MEM4_ACT1_FOREST", "FOREST_IN_CU");
        bagOpen.set();
        play(cu(bag), "action_1").thenLoop("idle_2").then([this] { updateBagOnChair(); });
        disable(cu("cr_bag"));
        enable(cu("cr_book"));
    }

    void readBook() {
        disable(cu("cr_book"));
        play(cu(bag), "action_2").then([this] { play(cu(bag), "idle_3").then([this] { finishHandbag(); }); });
    }

    void finishHandbag() {
        handbagDone.set();
        act(cu(bag), "delay").locked();
        isRoomCUOpen() ? closeCU() : continueStory();
    }

    void onCloseupClosed(Name closeup) override {
        if (closeup == "cu_handbag" && handbagDone) continueStory();
    }

    // --- Dialogs and comics

    void onDialogSpeechMarkTriggered(Name dialog, Name mark) override {
        if (dialog != "DLG_MEM4_D1") return;
        if (mark == "CRY") play("CHAR_VOVIR", "action_3").thenLoop("idle_1");
        if (mark == "ANGRY") play("CHAR_VOVIR", "action_2").thenLoop("idle_3");
        if (mark == "ON_ZOD") play("CHAR_VOVIR", "action_1").thenLoop("idle_2");
        if (mark == "ON_ZOD_2") play("CHAR_VOVIR", "action_5").thenLoop("idle_4");
    }

    void onDialogCompleted(Name dialog) override {
        if (isOneOf(dialog, {"DLG_MEM4_D1", "DLG_MEM4_D2A", "DLG_MEM4_D2B"})) continueStory();
    }

    void onCSFinishShowLastPage(Name cutscene) override {
        MemoryScene::onCSFinishShowLastPage(cutscene);
        if (cutscene.starts_with("CS_MEM_SHARING_MEMORY")) loop("CHAR_VOVIR", "idle_4");
    }

    void onCSEnded(Name cutscene) override {
        MemoryScene::onCSEnded(cutscene);
        if (cutscene.starts_with("CS_MEM_SHARING_MEMORY")) continueStory();
    }

    // --- Leaving

    void leaveForGarden() {
        disable("cr_cu_handbag", "cr_vovir_1");
        unlockScene("GARDEN");
        addTransitionCS("GARDEN", "MEM_ZOD", "CS_MEM_THE_POEM", OnTheWay::Mandatory);
        teleportToScene("GARDEN", "MEM_ZOD");
    }

    void onLeaveCurrentScene(Name nextScene) override {
        MemoryScene::onLeaveCurrentScene(nextScene);
        if (handbagDone && nextScene == "GARDEN") removeCharFromCurrentScene("CHAR_VOVIR");
    }
};

const SceneLogic<MEM_Zod_ForestSuite> memZodForestSuite{"FOREST", {"MEM_ZOD"}};
