// The starship's door: the cap comes off the lock, the key card goes in, the handle is pulled.

#include "Classes/Locations/Island/LC_Cliffside.h"
#include "Classes/Sessions/Scripts/Room.h"

#include <utility>

// Three deeds, each with a start and a finish, carry the door from shut to open. Scene and
// close-up both draw their state from those marks: workOnDoor() begins a deed, plays it and
// finishes it, and the update methods then show the result. The key may be dropped in the room or
// in the close-up, and both ways end in tryKey().
class CH3_Cliffside : public LC_Cliffside {
    static constexpr Flag doorOffered{"DOOR_CATCHERS_ENABLED"}, doorSeen{"CU_DOOR_CATCHERS_ENABLED"};
    static constexpr const char* hints = "CH03_STARSHIP_HO";
    // Start and finish are kept apart so that catchers can go off while an animation runs and the
    // next ones come on only at its end.
    static constexpr Deed openingCap{"OPEN_CAP_ANIM_STARTED", Mark::point("STARSHIP_CAP_OPENED"), hints, {"DOWN_ARROW"}},
        usingKey{"USE_KEY_ANIM_STARTED", "USE_KEY_ANIM_FINISHED", hints, {"USE_KEY"}},
        openingDoor{"STARSHIP_DOOR_ANIM_STARTED", Mark::point("STARSHIP_DOOR_OPENED"), hints, {"SWITCH_KNOB", "OPEN_STARSHIP_DOOR_CU"}};

    bool keyUsedOnScene_ = false; // it waits for the close-up

    void onLCLogicOpened() override {
        setCUStateFunc("cu_starship_door", [this] { updateCUStarshipSuite(); });
        if (repair(openingCap, usingKey, openingDoor)) updateSceneCatchers();
        // Offered once only, so that a later opening does not switch on again what
        // updateSceneCatchers() has switched off.
        if (after("COURTYARD_GATE_OPENED") && once(doorOffered)) enable("cr_cu_starship_door", "cr_consumer_door_closed");
        updateSceneStaticState();
    }

    void updateSceneStaticState() {
        if (!openingDoor.finished) loop("anim_door_scn", "idle_1");
        // The looks build on one another: without the cap off there is no green light to show, so
        // each unfinished deed ends the update.
        if (!openingCap.finished) return;
        hide("cap");
        show("cap_open");
        if (!usingKey.finished) return;
        hide("light_red");
        show("light_green");
    }

    void updateSceneCatchers() {
        // Tested from the last deed back, as earlier ones stay finished. With the cap off and the
        // key started but not finished, the third test is the one that holds: the card catchers go
        // off and the handle is not yet swipeable.
        if (openingDoor.finished) return openErrand("STARSHIP", "cr_starship_suite");
        if (openingDoor.started) return disable("cr_cu_starship_door", cu("cr_handle"));
        if (usingKey.started) {
            disable("cr_consumer_door", cu("cr_card_slot"), cu("cr_panel"));
            return setSwipeable(cu("cr_handle"), usingKey.finished);
        }
        if (openingCap.finished) return enable("cr_consumer_door", cu("cr_card_slot"), cu("cr_panel"));
        if (openingCap.started) return disable("cr_consumer_door_closed", cu("cr_card_slot_closed"), cu("cr_background"), cu("cr_cap"));
    }

    // --- The key. Dropped where it doesn't fit yet, it is tried all the same.

    void onInvItemConsumed(Name item) override {
        if (item != "STARSHIP_KEY") return;
        begin(usingKey);
        takeKeyToDoor();
    }

    void onWrongInvItemDrop(QVCatcherNode*, Name, Name item, const Vec2&) override {
        if (item == "STARSHIP_KEY") takeKeyToDoor();
    }

    void takeKeyToDoor() {
        // The close-up is not open yet, so the attempt is noted here and made in
        // onCloseupOpened().
        keyUsedOnScene_ = true;
        openCloseupFrom("cu_starship_door");
    }

    void onCloseupInvItemConsumed(Name, Name item) override {
        if (item == "STARSHIP_KEY") tryKey();
    }

    void onCloseupWrongInvItemDrop(Name, QVCatcherNode*, Name, Name item, const Vec2&) override {
        if (item == "STARSHIP_KEY") tryKey();
    }

    void tryKey() {
        // With the cap still on, the key only makes the door shake, and the state function then
        // brings back the idle and the catchers.
        if (openingCap.finished) return workOnDoor(usingKey, "CU_CLIFF_LOCK_SLIDE_CARD", "action_2");
        showIdleBBT("BB_3_30");
        play(door(), "shake").then([this] { updateCUStarshipSuite(); });
    }

    // --- The close-up

    static Thing door() { return cu("anim_clipper/anim_door"); }

    void updateCUStarshipSuite() {
        // Comes before updateSceneCatchers(), which may switch these same catchers off again if
        // the cap is already being opened.
        if (once(doorSeen)) enable(cu("cr_cap"), cu("cr_card_slot_closed"), cu("cr_background"));
        updateSceneCatchers();
        loop(door(), {{openingDoor.finished, "idle_4"}, {usingKey.finished, "idle_3"}, {openingCap.finished, "idle_2"}, {true, "idle_1"}});
        enableGestures(cu("cr_cap"));
    }

    void onCloseupOpened(Name closeup) override {
        if (closeup != "cu_starship_door") return;
        // The exchange clears the note as it reads it, so a later opening does not try the key by
        // itself.
        if (std::exchange(keyUsedOnScene_, false)) tryKey();
        if (!openingCap.finished) playArrow(cu("open_cap_arrow"));
    }

    void onCloseupCatcherClickUp(Name, Name catcher) override {
        if (catcher == "cr_handle") workOnDoor(openingDoor, "CU_CLIFF_DOOR_OPEN", "action_3");
        if (catcher != "cr_cap") return;
        stopArrow(cu("open_cap_arrow"));
        workOnDoor(openingCap, "CU_CLIFF_LOCK_OPEN", "action_1");
    }

    void workOnDoor(const Deed& deed, Name sound, Name track) {
        // Begun before the catchers are updated, so that they go off for the length of the
        // animation and the deed cannot be started twice by touch.
        begin(deed);
        updateSceneCatchers();
        playSound(sound);
        // The deed is captured by reference, which holds because the deeds are static members and
        // outlive the animation. A temporary passed here would be gone by then.
        play(door(), track).locked().then([this, &deed] {
            // Finished first, since both updates and the test for closing read this mark.
            finish(deed);
            updateSceneStaticState();
            updateCUStarshipSuite();
            if (openingDoor.finished) closeCU();
        });
    }

    void onCloseupClosed(Name closeup) override {
        // The door in the room swings open only when the close-up no longer covers it.
        // workOnDoor() closes the close-up after the last deed, which leads here.
        if (closeup == "cu_starship_door" && openingDoor.finished) play("anim_door_scn", "action_1").thenLoop("idle_2");
    }
};

const SceneLogic<CH3_Cliffside> ch3Cliffside{"CLIFFSIDE", {"CH3"}};
