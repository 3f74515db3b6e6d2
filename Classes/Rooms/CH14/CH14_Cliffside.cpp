#include "Classes/Locations/Island/LC_Cliffside.h"
#include "Classes/Sessions/Scripts/Room.h"

// Lightning has jammed the starship's lock. It is switched off and on again in the box under the antenna.
class CH14_Cliffside : public LC_Cliffside {
    // A step counts from its start.
    static constexpr Flag boxOpen{"DIST_BOX_OPENED"}, boxWasOpened{"LOGIC_A2"}, switchedOff{"DOOR_LOCK_OFF"}, switchedOn{"DOOR_LOCK_ON_AGAIN"},
        doorOpened{"DOOR_OPENED"}, triedWithoutPower{"TRIED_TO_OPEN_DOOR_SECOND_TIME"};
    static constexpr const char* scroll = "CH14_CLIFFSIDE";
    static constexpr int rainTrack = 1;

    static bool isPowerCut() { return between("BB_14_35@END", "BB_14_38@END"); }
    static bool isLockMended() { return after("BB_14_35@END") && after("BB_14_38@END"); }

    void onLCLogicOpened() override {
        if (after("DLG_CH14_D01@END") && !doorOpened) closeErrand("STARSHIP", "cr_starship_suite");
        else switchStarshipDoorHint();
        if (doorOpened) reportOnce("CH14_STARSHIP_DOOR_UNLOCKED");
        updateSceneStaticState();
        continueStory();
    }

    void switchStarshipDoorHint() {
        Node *open = nodeOf("hint_starship"), *closed = nodeOf("hint_starship_closed");
        if (!open || !closed) return;
        open->setName("hint_starship_closed");
        closed->setName("hint_starship");
    }

    void updateSceneStaticState() {
        const bool isJammed = !switchedOff && !switchedOn, isDead = switchedOff && !switchedOn;
        setShown("radar_antenna/box_door_open", boxOpen);
        setShown("radar_antenna/box_door_closed", !boxOpen);
        setShown("radar_antenna/orange_light_on", isJammed);
        if (!isJammed) setShown("radar_antenna/switch_off", isDead);
        for (const char* node : {"radar_antenna/orange_light_off", "door_lock_power_off"}) setShown(node, isDead);
        if (isDead) hide("orange_light_on");
        setShown("door_lock_after_circuit", isJammed);
        if (isJammed) act("door_lock_after_circuit", "action");

        if (doorOpened) openErrand("STARSHIP", "cr_starship_suite");
        setEnabled("cr_cu_starship_door", !doorOpened);
        setEnabled("cr_cu_distribution_box", between("BB_14_30@END", "BB_14_38@END"));
        loop("anim_door_scn", doorOpened ? "idle_2" : "idle_1");
    }

    void updateSceneDynamicState() override {
        if (between("BB_14_52@END", "BB_14_02@END")) return showStoryBBT("BB_14_02");
        if (between("BB_14_02@END", "CH14_CLIFFSIDE_ZOOM")) return runSceneCustomScroll(0.4f, scroll);
        if (doorOpened && before("BB_14_56@END")) return showStoryBBT("BB_14_56");
        if (boxWasOpened && before("BB_14_31@END")) return showStoryBBT("BB_14_31");
        if (switchedOff && before("BB_14_35@END")) return showStoryBBT("BB_14_35");
        if (switchedOn && before("BB_14_38@END")) return showStoryBBT("BB_14_38");
    }

    // --- Close-ups

    void onCloseupBeforeOpened(Name closeup) override {
        if (closeup == "cu_distribution_box") updateCUDistributionBoxState();
        if (closeup != "cu_starship_door") return;
        loop(door(), "rain", rainTrack);
        updateCUStarshipDoorState();
    }

    void onCloseupCatcherClickUp(Name, Name catcher) override {
        if (catcher == "cr_background") showIdleBBT("BB_14_29");
        if (catcher == "cr_handle") isLockMended() ? openDoor() : tryToOpenDoor();
        if (catcher == "cr_lock") before("BB_14_35@END") ? showStoryBBT("BB_14_52") : showIdleBBT(isPowerCut() ? "BB_14_37" : "BB_14_39");
        if (catcher == "cr_door") openDistributionBox();
        if (catcher == "cr_icons" || catcher == "cr_switchers") showIdleBBT("BB_14_32");
        if (catcher == "cr_door_icon") showIdleBBT("BB_14_34");
        if (catcher != "cr_door_switcher") return;
        if (after("BB_14_35@END")) turnOnDoorLock();
        else if (!switchedOff) workOnBox(switchedOff, "CU_BOX_SWITCH_OFF", "action_2");
    }

