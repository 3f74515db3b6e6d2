// By the glow of light sticks Radoz finds a wine bottle under the garbage, and a case under a canvas, in either order.

#include "Classes/Locations/Island/LC_Lighthouse.h"
#include "Classes/Sessions/GameContainer.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH15_Lighthouse : public LC_Lighthouse {
    static constexpr Flag glinting{"GLINT_ANIM_PLAYNG"}, garbageMoved{"GARBAGE_MOVED"}, garbageMovedFirst{"GARBAGE_MOVED_FIRST"},
        canvasRemoved{"CANVAS_REMOVED"}, caseMoved{"CASE_MOVED"}, caseShaken{"CASE_SHOOK"}, caseTaken{"CASE_TAKEN"};
    static constexpr const char* hints = "CH15_LIGHTHOUSE_LIGHTSTICKS";
    static constexpr Deed lightingFirst{"RIGHT_STICK_LIT", "RIGHT_STICK_ANIM_FINISH", hints, {"USE_LIGHT_01"}},
        lightingAll{"LEFT_STICKS_LIT", "LEFT_STICK_ANIM_FINISH", hints, {"USE_LIGHT_02"}};

    static bool isCameraTemplateCompleted() {
        return after("CAMERA@EMPTY_WINE_BOTTLE@END") || after("CAMERA@EMPTY_WINE_BOTTLE_1@END") || after("CAMERA@EMPTY_WINE_BOTTLE_2@END");
    }

    void onLCLogicOpened() override {
        setCUStateFunc("cu_lightsticks", [this] { updateCULightsticks(); });
        setCUStateFunc("cu_electronic_case", [this] { updateCUElectricCase(); });
        glinting.set(false);
        repair(lightingFirst, lightingAll);
        updateSceneStaticState();
        continueStory();
    }

    void updateSceneStaticState() {
        if (after("BB_15_13@END") && !garbageMoved && once(glinting)) {
            show("glint");
            act("glint", "shine_forever");
        }
        for (const auto& node : getContainer()->getContainerNode()->getChildren())
            if (node->getCustomID() == "LIGHT_ON") node->setVisible(lightingAll.started);
        setShown("stick", lightingFirst.started);
        if (garbageMoved) hide("garbage");
        setShown("garbage_moved", garbageMoved);
        if (canvasRemoved) hide("canvas");
        setShown("canvas_st2", canvasRemoved);
        if (caseTaken) hide("case");
    }

    void updateSceneDynamicState() override {
        const bool hasPhoto = isCameraTemplateCompleted(), hasCase = after("ELECTRONIC_CASE@TAKEN");
        const bool saidHalfDone = after("BB_15_40@END") || after("BB_15_41@END"), saidAllDone = after("BB_15_06@END") || after("BB_15_50@END");
        if (between("CS_LIGHTHOUSE_VIEW@END", "BB_15_15@END")) return showStoryBBT("BB_15_15");
        if (lightingAll.started && before("BB_15_13@END")) return showStoryBBT("BB_15_13");
        if (garbageMoved && before("BB_15_04@END")) return showStoryBBT("BB_15_04");
        if (after("BB_15_04@END") && !hasPhoto) return photographBottle();
        if (hasPhoto && !saidHalfDone) return showStoryBBT("BB_15_40");
        if (canvasRemoved && before("BB_15_05@END")) return showStoryBBT("BB_15_05");
        if (caseShaken && before("BB_15_31@END")) return showStoryBBT("BB_15_31");
        if (hasCase && !saidHalfDone) return showStoryBBT("BB_15_41");
        if (hasCase && hasPhoto && !saidAllDone) return showStoryBBT(garbageMovedFirst ? "BB_15_06" : "BB_15_50");
    }

    // The picture shows the case as it is by now: gone, uncovered or covered.
    void photographBottle() {
        runCameraWithTemplate(
            firstOf({{after("BB_15_41@END"), "EMPTY_WINE_BOTTLE_2"}, {after("BB_15_05@START"), "EMPTY_WINE_BOTTLE_1"}, {true, "EMPTY_WINE_BOTTLE"}}));
    }

    // --- Taps and items

    void onCatcherClickUp(Name catcher) override {
        if (catcher == "cr_back") showIdleBBT(lightingFirst.started ? "BB_15_27" : "BB_15_26");
        if (catcher == "cr_garbage" && inventory().payForLocationInteraction()) moveGarbageAndRollBottle();
    }

    void moveGarbageAndRollBottle() {
        garbageMoved.set();
        if (before("ELECTRONIC_CASE@TAKEN")) garbageMovedFirst.set();
        disable("cr_garbage");
        hide("glint");
        act("garbage", "move").locked().then([this] {
            continueStory();
            updateSceneStaticState();
        });
    }

    void onIBItemAdded(Name item) override {
        LC_Lighthouse::onIBItemAdded(item);
        if (item != "ELECTRONIC_CASE") return;
        disable("cr_cu_electronic_case");
        continueStory();
    }

    void onCloseupCatcherClickUp(Name, Name catcher) override {
        if (catcher == "cr_background") showIdleBBT(lightingFirst.started ? "BB_15_25" : "BB_15_24");
        if (catcher == "cr_right_stick") lightRightStick();
        if (catcher == "cr_left_sticks") lightLeftSticks();
        if (catcher == "cr_canvas") workOnCase(canvasRemoved, "action_1");
        if (catcher == "cr_case") workOnCase(caseMoved, "action_2");
        if (catcher == "cr_case_2") caseShaken ? takeCase() : workOnCase(caseShaken, "action_3");
    }

    // --- The light sticks

    void updateCULightsticks() {
        enable(cu("cr_background"));
        setEnabled(cu("cr_right_stick"), !lightingFirst.started);
        if (lightingFirst.started) enable(cu("cr_left_sticks"));
        loop(cu("anim_light_sticks"), {{lightingAll.started, "idle_3"}, {lightingFirst.started, "idle_2"}, {true, "idle_1"}});
    }

    void lightRightStick() {
        begin(lightingFirst);
        updateSceneStaticState();
        act("stick", "show");
        play(cu("anim_light_sticks"), "action_1").locked().then([this] {
            updateCULightsticks();
            finish(lightingFirst);
        });
    }

    void lightLeftSticks() {
        begin(lightingAll);
        disable("cr_cu_lightsticks", "cr_back");
        updateSceneStaticState();
        play(cu("anim_light_sticks"), "action_2").locked().then([this] {
            updateCULightsticks();
            finish(lightingAll);
            lockCUTouches();
            closeCU(0.5f);
        });
    }

    void onCloseupClosed(Name closeup) override {
        if (closeup == "cu_lightsticks" && lightingAll.started) continueStory();
    }

    // --- The case

    void updateCUElectricCase() {
        setSwipeable(cu("cr_canvas"), !canvasRemoved);
        setSwipeable(cu("cr_case"), canvasRemoved && !caseMoved);
        setEnabled(cu("cr_case_2"), caseMoved && !caseTaken);
        loop(cu("anim_case"), {{caseTaken, "idle_4"}, {caseMoved, "idle_3"}, {canvasRemoved, "idle_2"}, {true, "idle_1"}});
    }

    void workOnCase(const Flag& done, Name track) {
        done.set();
        updateSceneStaticState();
        play(cu("anim_case"), track).locked().then([this] {
            updateCUElectricCase();
            continueStory();
        });
    }

    void takeCase() {
        caseTaken.set();
        receive("ELECTRONIC_CASE");
        play(cu("anim_case"), "action_4").locked().then([this] {
            updateSceneStaticState();
            updateCUElectricCase();
            closeCU(0.5f);
        });
    }

    // --- Texts and the photo

    void onBlackBarFinish(Name text) override {
        if (text == "BB_15_16") enable("cr_cu_lightsticks", "cr_back");
        if (text == "BB_15_04") continueStory();
        if (text != "BB_15_13") return;
        updateSceneStaticState();
        enable("cr_cu_electronic_case", "cr_garbage");
    }

    void onCameraTemplateFinish(Name photo) override {
        if (photo.starts_with("EMPTY_WINE_BOTTLE")) continueStory();
    }
};

const SceneLogic<CH15_Lighthouse> ch15Lighthouse{"LIGHTHOUSE", {"CH15"}};
