#include "Classes/Locations/House/LC_Safari.h"
#include "Classes/Rooms/MEM_ZOD/ZodsNight.h"
#include "Classes/Rooms/MemoryScene.h"
#include "engine/core/Random.h"

// At night Zod empties a bottle here. The morning after he finds a photo on the table, and Diruzo wants it.
class MEM_Zod_SafariSuite : public MemoryScene<LC_Safari> {
    static constexpr ActFlag whiskeyDrunk{"CU_WHISKEY_END"};
    static constexpr const char *scroll = "MEM_Zod_SafariSuite_Scroll", *whiskey = "clip_anim/anim_whiskey", *photo = "clip_anim/anim_photo";

    bool photoTaken = false, whiskeyTransitionRunning = false;

    static bool hasAsked() { return after("DLG_MEM4_D6A@END") || after("DLG_MEM4_D6B@END"); }

    void setUpScene() override {
        updateSceneStaticState();
        if (!isAct(3)) return;
        if (!isItemUsed("SNACK")) inventory().removeItem("SNACK");
        if (before("CS_MEM_THE_DAY_AFTER@END")) runCSPlayer("CS_MEM_THE_DAY_AFTER", false);
        if (!isHere("CHAR_DIRUZO")) placeHere("CHAR_DIRUZO");
        play("CHAR_DIRUZO", "idle_1").thenLoop("idle_2");
        handOverPhoto();
        // It was given, but what came of it has not been seen.
        if (between("PHOTO@USED", "CS_MEM_THE_PHOTO_A@END") && inventory().getItemCount("PHOTO") == 0) takeItemToInventory("PHOTO", Vec2());
    }

    void updateSceneStaticState() {
        if (isAct(2)) {
            setShown("cu_bottle1", !whiskeyDrunk);
            setShown("cu_bottle2", whiskeyDrunk);
            setEnabled("cr_cu_glass_whiskey", after("BB_M_04_03@END") && !whiskeyDrunk);
        }
        if (isAct(3)) {
            setShown("cu_photo", before("BB_M_04_10@END") && !photoTaken);
            hide("cu_photo_2");
            setEnabled("cr_cu_table", before("BB_M_04_10@END"));
        }
    }

    void updateSceneDynamicState() override {
        if (isAct(2) && !whiskeyTransitionRunning) {
            if (before("BB_M_04_03@END")) return showStoryBBT("BB_M_04_03");
            if (whiskeyDrunk && before("TT_MEM4_01@END")) return drinkOn();
            if (between("TT_MEM4_01@END", "BB_M_04_04@END")) return showStoryBBT("BB_M_04_04");
        }
        if (isAct(3) && after("PHOTO@TAKEN")) {
            if (!hasAsked()) return runSceneCustomScroll(0.1f, scroll);
            if (between("NOT_A_CHANCE@CHOICE", "CS_MEM_THE_PHOTO_B@END"))
                return runCutscene("CS_MEM_THE_PHOTO_B", false);
            if (between("ALRIGHT@CHOICE", "CS_MEM_THE_PHOTO_A@END")) {
                play("CHAR_DIRUZO", "action_1").thenLoop("idle_2");
                enable("cr_diruzo");
            }
        }
    }

    // --- Diruzo

    void onQVCharSATouched(Name character, Name) override {
        if (character != "CHAR_DIRUZO") return;
        chat({{after("CS_MEM_THE_DAY_AFTER@END") && !hasAsked(), "DLG_MEM4_IDLE_DIRUZO_02"}, {isAct(3) && after("ALRIGHT@CHOICE"), "DLG_MEM4_IDLE_DIRUZO_03"}});
    }

    void onItemReceivedWndClosed() override { runSceneCustomScroll(0.1f, scroll); }

    // Who doesn't know how the night ended draws the answer.
    void onSceneCustomScrollFinished(Name point) override {
        if (point != scroll || !isAct(3)) return;
        const bool areAllies = zodsNight == ZodsNight::Unknown ? engine::randomInt(0, 1) == 1 : zodsNight == ZodsNight::Alliance;
        runStoryDialog(areAllies ? "DLG_MEM4_D6A" : "DLG_MEM4_D6B");
    }

