/*
 * Runs the control room's dialogs, its linking errand, a comic, the wardrobe, and a scanner that
 * is worked by press and hold. While the hand is on, two fill tracks move the gauges' anchors, and
 * those anchors are the live progress. Lifting the hand saves it as a fraction, from which the
 * next press resumes. The end of the palm's track calls finishScan(), which saves Done, spins, and
 * closes the close-up; the last talk follows.
 */
#include "Classes/Locations/House/LC_ControlRoom.h"
#include "Classes/Sessions/Scripts/Room.h"
#include "engine/actions/Action.h"
#include "engine/text/Label.h"

#include <cmath>

// Radoz links the Haven's systems up by hand, and later has her palm read by its scanner.
class CH29_ControlRoom : public LC_ControlRoom {
    // Filled lasts no longer than a call, and is never saved.
    enum class eCUTouchpadState { Idle, Begun, Filled, Done };

    static constexpr Saved<eCUTouchpadState> touchpad{"CU_TOUCHPAD"};
    // A fraction from 0 to 1, written as the hand comes off, and as 1 when the scan is finished.
    static constexpr Saved<float> savedProgress{"CU_TOUCHPAD_PROGRESS"};
    static constexpr const char* redLights[] = {"box_left_red", "ceiling_red", "counter_red", "door_cl_red", "door_lab_red",
                                                "floor_red", "gps_stand_red", "ladder_red", "screen_4_red", "screen_9_red",
                                                "shcaf_red", "sher1_red", "sher2_red", "touch_pad1_red", "touch_pad2_red",
                                                "wall_centr2_red", "wall_centr_red", "wall_left_red", "wall_right_red"};
    // Each moves its anchor to its middle, from where the second node has its own.
    struct Gauge {
        const char *fill, *empty;
    };
    static constexpr Gauge palm{"hand_scanner/hand_fill", "hand_scanner/hand_fill_initial"};
    static constexpr Gauge bar{"progress_bar/backlight_progress", "progress_bar/backlight_initial"};
    static constexpr double clickPeriod = 0.06;

    bool isHandOn_ = false;

    static bool logicStartCondition() { return after("CH29_CONTROL_ROOM_FIRST") || after("DLG_CH29_D07@END"); }
    // Compares by order, so Filled and Done must stay behind Idle and Begun in the enum.
    static bool isScanned() { return touchpad.get() >= eCUTouchpadState::Filled; }

    void onLCLogicOpened() override {
        setCUStateFunc("cu_touchpad", [this] { updateCUTouchpadState(); });
        sideScenesDependencies();
        updateRedNodes();
        updateWardrobe();
        continueStory();
    }

    void sideScenesDependencies() {
        if (!isHere("CHAR_ZIVUZ")) {
            if (logicStartCondition() && before("CS_SYSTEM_GOES_BEEP@END")) placeHere("CHAR_ZIVUZ");
            else if (between("DLG_CH29_D12@END", "DLG_CH29_D14@END")) placeHere("CHAR_ZIVUZ", "State2");
        }
        // Goes on while the errand is over but its scene still unlocked; once that is locked,
        // later entries skip the cleanup.
        if (before("MG_MANUAL_LINKING@END") || !profile().isSceneUnlock("MG_MANUAL_LINKING")) return;
        closeErrand("MG_MANUAL_LINKING", "cr_mg_manual_linking");
        // Without this check the character placed above for the scanner talks would be taken away
        // again.
        if (before("DLG_CH29_D12@END")) removeCharFromCurrentScene("CHAR_ZIVUZ");
        enable("cr_wardrobe");
    }

    void updateRedNodes() {
        if (before("CS_SYSTEM_GOES_BEEP@END")) return;
        for (const char* light : redLights) hide(light);
    }

    void updateWardrobe() { loop("anim_door_left", wardrobeOpened ? "idle_2" : "idle_1"); }

    void updateSceneDynamicState() override {
        if (logicStartCondition() && before("DLG_CH29_D08@END")) return runStoryDialog("DLG_CH29_D08");
        if (between("DLG_CH29_D12@END", "DLG_CH29_D13@END")) return runStoryDialog("DLG_CH29_D13");
        // The saved touchpad state opens this step, in place of a story mark.
        if (isScanned() && before("DLG_CH29_D14@END")) return runStoryDialog("DLG_CH29_D14");
        if (between("MG_MANUAL_LINKING@END", "CS_SYSTEM_GOES_BEEP@END")) return runCutsceneOnArrival("CS_SYSTEM_GOES_BEEP");
    }