    void onCloseupClosed(Name closeup) override {
        if (closeup != "cu_starship_door") return;
        if (between("BB_14_52@END", "BB_14_02@END")) return continueStory();
        if (!doorOpened) return;
        openErrand("STARSHIP", "cr_starship_suite");
        disable("cr_cu_starship_door");
        report("CH14_STARSHIP_DOOR_UNLOCKED");
        act("anim_door_scn/door_clipper", "show");
        play("anim_door_scn", "action_1").then([this] { updateSceneStaticState(); });
    }

    // --- The door

    static Thing door() { return cu("anim_clipper/anim_door"); }

    void updateCUStarshipDoorState() {
        const bool isJammed = before("BB_14_35@END"), isGivenUp = isJammed && after("BB_14_52@END");
        loop(door(), doorOpened ? "idle_2" : "idle_1", 0);
        setEnabled(cu("cr_background"), isGivenUp);
        for (const char* catcher : {"cr_handle", "cr_lock"}) setEnabled(cu(catcher), !isGivenUp);
        setShown(cu("button_door_problem"), isJammed);
        if (isJammed) act(cu("button_door_problem"), "action");
        else setShown(cu("button_door_off"), isPowerCut());
        if (isLockMended()) show(cu("button_door_opened"));
    }

    void tryToOpenDoor() {
        if (isPowerCut()) triedWithoutPower.set();
        playSound("CU_DOOR_TRY_OPEN");
        play(door(), "action_1", 0).locked().hudLocked().then([this] { after("BB_14_35@END") ? showIdleBBT("BB_14_36") : showStoryBBT("BB_14_52"); });
    }

    void openDoor() {
        doorOpened.set();
        playSound("CU_DOOR_OPEN");
        play(door(), "action_2", 0).locked().hudLocked().then([this] {
            updateCUStarshipDoorState();
            continueStory();
            closeCU();
        });
    }

    // --- The box

    static Thing box() { return cu("anim_clipper/anim_door_box"); }

    void updateCUDistributionBoxState() {
        if (!checkCUName("cu_distribution_box")) return;
        setEnabled(cu("cr_door"), !boxOpen);
        for (const char* catcher : {"cr_switchers", "cr_icons", "cr_door_icon"}) setEnabled(cu(catcher), after("BB_14_31@END"));
        setEnabled(cu("cr_door_switcher"), after("BB_14_31@END") && !switchedOn);
        loop(box(), firstOf({{switchedOn, "idle_4"}, {!boxOpen, "idle_1"}, {switchedOff, "idle_3"}, {true, "idle_2"}}), 0);
        if (switchedOn) return;
        if (!boxOpen) return loop(box(), "rain", rainTrack);
        if (auto* skeleton = nodeOf<BSpineAnimation>(box())) skeleton->clearTrack(rainTrack);
    }

    void workOnBox(const Flag& done, Name sound, Name track) {
        done.set();
        playSound(sound);
        updateSceneStaticState();
        play(box(), track, 0).locked().hudLocked().then([this] {
            updateCUDistributionBoxState();
            continueStory();
        });
    }

    void openDistributionBox() {
        disable(cu("cr_door"));
        boxWasOpened.set();
        workOnBox(boxOpen, "CU_BOX_OPEN", "action_1");
    }

    void turnOnDoorLock() {
        loop(box(), "rain", rainTrack);
        workOnBox(switchedOn, "CU_BOX_SWITCH_ON", "action_3");
    }

    void closeDistributionBox() {
        boxOpen.set(false);
        updateSceneStaticState();
        if (checkCUName("cu_distribution_box")) closeCU();
    }

    // --- Texts and leaving

    void onBlackBarFinish(Name text) override {
        if (text == "BB_14_02" || (text == "BB_14_52" && !getCU())) continueStory();
        if (text == "BB_14_30" || text == "BB_14_31") updateSceneStaticState();
        if (text == "BB_14_31") updateCUDistributionBoxState();
        if (text == "BB_14_38") closeDistributionBox();
        // The player may have gone over to the door while reading.
        if (isOneOf(text, {"BB_14_35", "BB_14_38"}) && checkCUName("cu_starship_door")) updateCUStarshipDoorState();
    }

    void onSceneCustomScrollFinished(Name finished) override {
        if (finished == scroll) report("CH14_CLIFFSIDE_ZOOM");
    }

    void onLeaveCurrentScene(Name) override {
        if (after("CH14_STARSHIP_DOOR_UNLOCKED")) report("CH14_STAR_DOOR_OPEN");
    }
};

const SceneLogic<CH14_Cliffside> ch14Cliffside{"CLIFFSIDE", {"CH14"}};