    void onDialogCompleted(Name dialog) override {
        if (isOneOf(dialog, {"DLG_MEM4_D6A", "DLG_MEM4_D6B"})) continueStory();
    }

    void onInvItemConsumed(Name item) override {
        if (item == "PHOTO") runCutscene("CS_MEM_THE_PHOTO_A", false);
    }

    // --- The whiskey and the photo

    void onCatcherClickUp(Name catcher) override {
        if (catcher == "cr_cu_glass_whiskey") openCloseupFrom("cu_glass_whiskey");
        if (catcher == "cr_cu_table") openCloseupFrom("cu_photo");
    }

    void onCloseupBeforeOpened(Name closeup) override {
        if (closeup != "cu_photo") return;
        loop(cu(photo), photoTaken ? "idle_3" : "idle_1");
        setEnabled(cu("cr_photo_1"), !photoTaken);
        enable(cu("cr_bottle"));
    }

    void onCloseupOpened(Name closeup) override {
        if (closeup != "cu_glass_whiskey") return;
        loop(cu(whiskey), "idle_1");
        enable(cu("cr_bottle"));
    }

    void onCloseupCatcherClickUp(Name closeup, Name catcher) override {
        if (closeup == "cu_glass_whiskey" && catcher == "cr_bottle") pourWhiskey();
        if (closeup == "cu_photo" && catcher == "cr_bottle") showIdleBBT("BB_M_04_09");
        if (closeup == "cu_photo" && catcher == "cr_photo_1") takePhoto();
    }

    void pourWhiskey() {
        disable(cu("cr_bottle"));
        whiskeyDrunk.set();
        play(cu(whiskey), "action_1").thenLoop("idle_2");
        act(cu(whiskey), "delay").then([this] { closeCU(); });
    }

    void drinkOn() {
        disable("cr_cu_glass_whiskey");
        whiskeyTransitionRunning = true;
        showTitleCard("TT_MEM4_01");
    }

    // The bottle is left alone meanwhile: its text would cut the photo's short.
    void takePhoto() {
        photoTaken = true;
        disable(cu("cr_photo_1"), cu("cr_bottle"));
        updateSceneStaticState();
        play(cu(photo), "action_1").then([this] { play(cu(photo), "action_2").thenLoop("idle_3").then([this] { showStoryBBT("BB_M_04_10"); }); });
    }

    void handOverPhoto() {
        if (between("BB_M_04_10@END", "PHOTO@TAKEN") && !isLastReceived("PHOTO")) receive("PHOTO");
        updateSceneStaticState();
    }

    void onCloseupClosed(Name closeup) override {
        if (closeup == "cu_glass_whiskey" && whiskeyDrunk) drinkOn();
        if (closeup == "cu_photo") handOverPhoto();
    }

    // --- Texts, cards and comics

    void onBlackBarFinish(Name text) override {
        if (text == "BB_M_04_03") updateSceneStaticState();
        if (text != "BB_M_04_10") return;
        if (getCU()) return closeCU();
        handOverPhoto();
        checkReceivedItems();
    }

    // The room doesn't turn while the bottle is emptied.
    void onTransitionEffectHideBegin(Name effect) override {
        if (effect != "TT_MEM4_01") MemoryScene::onTransitionEffectHideBegin(effect);
    }

    void onTransitionEffectShowFinish(Name effect) override {
        if (effect == "TT_MEM4_01") updateSceneStaticState();
    }

    void onTransitionEffectFinish(Name effect) override {
        MemoryScene::onTransitionEffectFinish(effect);
        if (effect != "TT_MEM4_01") return;
        whiskeyTransitionRunning = false;
        showStoryBBT("BB_M_04_04");
    }

    void onCSFinishShowLastPage(Name cutscene) override {
        MemoryScene::onCSFinishShowLastPage(cutscene);
        if (isOneOf(cutscene, {"CS_MEM_THE_PHOTO_A", "CS_MEM_THE_PHOTO_B"})) finishAct();
    }
};

const SceneLogic<MEM_Zod_SafariSuite> memZodSafariSuite{"SAFARI", {"MEM_ZOD_N", "MEM_ZOD_D"}};
