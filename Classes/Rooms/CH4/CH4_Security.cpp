// The Admiral tries the radio and mends the recorder. Lucas's watch tells where to look in the footage.

#include "Classes/Locations/House/LC_Security.h"
#include "Classes/Sessions/Scripts/Room.h"

// Leads from the radio to the multimeter and then to the footage, with the Admiral's dialogs in
// between. Items and story points drive it: sideScenesDependences opens what an item allows,
// updateSceneStaticState draws the screens, and updateSceneDynamicState starts the next dialog,
// text or comic.
class CH4_Security : public LC_Security {
    static constexpr Flag admiralPlaced{"ADM_SHOWED"}, radioClosed{"RADIO_PUZZLE_MG_LOCKED"}, handHeldOut{"ADMIRAL_HAND_ANIMATED"},
        revealSet{"CS_FOOTAGE_REVEAL_INIT"};

    void onLCLogicOpened() override {
        sideScenesDependences();
        updateSceneStaticState();
        updateCharIdleStates();
        continueStory();
    }

    // Runs on entry and again whenever a closeup is about to close, so each step here has to bear
    // repeating.
    void sideScenesDependences() {
        reportOnce("CH4_SECURITY_ROOM_FIRST_ENTER");
        if (after("CU_SECURITY_DOOR_COMPLETED") && once(admiralPlaced)) placeHere("CHAR_ADMIRAL");
        if (holds("MULTIMETER")) enable("cr_multimeter");
        if (holds("LUKAS_WATCH")) enable("cr_lukas_watch", "cr_cu_footage");
        if (after("MG_RADIO@END") && once(radioClosed)) lockScene("MG_RADIO");
    }

    void updateSceneStaticState() {
        show("buttom");
        setEnabled("cr_mg_radio", before("MG_RADIO@END"));
        // Tested first, because the multimeter has been taken by then too and the other branch
        // would bring the day screen back.
        if (after("CU_FOOTAGE_END")) {
            // The day screen may have been shown earlier in this same visit, so it has to be
            // hidden explicitly.
            hide("time", "screen_day");
            show("cam", "screen_broke");
        } else if (after("MULTIMETER@TAKEN")) {
            show("cam", "time", "screen_day");
        }
        if (after("LUKAS_WATCH@USED")) show("clock");
    }

    void updateCharIdleStates() {
        // The multimeter passes through three stages: not yet taken gives idle_2, in the inventory
        // idle_4, used idle_1.
        loop("CHAR_ADMIRAL", {{between("CODE_ENTERED_SUCCESSFUL", "MG_RADIO@END"), "idle_1"},
                              {between("MG_RADIO@END", "MULTIMETER@TAKEN"), "idle_2"},
                              {holds("MULTIMETER"), "idle_4"},
                              {after("MULTIMETER@USED"), "idle_1"}});
    }

    void updateSceneDynamicState() override {
        // The flag alone won't do: while the footage is open, flags are looked up under its tag.
        if (holds("MULTIMETER") && once(handHeldOut)) return void(play("CHAR_ADMIRAL", "action_3").then([this] { updateCharIdleStates(); }));
        // The first open step wins. Each period starts where an earlier step or a player's action
        // ends.
        if (between("CU_SECURITY_DOOR_COMPLETED", "DLG_CH4_D7@END")) return runStoryDialog("DLG_CH4_D7");
        if (between("MG_RADIO@END", "DLG_CH4_D8@END")) return runStoryDialog("DLG_CH4_D8");
        if (between("MULTIMETER@USED", "DLG_CH4_D10@END")) return runStoryDialog("DLG_CH4_D10");
        if (between("DLG_CH4_D10@END", "BB_4_21@END")) return showStoryBBT("BB_4_21");
        if (between("CU_FOOTAGE_END", "CS_FOOTAGE_REVEAL@START")) return revealFootage();
    }

    void revealFootage() {
        // The transition is added once, but the payment is tried on each call. If it fails, a
        // later continueStory can ask again without adding the comic twice.
        if (once(revealSet)) addTransitionCS("BASEMENT_HALL", "CH4", "CS_FOOTAGE_REVEAL", OnTheWay::Mandatory);
        if (payFor("CS_FOOTAGE_REVEAL")) teleportToScene("BASEMENT_HALL");
    }

    void onStoryPointReached(Name point) override {
        // Both points change what the screens show, so the scene is redrawn at once and not only
        // on the next entry.
        if (isOneOf(point, {"LUKAS_WATCH@USED", "CU_FOOTAGE_END"})) updateSceneStaticState();
        if (point == "CU_FOOTAGE_END") continueStory();
    }

    void onQVCharSATouched(Name character, Name) override {
        if (character != "CHAR_ADMIRAL") return;
        // Between these periods the Admiral has no idle line, for example after the multimeter is
        // used but before DLG_CH4_D10 ends.
        chat({{between("DLG_CH4_D8@END", "MULTIMETER@TAKEN"), "DLG_CH4_IDLE_ADMIRAL_05"},
              {holds("MULTIMETER"), "DLG_CH4_IDLE_ADMIRAL_07"},
              {between("DLG_CH4_D10@END", "LUKAS_WATCH@TAKEN"), "DLG_CH4_IDLE_ADMIRAL_06"},
              {between("LUKAS_WATCH@TAKEN", "CU_FOOTAGE_END"), "DLG_CH4_IDLE_ADMIRAL_08"}});
    }

    void onInvItemConsumed(Name item) override {
        if (item == "LUKAS_WATCH") {
            updateSceneStaticState();
            openCloseupFrom("cu_footage");
        }
        if (item != "MULTIMETER") return;
        disable("cr_multimeter");
        playSound("ADMIRAL_TAKES_MULTIMETER");
        // The next dialog waits until he has taken the multimeter, as continueStory is called only
        // when action_4 ends.
        play("CHAR_ADMIRAL", "action_4").then([this] {
            continueStory();
            updateCharIdleStates();
        });
    }

    void onCloseupBeforeClosed(Name) override {
        updateSceneStaticState();
        sideScenesDependences();
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH4_D10") continueStory();
        if (dialog != "DLG_CH4_D7") return;
        // Opened here after the Admiral's first dialog, and locked again by sideScenesDependences
        // once the radio is done.
        unlockScene("MG_RADIO");
        updateSceneStaticState();
    }
};

const SceneLogic<CH4_Security> ch4Security{"SECURITY", {"CH4"}};
