#include "Classes/Locations/Island/LC_PoolPatio.h"
#include "Classes/Rooms/MEM_DIRUZO/DiruzoDeeds.h"
#include "Classes/Rooms/MemoryScene.h"
#include "engine/core/Random.h"

// On the first day Q and Radoz are by the pool, and Radoz stays or leaves as the memory has it. In the third act Freddie waits here.
class MEM_DIRUZO_PoolPatio : public MemoryScene<LC_PoolPatio> {
    static constexpr const char *radozLeaves = "DLG_CH2_D3_PLAY_FIRST", *radozStays = "DLG_CH2_D5_PLAY_FIRST";

    static bool hasRadozLeft() { return after("DLG_MEM5_D2@END") && after(radozLeaves); }
    static bool isSuiteDone() { return diruzo::phoneTaken && diruzo::greenKeyTaken && after("HO_GOTHIC_SUITE@MEM_DIRUZO@COMPLETE"); }

    void setUpScene() override {
        if (isAct(3)) return setUpFreddie();
        if (!isAct(1)) return;
        sideScenesDependences();
        if (after("DLG_MEM5_D1@END")) updateSceneStaticState();
    }

    void setUpFreddie() {
        hide("blood_corner", "blood_floor");
        if (after("DLG_MEM5_D10@END")) removeCharFromCurrentScene("CHAR_FREDDIE");
        else if (!isHere("CHAR_FREDDIE")) placeHere("CHAR_FREDDIE");
        loop("CHAR_FREDDIE", "idle");
    }

    void sideScenesDependences() {
        if (before("DLG_MEM5_D1@END") || isSuiteDone()) {
            for (const char* character : {"CHAR_RADOZ", "CHAR_Q"}) removeCharFromCurrentScene(character);
            return;
        }
        if (before(radozLeaves) && before(radozStays)) report(engine::randomInt(0, 1) == 0 ? radozLeaves : radozStays);
        if (!isHere("CHAR_Q")) placeHere("CHAR_Q");
        if (hasRadozLeft()) removeCharFromCurrentScene("CHAR_RADOZ");
        else if (!isHere("CHAR_RADOZ")) placeHere("CHAR_RADOZ");
    }

    void updateSceneStaticState() {
        loop("CHAR_Q", hasRadozLeft() ? "idle_3" : "idle_2");
        loop("CHAR_RADOZ", after("DLG_MEM5_D2@END") ? "idle_2" : "idle_1");
        if (before("DLG_MEM5_D2@END")) return;

        enable("cr_q", "cr_radoz");
        if (after(radozStays) && before("BB_M_05_06@END")) showStoryBBT("BB_M_05_06");
        if (hasRadozLeft() && before("BB_M_05_05@END")) showStoryBBT(before("BB_M_05_04@END") ? "BB_M_05_04" : "BB_M_05_05");

        const bool isBoardShown = hasRadozLeft() || isSuiteDone();
        setEnabled("cr_Radoz_bbt", !isBoardShown);
        if (!isBoardShown) return;
        show("anim_board");
        loop("anim_board", "idle_1");
    }

    void updateSceneDynamicState() override {
        // A card that was cut short never reports its end.
        const bool hasArrived = after("TT_MEM_M_01@END") || (after("BB_M_05_03@END") && !isTitleCardRunning());
        if (isAct(1) && hasArrived && before("DLG_MEM5_D2@END")) return runStoryDialog("DLG_MEM5_D2");
        if (isAct(3) && before("DLG_MEM5_D10@END")) return runStoryDialog("DLG_MEM5_D10");
    }

    void onQVCharSATouched(Name character, Name) override {
        chat({{character == "CHAR_Q" && (after("BB_M_05_05@END") || after("BB_M_05_06@END")), "DLG_MEM5_IDLE_Q_01"},
              {character == "CHAR_FREDDIE" && after("DLG_MEM5_D10@END"), "DLG_MEM5_IDLE_FREDDIE_03"}});
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog != "DLG_MEM5_D2") return;
        enable("cr_q");
        if (after(radozLeaves)) return runCurtain("REMOVE_RADOZ");
        play("CHAR_RADOZ", "action_1").thenLoop("idle_2").then([this] { enable("cr_Radoz_bbt"); });
        showStoryBBT("BB_M_05_06");
        enable("cr_radoz");
    }

    void onSceneCurtainFadeInFinish(Name curtain) override {
        MemoryScene::onSceneCurtainFadeInFinish(curtain);
        if (curtain != "REMOVE_RADOZ") return;
        removeCharFromCurrentScene("CHAR_RADOZ");
        loop("CHAR_Q", "idle_3");
        show("anim_board");
        play("anim_board", "action_1").thenLoop("idle");
    }

    void onSceneCurtainFadeOutFinish(Name curtain) override {
        MemoryScene::onSceneCurtainFadeOutFinish(curtain);
        if (curtain == "REMOVE_RADOZ") showStoryBBT("BB_M_05_04");
    }

    void onBlackBarFinish(Name text) override {
        if (text == "BB_M_05_04") showStoryBBT("BB_M_05_05");
    }

    void onTransitionEffectFinish(Name effect) override {
        MemoryScene::onTransitionEffectFinish(effect);
        if (effect == "TT_MEM_M_01") continueStory();
    }
};

const SceneLogic<MEM_DIRUZO_PoolPatio> memDiruzoPoolPatio{"POOL_PATIO", {"MEM_DIRUZO_D", "MEM_DIRUZO_N", "MEM_DIRUZO_S"}};
