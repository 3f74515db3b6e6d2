// The yacht burns and sinks. Radoz photographs what was left on the planks, and the boathouse's padlock, before she takes that off.

#include "Classes/Locations/Island/LC_Docks.h"
#include "Classes/Phone/PhoneTypes.h"
#include "Classes/Sessions/Scripts/Room.h"

// Plays the sinking, the photo of the planks, the padlock and the opened boathouse as one chain of
// steps, where the end of one makes the next due. updateSceneDynamicState picks the due step, and
// the handlers for finished dialogs, texts, photos and cutscenes call continueStory to go on. The
// flags hold what the story marks do not tell, such as whether the door is open. What the scene
// shows is worked out afresh from marks and flags, so entering again restores it.
class CH10_Docks : public LC_Docks {
    static constexpr Flag guestsPlaced{"STATE_A_INITED"}, katIsStill{"CHAR_KAT_ACTION_END"}, katGone{"KAT_CAME_OUT"}, padlockOffered{"CR_LOCK_INITED"},
        padlockFound{"CU_BOATHOUSE_DOOR_FOUND"}, doorOpened{"CU_BOATHOUSE_DOOR_OPENED"};

    void onLCLogicOpened() override {
        setCUStateFunc("cu_boathouse_door", [this] { updateCUBoathouseDoorState(); });
        // Placed a single time. Vovir and Zod are dismissed after the cutscene, and a second
        // placing would bring them back.
        if (after("DLG_CH10_D1@END") && once(guestsPlaced)) placeHere({"CHAR_VOVIR", "CHAR_ZOD", "CHAR_KAT"});
        updateCharsIdleStates();
        // A gesture cut short by leaving would keep this false, and Kat would not point again.
        katIsStill.set();
        updateSceneStaticState();
        continueStory();
    }

    void updateCharsIdleStates() {
        if (between("DLG_CH10_D2@START", "DLG_CH10_D2@END")) placeHere({"CHAR_ZOD", "CHAR_KAT"});
        // Opening the camera puts Kat in State4. If the room is opened again before that photo is
        // finished, Kat goes back to State3, the pose given after the cutscene.
        if (between("BB_10_01@END", "CAMERA@DOCKS_TORCH_AND_SPILL@END") && isHere("CHAR_KAT", "State4")) placeHere("CHAR_KAT", "State3");
        if (between("DLG_CH10_D4@END", "DLG_CH10_D5@END")) placeHere("CHAR_KAT", "State5");
    }

    void updateSceneStaticState() {
        // Two stages of wreckage: with the boat sunk and the tank not yet taken, wreckage_1 shows
        // and wreckage_2 does not; taking FUEL_TANK swaps them and adds the flotsam.
        const bool hasSunk = after("CS_SINKING_BOAT@END"), hasDrifted = after("FUEL_TANK@TAKEN");
        loop("anim_door", doorOpened ? "idle_2" : "idle_1");
        setShown("underwater_light", after("UNDERWATER_LIGHT_SWITCHED"));
        setShown("yacht", !hasSunk);
        setShown("wreckage_1", hasSunk && !hasDrifted);
        setShown("wreckage_2", hasDrifted);
        for (const char* flotsam : {"w1", "w2", "w3", "w4", "w5", "w6", "w7"}) setSlotShown("anim_sea_left", flotsam, hasDrifted);
        for (const char* flotsam : {"w14", "w15", "w16"}) setSlotShown("anim_sea_right", flotsam, hasDrifted);
    }

    void updateSceneDynamicState() override {
        if (between("DLG_CH10_D1@END", "DLG_CH10_D2@END")) return runStoryDialog("DLG_CH10_D2");
        if (between("DLG_CH10_D2@END", "CS_SINKING_BOAT@END")) return runCutscene("CS_SINKING_BOAT");
        if (between("CS_SINKING_BOAT@END", "DLG_CH10_D3@END")) return runStoryDialog("DLG_CH10_D3");
        if (between("DLG_CH10_D3@END", "BB_10_01@END")) return showStoryBBT("BB_10_01");
        if (between("BB_10_01@END", "CAMERA@DOCKS_TORCH_AND_SPILL@END")) return runCameraWithTemplate("DOCKS_TORCH_AND_SPILL");
        if (between("CAMERA@DOCKS_TORCH_AND_SPILL@END", "DLG_CH10_D4@END")) return runStoryDialog("DLG_CH10_D4");
        // Between the end of DLG_CH10_D4 and the end of BB_10_22 no line here applies: the story
        // waits for the click on the padlock.
        if (between("BB_10_22@END", "CAMERA@DOCKS_LOCK@END")) return runCameraWithTemplate("DOCKS_LOCK");
        if (doorOpened && before("DLG_CH10_D5@END")) return runStoryDialog("DLG_CH10_D5");
    }

    // --- Kat

    void onQVCharSATouched(Name character, Name) override {
        // Latest first, since after DLG_CH10_D5 both conditions hold.
        if (character == "CHAR_KAT") chat({{after("DLG_CH10_D5@END"), "DLG_CH10_IDLE_KAT_04"}, {after("DLG_CH10_D4@END"), "DLG_CH10_IDLE_KAT_03"}});
    }

