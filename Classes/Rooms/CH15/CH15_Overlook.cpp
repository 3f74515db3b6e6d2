// The lighthouse's door is taped shut, and its handle is somewhere in the shed.

#include "Classes/Locations/Island/LC_Overlook.h"
#include "Classes/Sessions/Scripts/Room.h"

// Keeps the lighthouse door in one saved value, door, from which both the scene and the close-up
// are drawn. A tap, the handle or the end of a text moves that value forward, and
// updateCUBoardedDoor() then draws the new state and starts whatever comes by itself. With both
// tapes gone, the view zooms in for a text and out again, and the search for the handle begins.
// Once the handle is in and turned, the close-up closes itself, and onCloseupClosed() unlocks the
// lighthouse.
class CH15_Overlook : public LC_Overlook {
    // While a tape is being torn off, 1 and 3, the state that follows is saved already.
    enum class Door { TwoTapes, OneTape = 2, Bare = 4, LookedAt, NeedsHandle, HandleUsed, HandleIn, Opening, Open };
    // The order of the values counts, as the code compares them with < and >=. OneTape is 2 and
    // Bare is 4, so a new state must go where these tests still hold.
    static constexpr Saved<Door> door{"DOOR_STATE"};
    static constexpr Flag doorOffered{"CU_BOARDED_DOOR_ENABLED"}, handleAwaited{"HANDLE_CONSUMER_ENABLED"};
    static constexpr const char* closeup = "cu_boarded_door";

    void onLCLogicOpened() override {
        if (after("DLG_CH15_D01@END") && once(doorOffered)) enable("cr_cu_boarded_door");
        if (after("HO_OVERLOOK@TPL_1@COMPLETE") && once(handleAwaited)) enable("cr_handle_consumer");
        // Opening is still saved here if the game was left after the handle was turned but before
        // the close-up had closed. The unlocking is then done without the animation, and before
        // the scene is drawn, so that the patch is hidden at once.
        if (door == Door::Opening) openLighthouse();
        updateSceneStaticState();
        continueStory();
    }

    void updateSceneStaticState() {
        // With OneTape, 2 < 2 is false and 2 < 4 is true: the first tape is gone and the second
        // still hangs.
        setShown("tape_first", door < Door::OneTape);
        setShown("tape_second", door < Door::Bare);
        setShown("door_handle", door == Door::HandleIn);
        setShown("door_opened", door >= Door::Opening);
        // The patch stays through Opening and goes with Open, so it still covers the door when the
        // close-up closes and the opening animation takes its place.
        setShown("cu_door_patch", door != Door::Open);
    }

    // Reached from a closing close-up or from a scene opened in the state Opening. Saving Open
    // keeps both from doing it again.
    static void openLighthouse() {
        unlockScene("LIGHTHOUSE");
        door.set(Door::Open);
        addTransitionCS("LIGHTHOUSE", "CH15", "CS_LIGHTHOUSE_VIEW", OnTheWay::Optional);
        reportOnce("CH15_LIGHTHOUSE_DOOR_UNLOCKED");
    }

    // Also when another text has cut "BB_15_20" short: only its end leads to the shed.
    static bool missesHandle() { return door == Door::LookedAt || door == Door::NeedsHandle; }

    void updateSceneDynamicState() override {
        // One text at a time: each branch returns, and the next text gets its turn when the story
        // is continued.
        if (between("BB_15_20@END", "BB_15_23@END")) return showStoryBBT("BB_15_23");
        if (missesHandle() && before("BB_15_20@END")) return showStoryBBT("BB_15_20");
        if (between("DOOR_HANDLE@TAKEN", "BB_15_03@END")) return showStoryBBT("BB_15_03");
    }

    // --- The handle

    void onIBItemAdded(Name item) override {
        LC_Overlook::onIBItemAdded(item);
        if (item == "DOOR_HANDLE") continueStory();
    }

    void onInvItemConsumed(Name item) override {
        if (item != "DOOR_HANDLE") return;
        // Saved before the close-up opens, because updateCUBoardedDoor() finds HandleUsed there
        // and puts the handle in. When the handle is used inside the close-up, the same update is
        // called directly.
        door.set(Door::HandleUsed);
        openCloseupFrom(closeup);
    }

    void onCloseupInvItemConsumed(Name name, Name item) override {
        if (name != closeup || item != "DOOR_HANDLE") return;
        door.set(Door::HandleUsed);
        updateCUBoardedDoor();
    }

    // --- The close-up

    static Thing boards() { return cu("anim_clipper/anim_door"); }
    static Thing tapes() { return cu("anim_clipper/anim_tape"); }

    void onCloseupBeforeOpened(Name name) override {
        if (name != closeup) return;
        runRainCUAnim();
        // Needed for the door with two tapes: updateCUBoardedDoor() starts idle_1 itself just for
        // OneTape.
        loop(tapes(), "idle_1", 0);
        updateCUBoardedDoor();
    }

    void runRainCUAnim() {
        loop(boards(), "rain", 2);
        // The tapes' rain takes index 3, since their idle and the two torn tapes use 0, 1 and 2.
        loop(tapes(), "rain", 3);
        for (const char* rain : {"anim_clipper/anim_rain_left", "anim_clipper/anim_rain_right"}) loop(cu(rain), "idle");
    }

