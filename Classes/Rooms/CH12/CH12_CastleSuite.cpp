#include "Classes/Locations/House/LC_CastleSuite.h"
#include "Classes/Sessions/GameContainer.h"
#include "Classes/Sessions/Scripts/Room.h"

// The first gust of the storm blows the Admiral's window open. It is pushed to, and its latch turned and pressed down.
class CH12_CastleSuite : public LC_CastleSuite {
    static constexpr Flag admiralPlaced{"ADMIRAL_INITED"}, admiralGone{"ADMIRAL_GONE"}, stormStarted{"STORM_STARTED"}, windowClosed{"WINDOW_CLOSED"},
        windowSeen{"CR_WINDOW_INITED"}, latched{"CU_CASTLE_WINDOW_COMPLETED"};
    static constexpr const char* hints = "CH12_CASTLE_WINDOW";
    static constexpr Deed pushing{"CU_WINDOW_CLOSED", "WINDOW_CLOSE_ANIM_FINISHED", hints, {"MOVE_WINDOW"}},
        turningLatch{"CU_LATCH_MOVED", "LATCH_MOVE_ANIM_FINISHED", hints, {"LATCH_LEFT"}};

    void onLCLogicOpened() override {
        setCUStateFunc("cu_castle_window_shut", [this] { updateCUCastleWindowState(); });
        repair(pushing, turningLatch);
        if (between("DLG_CH12_D04@END", "DLG_CH12_D05@END") && once(admiralPlaced)) placeHere("CHAR_ADMIRAL");
        updateSceneStaticState();
        loop("CHAR_ADMIRAL", after("DLG_CH12_D05@END") ? "idle_2" : "idle_1");
        continueStory();
    }

    void updateSceneStaticState() { loop("anim_window_1", stormStarted && !windowClosed ? "idle_1" : "idle_2"); }

    void updateSceneDynamicState() override {
        if (between("DLG_CH12_D04@END", "DLG_CH12_D05@END")) return runStoryDialog("DLG_CH12_D05", 1);
        if (between("DLG_CH12_D05@END", "DLG_CH12_D05_01@END")) return runStoryDialog("DLG_CH12_D05_01");
        if (latched && before("DLG_CH12_D06@END")) return runStoryDialog("DLG_CH12_D06");
    }

    void storm() {
        stormStarted.set();
        playSound("WINDOW_OPEN");
        play("anim_window_1", "action_0").locked().thenLoop("idle_1");
        act(getContainer()->getContainerNode(), "storm").hudLocked().then([this] { continueStory(); });
    }

    void onQVCharSATouched(Name character, Name state) override {
        if (character != "CHAR_ADMIRAL" || state != "State1") return;
        chat({{between("DLG_CH12_D05_01@END", "DLG_CH12_D06@END"), "DLG_CH12_IDLE_ADMIRAL_01"},
              {after("DLG_CH12_D06@END") && !admiralGone, "DLG_CH12_IDLE_ADMIRAL_02"}});
    }

    // --- The window

    static Thing window() { return cu("anim_clipper/anim_window"); }

    void updateCUCastleWindowState() {
        if (once(windowSeen)) enable(cu("cr_window"));
        if (pushing.started && !turningLatch.started) report("WINDOW_MOVE");
        if (!latched) enableGestures(cu(turningLatch.started ? "cr_latch_center" : pushing.started ? "cr_latch_left" : "cr_window"));
        loop(window(), {{!pushing.started, "idle_1"}, {!turningLatch.started, "idle_2"}, {!latched, "idle_3"}, {true, "idle_4"}});
    }

    void onCloseupOpened(Name) override { enable(cu("cr_placeholder")); }

    void onCloseupCatcherClickUp(Name closeup, Name catcher) override {
        if (closeup != "cu_castle_window_shut") return;
        if (catcher == "cr_window") closeCUWindow();
        if (catcher == "cr_latch_left") moveCULatch();
        if (catcher == "cr_latch_center") closeCULatch();
    }

    void closeCUWindow() {
        begin(pushing);
        disable(cu("cr_window"));
        enable(cu("cr_latch_left"));
        playSound("CU_WINDOW_CLOSE");
        play(window(), "action_1").locked().then([this] {
            finish(pushing);
            updateCUCastleWindowState();
            showIdleBBT("BB_12_05");
        });
        windowClosed.set();
        play("anim_window_1", "action_1").thenLoop("idle_2");
    }

    void moveCULatch() {
        begin(turningLatch);
        disable(cu("cr_latch_left"));
        enable(cu("cr_latch_center"));
        playSound("CU_WINDOW_LOCK_TWIST");
        play(window(), "action_2").locked().then([this] {
            finish(turningLatch);
            updateCUCastleWindowState();
        });
    }

    void closeCULatch() {
        latched.set();
        disable("cr_cu_castle_window_shut", cu("cr_latch_center"));
        playSound("CU_WINDOW_LOCK_DOWN");
        play(window(), "action_3").locked().then([this] {
            updateCUCastleWindowState();
            showIdleBBT("BB_12_06");
        });
        updateSceneStaticState();
    }

    void onCloseupClosed(Name closeup) override {
        if (closeup == "cu_castle_window_shut" && latched) continueStory();
    }

    // --- Dialogs, texts and leaving

    void onDialogStarts(Name dialog) override {
        if (dialog == "DLG_CH12_D05") play("CHAR_ADMIRAL", "action_1").thenLoop("idle_2");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH12_D05") storm();
        if (dialog == "DLG_CH12_D05_01") enable("cr_cu_castle_window_shut");
    }

    void onBlackBarFinish(Name text) override {
        if (text == "BB_12_06") closeCU();
    }

    void onLeaveCurrentScene(Name) override {
        if (after("DLG_CH12_D06@END") && once(admiralGone)) sendAway("CHAR_ADMIRAL");
    }
};

const SceneLogic<CH12_CastleSuite> ch12CastleSuite{"CASTLE_SUITE", {"CH12"}};