    void onQVCharSATouched(Name, Name) override {
        // The newest line comes first, since earlier marks go on holding: after D13 the D08 row
        // holds too, and would win if it stood above.
        chat({{after("DLG_CH29_D14@END"), "DLG_CH29_IDLE_ZIVUZ_06_2"},
              {after("DLG_CH29_D13@END"), "DLG_CH29_IDLE_ZIVUZ_10"},
              {after("DLG_CH29_D08@END"), "DLG_CH29_IDLE_ZIVUZ_09"}});
    }

    void onCatcherClickUp(Name catcher) override {
        if (catcher != "cr_wardrobe") return;
        // Saved before the door moves, so a game closed halfway comes back with it open.
        wardrobeOpened.set();
        disable(catcher);
        play("anim_door_left", "action_1").then([this] {
            updateWardrobe();
            initCUTranquilizerContainer();
        });
    }

    // --- The hand scanner

    void showScanner(bool shown) {
        for (const char* part : {"hand_frame", "hand_scanner", "progress_bar", "percent", "finger_all"}) setShown(cu(part), shown);
        setEnabled(cu("cr_hand_scanner"), shown);
    }

    // Sets the close-up up from saved state, and is called again when finishScan()'s spinner is
    // done. With the scan over it shows the sign and closes the close-up; otherwise it readies the
    // scanner for a press.
    void updateCUTouchpadState() {
        showScanner(!isScanned());
        hide(cu("spinner"), cu("spinner_2"));
        if (isScanned()) {
            show(cu("done_sign"));
            // The spinner is hidden by now and serves as a timer: its track's end closes the
            // close-up.
            act(cu("spinner"), "delay_b4_close_cu").locked().then([this] { closeCU(); });
            return;
        }
        stopBlinking();
        playBlinking();
        // In Idle nothing has been saved yet, so the gauges keep the anchors they came with.
        if (touchpad == eCUTouchpadState::Begun) setProgressValueInPercent(savedProgress);
        updatePercentLabel();
    }

    void playBlinking() { act(cu("finger_all"), "blink"); }

    void stopBlinking() {
        stop(cu("finger_all"), "blink");
        // Played after the stop, so the finger isn't left at whatever point the blink had reached.
        act(cu("finger_all"), "reset");
    }

    Vec2 emptyAnchorOf(const Gauge& gauge) const {
        const Node* node = nodeOf(cu(gauge.empty));
        return node ? node->getAnchorPoint() : Vec2{};
    }

    // From 0 to 1, despite its name.
    float getProgressValueInPercent() const {
        const Node* fill = nodeOf(cu(palm.fill));
        const float empty = emptyAnchorOf(palm).x;
        // The anchor's way from empty to the middle, as a share. With empty at -0.5 and the anchor
        // at 0, it is 0.5 / 1 = 0.5. A missing node, or an empty anchor already at 0.5, gives 0
        // and avoids the division.
        return fill && empty != 0.5f ? (fill->getAnchorPoint().x - empty) / (0.5f - empty) : 0;
    }

    void setProgressValueInPercent(float progress) {
        // The reverse of the reading above: with empty at -0.5, a progress of 0.25 gives 0.125 -
        // 0.375 = -0.25, which reads back as 0.25. The bar gets the same share from its own empty
        // anchor.
        for (const Gauge& gauge : {palm, bar})
            if (Node* fill = nodeOf(cu(gauge.fill))) fill->setAnchorPoint(Vec2{0.5f, 0.5f} * progress + emptyAnchorOf(gauge) * (1 - progress));
    }

    void updatePercentLabel() {
        auto* label = nodeOf<engine::Label>(cu("percent"));
        // Rounded to the nearest whole, so 0.996 already shows as 100% before the track has ended.
        if (label) label->setString(std::to_string(std::lround(getProgressValueInPercent() * 100)) + "%");
    }

    // The timers are the scanner's own, and go with the close-up.
    void putHandOn() {
        Node* scanner = nodeOf(cu("hand_scanner"));
        // The exchange sets the flag and returns the old value, so a second press changes nothing.
        // The node is tested first; without it the flag stays off.
        if (!scanner || std::exchange(isHandOn_, true)) return;
        touchpad.set(eCUTouchpadState::Begun);
        stopBlinking();
        replaySound("CU_TOUCHPAD");
        scanner->schedule("CLOCK_SOUND_UPDATE", [this](float) { replaySound("CU_TOUCHPAD"); }, clickPeriod);
        scanner->schedule("LABEL_UPDATE", [this](float) { updatePercentLabel(); });
        resumeProgress();
    }