    void katPoints() {
        playSound("KAT_SHOWS_TO_DOOR");
        act("CHAR_KAT", "point_on_door").then([] { katIsStill.set(); });
    }

    // --- The padlock

    void updateCUBoathouseDoorState() { loop(cu("clipping/anim_door"), doorOpened ? "idle_2" : "idle_1"); }

    void onCloseupOpened(Name closeup) override {
        if (closeup != "cu_boathouse_door") return;
        // Enabled a single time, so that opening the close-up again cannot undo the disable made
        // when the padlock comes off.
        if (once(padlockOffered)) enable(cu("cr_lock"));
        enableGestures(cu("cr_lock"));
        if (padlockFound && before("BB_10_22@END")) showStoryBBT("BB_10_22");
    }

    void onCloseupCatcherClickUp(Name closeup, Name catcher) override {
        if (closeup != "cu_boathouse_door" || catcher != "cr_lock") return;
        // The first click finds the padlock and shows BB_10_22, which leads to the photo. Clicks
        // do nothing more until DOCKS_LOCK is photographed, and the next one takes the padlock
        // off.
        if (once(padlockFound)) return showStoryBBT("BB_10_22");
        if (before("CAMERA@DOCKS_LOCK@END")) return;
        // Set before the animation, because onCloseupClosed, reached through closeCU below, opens
        // the outer door only if this is set.
        doorOpened.set();
        disable("cr_cu_boathouse_door", cu("cr_lock"));
        playSound("CU_PADLOCK_OFF");
        play(cu("clipping/anim_door"), "action_1").locked().thenLoop("idle_2").then([this] { closeCU(); });
    }

    void onCloseupClosed(Name closeup) override {
        if (closeup != "cu_boathouse_door" || !doorOpened) return;
        playSound("BOATHOUSE_DOOR_OPEN");
        play("anim_door", "action_1").then([this] { updateSceneStaticState(); });
        continueStory();
    }

    // --- The photos

    void onPhoneFinishOpen(ePhoneGuiScreenType screen, const BValue&) override {
        if (screen != PGST_CAMERA) return;
        // The padlock's close-up may be open at this point; onCameraTemplateFinish opens it again
        // after the photo.
        if (after("DLG_CH10_D4@END")) closeCU();
        placeHere("CHAR_KAT", "State4");
    }

    void onCameraTemplateFinish(Name photo) override {
        if (photo == "DOCKS_TORCH_AND_SPILL") continueStory();
        if (photo == "DOCKS_LOCK") openCloseupFrom("cu_boathouse_door");
    }

    // --- Dialogs, texts, comics and leaving

    void onDialogStarts(Name dialog) override {
        if (dialog == "DLG_CH10_D5") placeHere("CHAR_KAT", "State4");
        // While Kat is still pointing, starting this dialog again does not restart the gesture.
        if (dialog != "DLG_CH10_IDLE_KAT_03" || !katIsStill) return;
        katIsStill.set(false);
        katPoints();
    }

    void onDialogSpeechMarkTriggered(Name dialog, Name mark) override {
        if (dialog != "DLG_CH10_D2" || mark != "CHANGE_POSE") return;
        placeHere("CHAR_KAT", "State2");
        playSound("KAT_TURNS_TO_RADOZ");
        act("CHAR_KAT", "turn_head");
        playSound("ZOD_TURNS_TO_RADOZ");
        play("CHAR_ZOD", "action_1").thenLoop("idle");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH10_D4") {
            placeHere("CHAR_KAT", "State5");
            katPoints();
            enable("cr_cu_boathouse_door");
        }
        if (dialog == "DLG_CH10_D5") openErrand("BOATHOUSE", "cr_boathouse");
        if (isOneOf(dialog, {"DLG_CH10_D2", "DLG_CH10_D3", "DLG_CH10_D5"})) continueStory();
    }

    void onBlackBarFinish(Name text) override {
        if (text == "BB_10_01" || text == "BB_10_22") continueStory();
    }

    void onCSFinishShowLastPage(Name cutscene) override {
        LC_Docks::onCSFinishShowLastPage(cutscene);
        if (cutscene != "CS_SINKING_BOAT") return;
        dismiss("CHAR_VOVIR", "State1");
        dismiss("CHAR_ZOD", "State1");
        placeHere("CHAR_KAT", "State3");
        updateSceneStaticState();
    }

    void onCSEnded(Name cutscene) override {
        LC_Docks::onCSEnded(cutscene);
        // The story goes on from here, not from the last page, because DLG_CH10_D3 is due only
        // when the cutscene has ended.
        if (cutscene == "CS_SINKING_BOAT") continueStory();
    }

    void onLeaveCurrentScene(Name) override {
        if (after("DLG_CH10_D5@END") && once(katGone)) dismiss("CHAR_KAT", "State5");
    }
};

const SceneLogic<CH10_Docks> ch10Docks{"DOCKS", {"CH10"}};
