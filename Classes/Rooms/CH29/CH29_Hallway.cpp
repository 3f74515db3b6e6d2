/*
 * Stages the meetings with Zivuz in the hallway. Opening the scene works out one phase from the
 * story marks, and that phase picks the row of a table from which placement, dialogs and idle
 * lines are read. He is placed first, then given his idle, then the story goes on. Dialog endings
 * lock scenes, add transitions and switch on the chloroform catcher, teleports record which way
 * was chosen, and leaving removes Zivuz once the meeting counts as over.
 */
#include "Classes/Locations/House/LC_Hallway.h"
#include "Classes/Sessions/Scripts/Room.h"

// Zivuz comes back here between the rooms of the Haven. The keep and the control room may be seen in either order.
class CH29_Hallway : public LC_Hallway {
    // Indexes the table below.
    enum Phase { None, Arrived, KeepSeen, ControlRoomSeen, BothSeen, ChloroformFound };
    struct Meeting {
        Flag placed;
        const char *dialog, *idleDialog;
    };
    // Rows follow the order of Phase: KeepSeen is 2, so meetings[2] gives INIT_B and DLG_CH29_D07.
    // A phase added or moved there needs the same change here. The empty row 0 stands for None.
    static constexpr Meeting meetings[] = {
        {{""}, "", ""},
        {{"INIT_A"}, "DLG_CH29_D02", "DLG_CH29_IDLE_ZIVUZ_02"},
        {{"INIT_B"}, "DLG_CH29_D07", "DLG_CH29_IDLE_ZIVUZ_07"},
        {{"INIT_C"}, "DLG_CH29_D15", "DLG_CH29_IDLE_ZIVUZ_11"},
        {{"INIT_D"}, "DLG_CH29_D16", "DLG_CH29_IDLE_ZIVUZ_12"},
        {{"INIT_E"}, "DLG_CH29_D21", "DLG_CH29_IDLE_ZIVUZ_13"},
    };

    // Set only when the scene opens, so a dialog that ends while the player is here does not move
    // the phase on.
    Phase phase_ = None;

    static bool isWayChosen() { return after("CH29_RAVODAVU_KEEP_FIRST") || after("CH29_CONTROL_ROOM_FIRST"); }
    // Needs a phase other than None, since row 0 has no dialog. The callers check that first.
    bool hasSpoken() const { return after(std::string(meetings[phase_].dialog) + "@END"); }

    void onLCLogicOpened() override {
        phase_ = loadSceneLogicState();
        sideScenesDependencies();
        updateCharsIdleStates();
        continueStory();
    }

    // Both rooms still count as seen after BB_29_09, so ChloroformFound has to be tested before
    // BothSeen. The phases for a single room also ask for the way chosen: if the control room was
    // chosen first but only the keep is seen, the result is None until BB_29_09 or the control
    // room is done.
    static Phase loadSceneLogicState() {
        const bool keepSeen = after("DLG_CH29_D06@END"), controlRoomSeen = after("DLG_CH29_D14@END");
        if (after("DLG_CH29_D01@END") && !keepSeen && !controlRoomSeen) return Arrived;
        if (keepSeen && !controlRoomSeen && after("CH29_RAVODAVU_KEEP_FIRST")) return KeepSeen;
        if (controlRoomSeen && !keepSeen && after("CH29_CONTROL_ROOM_FIRST")) return ControlRoomSeen;
        if (after("BB_29_09@END")) return ChloroformFound;
        return keepSeen && controlRoomSeen ? BothSeen : None;
    }

    void sideScenesDependencies() {
        // Each phase has its own flag, so he is placed once per meeting and this step does not
        // bring him back after he has left.
        if (phase_ != None && once(meetings[phase_].placed)) {
            if (phase_ == ControlRoomSeen || phase_ == BothSeen) unlockScene("CREATIVE_HUB");
            placeHere("CHAR_ZIVUZ", phase_ == Arrived ? "State1" : "State2");
        }
        // The keep may have had him while he waits for the chloroform.
        if (phase_ == ChloroformFound && !isMeetingOver() && !isHere("CHAR_ZIVUZ")) placeHere("CHAR_ZIVUZ", "State2");
        // Undoes the lock set at the end of DLG_CH29_D02, once the living quarters have reported
        // the two gone.
        if (after("CH29_ZIVUZ_AND_BIRD_GONE") && !profile().isSceneUnlock("ENTRANCE_HALL")) unlockScene("ENTRANCE_HALL");
    }

