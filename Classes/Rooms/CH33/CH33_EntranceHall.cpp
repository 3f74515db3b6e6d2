#include "Classes/Locations/House/LC_EntranceHall.h"
#include "Classes/Sessions/Scripts/Room.h"

// Zivuz leads the way to the vault. When Radoz comes out with the book, something blinks on the wall.
class CH33_EntranceHall : public LC_EntranceHall {
    static constexpr Flag zivuzPlaced{"CHAR_INIT_A"}, zivuzBack{"CHAR_INIT_B"}, cameraTaken{"CU_SPY_COMPLETED"};
    static constexpr const char* curtain = "ZIVUZ_GONE";

    void onLCLogicOpened() override {
        setCUStateFunc("cu_spy_cam", [this] { updateCUSpyCamState(); });
        if (after("DLG_CH33_D02@END") && once(zivuzPlaced)) placeHere("CHAR_ZIVUZ");
        else if (after("OLD_BOOK@TAKEN") && once(zivuzBack)) placeHere("CHAR_ZIVUZ", "State2");
        loop("CHAR_ZIVUZ", {{after("SPY_CAM@USED"), "idle_3"}, {after("DLG_CH33_D06@END"), "idle_2"}, {true, "idle_1"}});
        updateSceneStaticState();
        if (between("DLG_CH33_D03@END", "OLD_BOOK@TAKEN")) removeCharFromCurrentScene("CHAR_ZIVUZ");
        continueStory();
    }

    void updateSceneStaticState() {
        if (cameraTaken) return hide("spy_camera");
        if (before("DLG_CH33_D02@END")) return;
        show("spy_camera");
        if (after("OLD_BOOK@TAKEN")) act("spy_camera", "blink");
        else stop("spy_camera", "blink");
    }

    void updateSceneDynamicState() override {
        if (between("DLG_CH33_D02@END", "DLG_CH33_D03@END")) return runStoryDialog("DLG_CH33_D03");
        if (between("OLD_BOOK@TAKEN", "DLG_CH33_D05@END")) return runStoryDialog("DLG_CH33_D05");
        if (between("SPY_CAM@TAKEN", "DLG_CH33_D06@END")) return runStoryDialog("DLG_CH33_D06");
        if (between("SPY_CAM@USED", "DLG_CH33_D07@END")) return runStoryDialog("DLG_CH33_D07");
    }

    void onQVCharSATouched(Name character, Name) override {
        if (character != "CHAR_ZIVUZ") return;
        chat({{between("DLG_CH33_D03@END", "OLD_BOOK@TAKEN"), "DLG_CH33_IDLE_ZIVUZ_03"},
              {between("DLG_CH33_D05@END", "DLG_CH33_D06@END"), "DLG_CH33_IDLE_ZIVUZ_04"},
              {between("DLG_CH33_D06@END", "SPY_CAM@USED"), "DLG_CH33_IDLE_ZIVUZ_05"},
              {after("DLG_CH33_D07@END"), "DLG_CH33_IDLE_ZIVUZ_08"}});
    }

    // --- The camera

    void updateCUSpyCamState() {
        enable(cu("cr_camera"));
        act(cu("spy"), "blink_spy");
    }

    void onCloseupCatcherClickUp(Name closeup, Name catcher) override {
        if (closeup != "cu_spy_cam" || catcher != "cr_camera" || !once(cameraTaken)) return;
        receive("SPY_CAM");
        disable("cr_cu_spy_cam");
        updateSceneStaticState();
        stop(cu("spy"), "blink_spy");
        act(cu("spy"), "take").locked().then([this] { closeCU(); });
    }

    void onIBItemAdded(Name item) override {
        LC_EntranceHall::onIBItemAdded(item);
        if (item == "SPY_CAM") continueStory();
    }

    void onInvItemConsumed(Name item) override {
        if (item != "SPY_CAM") return;
        continueStory();
        play("CHAR_ZIVUZ", "action_2").thenLoop("idle_3");
        disable("cr_cam_consumer");
    }

    // --- Dialogs and leaving

    void onDialogSpeechMarkTriggered(Name dialog, Name mark) override {
        if (dialog == "DLG_CH33_D07" && mark == "CH_33_RADOZ") play("CHAR_ZIVUZ", "action_3").thenLoop("idle_1");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH33_D03") runCurtain(curtain);
        if (dialog == "DLG_CH33_D05") enable("cr_cu_spy_cam");
        if (dialog == "DLG_CH33_D06") {
            enable("cr_cam_consumer");
            play("CHAR_ZIVUZ", "action_1").thenLoop("idle_2");
        }
        if (dialog == "DLG_CH33_D07") lockScene("CONTROL_ROOM");
    }

    void onSceneCurtainFadeInFinish(Name id) override {
        if (id == curtain) removeCharFromCurrentScene("CHAR_ZIVUZ");
    }

    void onLeaveCurrentScene(Name) override {
        if (after("DLG_CH33_D07@END")) removeCharFromCurrentScene("CHAR_ZIVUZ");
    }
};

const SceneLogic<CH33_EntranceHall> ch33EntranceHall{"ENTRANCE_HALL", {"CH33"}};
