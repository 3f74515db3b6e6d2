#include "Classes/Locations/House/LC_Study.h"
#include "Classes/Rooms/MemoryScene.h"

// Razore finds the letter in Zivuz's desk. In the last act she reports to him here, at night.
class MEM_Razore_Study : public MemoryScene<LC_Study> {
    static constexpr ActFlag drawerSeen{"DRAWER_STATE"}, documentTaken{"CU_DESK_DOC_FINDED"};
    static constexpr const char* drawerNodePath = "clipping/background/anim_drawer";

    void setUpScene() override {
        if (!isAct(3)) return;
        if (between("BB_M_03_18@END", "DLG_MEM3_D4@END")) placeHere("CHAR_ZIVUZ");
        else removeCharFromCurrentScene("CHAR_ZIVUZ");
    }

    void updateSceneDynamicState() override {
        if (isAct(1)) {
            setEnabled("cr_cu_desk", after("BB_M_03_02@END") && !documentTaken);
            setEnabled("cr_table", !documentTaken && before("BB_M_03_02@END"));
            if (between("BB_M_03_01@END", "BB_M_03_02@END")) return showStoryBBT("BB_M_03_02");
            if (documentTaken && before("CS_MEM_THE_LETTER@END")) return runCutscene("CS_MEM_THE_LETTER");
        }
        if (isAct(3) && after("BB_M_03_18@END")) {
            if (before("DLG_MEM3_D4@END")) return runStoryDialog("DLG_MEM3_D4");
            if (before("BB_M_03_05@END")) return showStoryBBT("BB_M_03_05");
            if (before("BB_M_03_33@END")) return showStoryBBT("BB_M_03_33");
            if (before("BB_M_03_19@END")) return showStoryBBT("BB_M_03_19");
            if (!isBeingLeft()) finishAct();
        }
    }

    void onAttentionPointerEnded() override {
        MemoryScene::onAttentionPointerEnded();
        continueStory();
    }

    // --- The desk

    void onCatcherClickUp(Name catcher) override {
        if (catcher == "cr_cu_desk") openCloseupFrom("cu_desk");
    }

    void onCloseupBeforeOpened(Name closeup) override {
        if (closeup != "cu_desk" || !drawerSeen || documentTaken) return;
        loop(cu(drawerNodePath), "idle_2");
        disable(cu("cr_drawer"));
        enable(cu("cr_document"));
    }

    void onCloseupOpened(Name closeup) override {
        if (closeup != "cu_desk" || drawerSeen) return;
        play(cu(drawerNodePath), "idle_1");
        enable(cu("cr_drawer"));
    }

    void onCloseupCatcherClickUp(Name closeup, Name catcher) override {
        if (closeup != "cu_desk") return;
        if (catcher == "cr_drawer") openDrawer();
        if (catcher == "cr_document") takeDocument();
    }

    void openDrawer() {
        disable(cu("cr_drawer"));
        play(cu(drawerNodePath), "action_1").then([this] { play(cu(drawerNodePath), "idle_2").then([this] { lookCloser(); }); });
    }

    void lookCloser() {
        if (!checkCUName("cu_desk")) return;
        act(cu("clipping"), "zoom_in").locked().then([this] {
            completeHint("MEM_RAZORE_STUDY", "TO_STUDY_IN_CU");
            showStoryBBT("BB_M_03_20");
        });
    }

    void lookAway() {
        if (!checkCUName("cu_desk")) return;
        act(cu("clipping"), "zoom_out").locked().then([this] {
            disable(cu("cr_drawer"));
            enable(cu("cr_document"));
            drawerSeen.set();
        });
    }

    void takeDocument() {
        disable(cu("cr_document"));
        documentTaken.set();
        play(cu(drawerNodePath), "action_2").then([this] {
            play(cu(drawerNodePath), "idle_3").then([this] { act(cu(drawerNodePath), "delay").then([this] { closeCU(); }); });
        });
    }

    void onCloseupClosed(Name closeup) override {
        if (closeup == "cu_desk" && isAct(1) && documentTaken) continueStory();
    }

    // --- Dialogs, texts and comics

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_MEM3_D4") runCurtain("AFTER_DLG_MEM3_D4", 0.3f, 0, 0.3f);
    }

    void onSceneCurtainFadeInFinish(Name curtain) override {
        MemoryScene::onSceneCurtainFadeInFinish(curtain);
        if (curtain == "AFTER_DLG_MEM3_D4") sendAway("CHAR_ZIVUZ");
    }

    void onSceneCurtainFadeOutFinish(Name curtain) override {
        MemoryScene::onSceneCurtainFadeOutFinish(curtain);
        if (curtain == "AFTER_DLG_MEM3_D4") continueStory();
    }

    void onBlackBarFinish(Name text) override {
        if (text == "BB_M_03_20") lookAway();
        if (isOneOf(text, {"BB_M_03_02", "BB_M_03_05", "BB_M_03_33", "BB_M_03_19"})) continueStory();
    }

    void onCSFinishShowLastPage(Name cutscene) override {
        if (cutscene != "CS_MEM_THE_LETTER") return MemoryScene::onCSFinishShowLastPage(cutscene);
        if (before("RAZORE_ACT_1_END")) finishActWith(cutscene);
    }
};

const SceneLogic<MEM_Razore_Study> memRazoreStudy{"STUDY", {"MEM_RAZORE_D", "MEM_RAZORE_N"}};