    // Draws the close-up for the current state, and may also take the next step: it runs before
    // the opening, after each animation of workOnDoor() and after BB_15_20.
    void updateCUBoardedDoor() {
        if (!nodeOf(boards()) || !nodeOf(tapes())) return;
        loop(boards(), firstOf({{door >= Door::Opening, "idle_3"}, {door == Door::HandleIn, "idle_2"}, {true, "idle_1"}}), 0);
        // Each torn tape is held at the index where its tearing was played, the first at 2 and the
        // second at 1. From Bare on, both are held.
        if (door >= Door::OneTape) loop(tapes(), "tape_1_0", 2);
        if (door == Door::OneTape) loop(tapes(), "idle_1", 0); // anew, with its sound
        if (door >= Door::Bare) loop(tapes(), "tape_2_0", 1);
        setSwipeable(cu("cr_tapes"), door < Door::Bare);
        flutter();
        // The door stays Bare until stepBack() has zoomed out, so a player who leaves earlier gets
        // the zoom and the text again next time.
        if (door == Door::Bare) act(cu("anim_clipper"), "zoom_in").locked().then([this] { showIdleBBT("BB_15_39"); });
        if (door >= Door::NeedsHandle) enable(cu("cr_door_handle"));
        if (door == Door::NeedsHandle && holds("DOOR_HANDLE")) enable(cu("cr_handle_consumer"));
        if (door == Door::HandleUsed) putHandleIn();
        // Reached when the turning of the handle has been played, as workOnDoor() saves Opening
        // first and updates afterwards.
        if (door == Door::Opening) closeCU(1);
    }

    void flutter() {
        if (door < Door::Bare) replaySound(door == Door::TwoTapes ? "CU_BOARD_DOOR_IDLE_TWO_TAPES" : "CU_BOARD_DOOR_IDLE_ONE_TAPE");
    }

    void onSpineAnimTrackComplete(Name node, Name track) override {
        // The sound is started anew at each end of the idle loop, which keeps the two together.
        // From Bare on, flutter() plays nothing.
        if (node == "anim_tape" && track == "idle_1") flutter();
    }

    void onCloseupCatcherClickUp(Name name, Name catcher) override {
        if (name != closeup) return;
        // The return matters: workOnDoor() changes door at once, so without it the same tap would
        // pass the next test and tear the second tape too.
        if (catcher == "cr_tapes" && door == Door::TwoTapes) return workOnDoor(Door::OneTape, tapes(), "action_1", 2);
        if (catcher == "cr_tapes" && door == Door::OneTape) return workOnDoor(Door::Bare, tapes(), "action_2", 1);
        if (catcher == "cr_door_handle") tryHandle();
    }

    void putHandleIn() {
        disable("cr_handle_consumer", cu("cr_handle_consumer"));
        workOnDoor(Door::HandleIn, boards(), "action_1", 1);
    }

    void tryHandle() {
        if (between("BB_15_20@END", "DOOR_HANDLE@TAKEN")) return showIdleBBT("BB_15_21");
        if (holds("DOOR_HANDLE")) return showIdleBBT("BB_15_22");
        // What is left after the two texts is a handle not yet found or already used. Only the
        // used one turns, and not again while the door is opening.
        if (before("DOOR_HANDLE@USED") || door == Door::Opening) return;
        disable("cr_cu_boarded_door");
        workOnDoor(Door::Opening, boards(), "action_2", 2);
    }

    // The new state is saved before the animation, so leaving halfway loses nothing. A tap on the
    // last tape takes door from 2 to 4, plays action_2 at index 1, and the update that follows
    // starts the zoom.
    void workOnDoor(Door next, const Thing& skeleton, Name track, int index) {
        door.set(next);
        play(skeleton, track, index).locked().then([this] {
            updateCUBoardedDoor();
            updateSceneStaticState();
        });
    }

    void onCloseupClosed(Name name) override {
        if (name != closeup) return;
        // Whoever closes the close-up before the errand has been given gets the pending text in
        // the scene.
        if (missesHandle() && before("BB_15_23@END")) return continueStory();
        if (door != Door::Opening) return;
        openLighthouse();
        hide("cu_door_patch", "anim_door_lighthouse_2");
        show("anim_door_lighthouse");
        play("anim_door_lighthouse", "open").thenLoop("idle_opened");
    }

    // --- Texts

    void onBlackBarFinish(Name text) override {
        // If the close-up was closed during the text there is nothing to zoom out of, and the door
        // stays Bare.
        if (text == "BB_15_39" && checkCUName(closeup)) stepBack();
        if (text == "BB_15_23") openErrand("HO_OVERLOOK", "cr_ho_overlook");
        if (text != "BB_15_20") return;
        door.set(Door::NeedsHandle);
        // In the close-up the handle's catcher is wanted now, and the story waits for the closing.
        // In the scene it goes on at once.
        if (checkCUName(closeup)) updateCUBoardedDoor();
        else if (after("BB_15_20@END")) continueStory();
    }

    void stepBack() {
        act(cu("anim_clipper"), "zoom_out").locked().then([this] {
            door.set(Door::LookedAt);
            continueStory();
        });
    }
};

const SceneLogic<CH15_Overlook> ch15Overlook{"OVERLOOK", {"CH15"}};