    void updateCharsIdleStates() {
        if (!isHere("CHAR_ZIVUZ")) return;
        if (phase_ == BothSeen) setCharState("CHAR_ZIVUZ", "State2");
        if (phase_ == ChloroformFound)
            loop("CHAR_ZIVUZ", {{after("DLG_CH29_D22@END"), "idle_4"}, {after("CHLOROFORM@USED"), "idle_3"}, {after("DLG_CH29_D21@END"), "idle_2"}});
    }

    void updateSceneDynamicState() override {
        if (phase_ == None) return;
        if (!hasSpoken()) return runStoryDialog(meetings[phase_].dialog);
        if (phase_ == ChloroformFound && between("CHLOROFORM@USED", "DLG_CH29_D22@END")) return runStoryDialog("DLG_CH29_D22");
    }

    void onQVCharSATouched(Name character, Name) override {
        if (character != "CHAR_ZIVUZ" || phase_ == None) return;
        chat({{after("DLG_CH29_D22@END"), "DLG_CH29_IDLE_ZIVUZ_14"}, {phase_ != ChloroformFound || hasSpoken(), meetings[phase_].idleDialog}});
    }

    void onInvItemConsumed(Name item) override {
        if (item != "CHLOROFORM") return;
        disable("cr_chloroform_consumer");
        play("CHAR_ZIVUZ", "action_2").thenLoop("idle_3");
        continueStory();
    }

    void onDialogSpeechMarkTriggered(Name dialog, Name mark) override {
        if (dialog != "DLG_CH29_D22") return;
        if (mark == "CHANGE_POSE") play("CHAR_ZIVUZ", "action_3").thenLoop("idle_4");
        if (mark == "POSE_3") play("CHAR_ZIVUZ", "action_4").thenLoop("idle_1");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH29_D02") {
            lockScene("ENTRANCE_HALL");
            lockScene("CREATIVE_HUB");
            addTransitionCS("RAVODAVU_KEEP", "CH29", "CS_OUT_COLD", OnTheWay::Optional);
        }
        if (dialog == "DLG_CH29_D21") {
            play("CHAR_ZIVUZ", "action_1").thenLoop("idle_2");
            enable("cr_chloroform_consumer");
        }
        if (dialog == "DLG_CH29_D22") {
            addTransitionCS("ENTRANCE_HALL", "CH30", "CS_THE_VAULT", OnTheWay::Optional);
            profile().setSceneMode("ENTRANCE_HALL", "CH30");
        }
    }

    void onSceneTeleportDisabledClick(QVSceneTeleport* teleport) override {
        if (teleport && teleport->checkTeleportSceneID("CREATIVE_HUB")) showIdleBBT("BB_29_40");
    }

    void onBeforeTeleportToScene(std::string& scene, std::string& mode) override {
        LC_Hallway::onBeforeTeleportToScene(scene, mode);
        // Only the first choice is recorded, so these lines set one of the two marks at most.
        // loadSceneLogicState() relies on that to tell KeepSeen from ControlRoomSeen.
        if (scene == "CONTROL_ROOM" && !isWayChosen()) report("CH29_CONTROL_ROOM_FIRST");
        if (scene == "RAVODAVU_KEEP" && !isWayChosen()) report("CH29_RAVODAVU_KEEP_FIRST");
        if (scene == "ENTRANCE_HALL" && after("DLG_CH29_D22@END")) mode = "CH30";
    }

    bool isMeetingOver() const {
        // The first meeting ends with the choice of way and not with its dialog.
        if (phase_ == Arrived) return isWayChosen();
        if (phase_ == ChloroformFound) return after("DLG_CH29_D22@END");
        return phase_ != None && hasSpoken();
    }

    void onLeaveCurrentScene(Name nextScene) override {
        if (!isMeetingOver()) return;
        removeCharFromCurrentScene("CHAR_ZIVUZ");
        if (phase_ == ChloroformFound && nextScene == "ENTRANCE_HALL") enterChapter("CH30");
    }
};

const SceneLogic<CH29_Hallway> ch29Hallway{"HALLWAY", {"CH29"}};