    // The tracks run from the very beginning, and are wound on to where they stopped.
    void resumeProgress() {
        // Read before the anchors go back to empty, since they are the live record of it.
        const float progress = getProgressValueInPercent();
        setProgressValueInPercent(0);
        for (const Gauge& gauge : {palm, bar}) {
            auto* fill = dynamic_cast<engine::FiniteTimeAction*>(playActionTrack(nodeOf(cu(gauge.fill)), "fill"));
            // An action without a duration can't be wound on, and is left as it started.
            if (!fill) continue;
            // With 0.4 done of a 5 second track, it goes on from second 2. The zero step then puts
            // the node there without adding time.
            fill->setElapsed(fill->getDuration() * progress);
            fill->step(0);
        }
    }

    void stopTimers() {
        isHandOn_ = false;
        stopSound("CU_TOUCHPAD");
        if (Node* scanner = nodeOf(cu("hand_scanner")))
            for (const char* timer : {"CLOCK_SOUND_UPDATE", "LABEL_UPDATE"}) scanner->unschedule(timer);
    }

    void stopProgress() {
        // Release, cancel, closing and leaving all lead here, often with no hand on. The guard
        // also keeps a finished scan's saved 1 from being overwritten.
        if (!isHandOn_) return;
        stopTimers();
        playBlinking();
        // The tracks stop before the label and the save read the anchors, so both get the final
        // value.
        for (const Gauge& gauge : {palm, bar}) stop(cu(gauge.fill), "fill");
        updatePercentLabel();
        savedProgress.set(getProgressValueInPercent());
    }

    void finishScan() {
        stopTimers();
        playSound("CU_TOUCHPAD_END");
        // Saved before the spinner runs, so a game closed during it finds the scan done.
        touchpad.set(eCUTouchpadState::Done);
        savedProgress.set(1);
        disable("cr_cu_touchpad");
        showScanner(false);
        show(cu("spinner"), cu("spinner_2"));
        // Held until onCloseupClosed(), which unlocks it again.
        lockMainGui();
        report("CU_TOUCHPAD@END");
        act(cu("spinner"), "rotate").locked().then([this] { updateCUTouchpadState(); });
    }

    void onCloseupCatcherClickDown(Name, Name catcher) override {
        if (catcher == "cr_hand_scanner") putHandOn();
    }

    void onCloseupCatcherClickUp(Name, Name catcher) override {
        if (catcher == "cr_hand_scanner") stopProgress();
    }

    void onCloseupCatcherClickCanceled(Name, GameCloseup*, QVCatcherNode* catcher, Touch*, Event*) override {
        if (catcher->getName() == "cr_hand_scanner") stopProgress();
    }

    void onNodeActionTrackCompleted(Node* node, Name track) override {
        if (!node) return;
        // The bar's track is also called fill, so the node's name is checked: the palm alone ends
        // the scan.
        if (node->getName() == "hand_fill" && track == "fill" && !isScanned()) finishScan();
        if (node->getName() != "button" || track != "push") return;
        updateRedNodes();
        closeCU();
    }

    // Must come before the close, while the gauges can still be read; with the nodes gone,
    // progress would be saved as 0.
    void onCloseupBeforeClosed(Name) override { stopProgress(); }

    void onCloseupClosed(Name closeup) override {
        // An unfinished scan never locked the main GUI, so there is nothing to unlock.
        if (closeup != "cu_touchpad" || !isScanned()) return;
        continueStory();
        unlockMainGui();
    }

    // --- Dialogs, the comic and leaving

    void onDialogSpeechMarkTriggered(Name dialog, Name mark) override {
        if (dialog == "DLG_CH29_D08" && mark == "CHANGE_POSE") play("CHAR_ZIVUZ", "action_1").thenLoop("idle_2");
        if (dialog == "DLG_CH29_D13" && mark == "HAND") play("CHAR_ZIVUZ", "action_1").thenLoop("idle_1");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH29_D13") enable("cr_cu_touchpad");
        if (dialog != "DLG_CH29_D08") return;
        openErrand("MG_MANUAL_LINKING", "cr_mg_manual_linking");
        play("CHAR_ZIVUZ", "action_2").thenLoop("idle_1");
    }

    void onCSFinishShowLastPage(Name cutscene) override {
        LC_ControlRoom::onCSFinishShowLastPage(cutscene);
        if (cutscene != "CS_SYSTEM_GOES_BEEP") return;
        // Unlocked first, as the teleport goes there straight away.
        unlockScene("LABORATORY");
        teleportToScene("LABORATORY", "CH29");
    }

    void onLeaveCurrentScene(Name) override {
        stopProgress();
        if (after("DLG_CH29_D14@END")) removeCharFromCurrentScene("CHAR_ZIVUZ");
    }
};

const SceneLogic<CH29_ControlRoom> ch29ControlRoom{"CONTROL_ROOM", {"CH29"}};
