/*
 * Runs the keep scene in two halves: the treat machine and the tranquilizer gun first, then Genie
 * and the dart. The story marks decide which photo or dialog comes next, and the handlers for
 * dialogs, items, photos and texts switch on the next catcher and ask the story to go on. Genie's
 * pose is a saved state of its own, shared by the room and her close-up, so both show the same arm
 * and leg. Zivuz is put back if he is missing before the last dialog, and leaves with the player
 * after it.
 */
#include "Classes/Locations/House/LC_RavodavuKeep.h"
#include "Classes/Phone/PhoneTypes.h"
#include "Classes/Sessions/Scripts/Room.h"

// Genie lies senseless among her treats. Radoz finds the gun, and then the dart.
class CH29_RavodavuKeep : public LC_RavodavuKeep {
    // The order matters: isLegMoved() takes everything from LegMoved (2) up, which must cover
    // BothMoved (3) and leave out ArmMoved (1).
    enum class eCUGenieState { Untouched, ArmMoved, LegMoved, BothMoved };
    // The layers of her skeleton in the close-up.
    enum Layer { Body = 1, HandDown, HandMoving, HandUp, LegDown, LegMoving, LegUp };

    // Each is raised through once(), so placing the two, the first look at Genie and the removal
    // of Zivuz happen a single time.
    static constexpr Flag bothPlaced{"LOGIC_INITED"}, genieSeen{"CLOSEUP_FIRST_OPENING"}, zivuzGone{"ZIVUZ_TO_VOID"};
    static constexpr Saved<eCUGenieState> genieState{"GENIE_STATE"};

    static Thing genie() { return cu("anim_clipper/content/anim_genie"); }
    static bool isArmMoved() { return genieState == eCUGenieState::ArmMoved || genieState == eCUGenieState::BothMoved; }
    static bool isLegMoved() { return genieState.get() >= eCUGenieState::LegMoved; }

    void onLCLogicOpened() override {
        // The flag is raised here and read by the lines below, so on the first opening after
        // CS_OUT_COLD they already find the two placed.
        if (after("CS_OUT_COLD@END") && once(bothPlaced)) placeHere({"CHAR_ZIVUZ", "CHAR_GENIE"});
        // Other rooms of the Haven may have had him meanwhile.
        if (bothPlaced && before("DLG_CH29_D23@END") && !isHere("CHAR_ZIVUZ")) placeHere("CHAR_ZIVUZ");
        updateCharIdleStates();
        if (bothPlaced) {
            show("sweets", "machine_screen");
            act("machine_screen", "blinking");
        }
        continueStory();
    }

    void updateCharIdleStates() {
        // The ranges follow the story without overlapping. Between DLG_CH29_D06 and the photo of
        // the dart, genieSeen divides the time: idle_5 before the first look at her close-up,
        // idle_1 after it.
        loop("CHAR_ZIVUZ", {{bothPlaced && before("CAMERA@RAVODAVU_MACHINE_AND_TREATS@END"), "idle_1"},
                            {between("CAMERA@RAVODAVU_MACHINE_AND_TREATS@END", "DLG_CH29_D04@END"), "idle_2"},
                            {between("DLG_CH29_D04@END", "TRANQUILIZER_GUN@TAKEN"), "idle_1"},
                            {between("TRANQUILIZER_GUN@TAKEN", "DLG_CH29_D05@END"), "idle_2"},
                            {between("DLG_CH29_D05@END", "TRANQUILIZER_GUN@USED"), "idle_3"},
                            {between("TRANQUILIZER_GUN@USED", "DLG_CH29_D06@END"), "idle_4"},
                            {after("DLG_CH29_D06@END") && !genieSeen, "idle_5"},
                            {genieSeen && before("CAMERA@GENIE_DART_IN_LEG@END"), "idle_1"},
                            {between("CAMERA@GENIE_DART_IN_LEG@END", "DLG_CH29_D23@END"), "idle_2"}});
        // Both limbs are tested first, since BothMoved also satisfies isArmMoved() and would
        // otherwise give idle_h.
        loop("CHAR_GENIE", {{isArmMoved() && isLegMoved(), "idle_2"}, {isArmMoved(), "idle_h"}, {isLegMoved(), "idle_l"}, {true, "idle_1"}});
    }

    void updateSceneDynamicState() override {
        // Each step is open from the mark that allows it to its own end, so one cut short is
        // offered again. In the gaps, as between DLG_CH29_D04 and the taking of the gun, nothing
        // starts and the player has to act.
        if (bothPlaced && before("DLG_CH29_D03@END")) return runStoryDialog("DLG_CH29_D03");
        if (between("BB_29_01@END", "CAMERA@RAVODAVU_MACHINE_AND_TREATS@END")) return runCameraWithTemplate("RAVODAVU_MACHINE_AND_TREATS");
        if (between("CAMERA@RAVODAVU_MACHINE_AND_TREATS@END", "DLG_CH29_D04@END")) return runStoryDialog("DLG_CH29_D04");
        if (between("TRANQUILIZER_GUN@TAKEN", "DLG_CH29_D05@END")) return runStoryDialog("DLG_CH29_D05");
        if (between("TRANQUILIZER_GUN@USED", "DLG_CH29_D06@END")) return runStoryDialog("DLG_CH29_D06");
        if (between("BB_29_04@END", "CAMERA@GENIE_DART_IN_LEG@END")) return runCameraWithTemplate("GENIE_DART_IN_LEG");
        if (between("CAMERA@GENIE_DART_IN_LEG@END", "DLG_CH29_D23@END")) return runStoryDialog("DLG_CH29_D23");
    }

    void onQVCharSATouched(Name character, Name) override {
        if (character != "CHAR_ZIVUZ") return;
        chat({{between("DLG_CH29_D03@END", "CAMERA@RAVODAVU_MACHINE_AND_TREATS@END"), "DLG_CH29_IDLE_ZIVUZ_03"},
              {between("DLG_CH29_D04@END", "DLG_CH29_D05@END"), "DLG_CH29_IDLE_ZIVUZ_04"},
              {between("DLG_CH29_D05@END", "TRANQUILIZER_GUN@USED"), "DLG_CH29_IDLE_ZIVUZ_05"},
              {between("DLG_CH29_D06@END", "CAMERA@GENIE_DART_IN_LEG@END"), "DLG_CH29_IDLE_ZIVUZ_08"},
              {after("DLG_CH29_D23@END") && !zivuzGone, "DLG_CH29_IDLE_ZIVUZ_06_1"}});
    }

    void onIBItemAdded(Name item) override {
        LC_RavodavuKeep::onIBItemAdded(item);
        if (item != "TRANQUILIZER_GUN") return;
        disable("cr_ho_ravodavu");
        play("CHAR_ZIVUZ", "action_1").thenLoop("idle_2");
        continueStory();
    }

    void onInvItemConsumed(Name item) override {
        if (item != "TRANQUILIZER_GUN") return;
        disable("cr_gun_consumer");
        play("CHAR_ZIVUZ", "action_3").thenLoop("idle_4");
        continueStory();
    }

    // --- The close-ups

    void onCloseupBeforeOpened(Name closeup) override {
        // Her limbs, catchers and zoom are set before the close-up is seen, from the saved state.
        if (closeup == "cu_genie") updateCUGenie();
        if (closeup != "cu_treat_machine") return;
        show(cu("victory_screen"), cu("init_sweets"), cu("screen_bug"));
        act(cu("screen_bug"), "bug_anim");
        act(cu("screen_bug1"), "bug_anim");
        enable(cu("cr_all"));
    }

    void onCloseupOpened(Name closeup) override {
        // genieSeen changes the idle of Zivuz in the room, so the idles are chosen again at once.
        if (closeup == "cu_genie" && once(genieSeen)) updateCharIdleStates();
    }

    void updateCUGenie() {
        loop(genie(), "idle_1", Body);
        // Arm and leg have separate layers for rest, movement and the moved pose, so either limb
        // can change while the other keeps looping.
        isArmMoved() ? loop(genie(), "hand_idle_2", HandUp) : loop(genie(), "hand_idle_1", HandDown);
        isLegMoved() ? loop(genie(), "leg_idle_2", LegUp) : loop(genie(), "leg_idle_1", LegDown);
        if (genieState == eCUGenieState::Untouched) enable(cu("cr_upper_part"), cu("cr_bottom_part"));
        // The leg was moved but the text about the dart has not ended, so the zoom and the text
        // are run again.
        if (isLegMoved() && before("BB_29_04@END")) zoomInOnDart();
    }

    void onCloseupCatcherClickUp(Name closeup, Name catcher) override {
        if (closeup == "cu_treat_machine" && catcher == "cr_all") showStoryBBT("BB_29_01");
        if (catcher == "cr_upper_part") moveArm();
        if (catcher == "cr_bottom_part") moveLeg();
    }

    void moveArm() {
        // Can overwrite the state without looking at the leg, because moveLeg() switches the arm
        // catcher off. It is set before updateCharIdleStates(), which reads it for her pose in the
        // room.
        genieState.set(eCUGenieState::ArmMoved);
        disable(cu("cr_upper_part"));
        play(genie(), "hand_action_1", HandMoving).then([this] { loop(genie(), "hand_idle_2", HandUp); });
        showIdleBBT("BB_29_13");
        updateCharIdleStates();
    }

    void moveLeg() {
        // Arm first and then leg gives BothMoved. Leg first gives LegMoved, and that is final: the
        // arm catcher goes off below, and updateCUGenie() turns it on only for Untouched.
        genieState.set(isArmMoved() ? eCUGenieState::BothMoved : eCUGenieState::LegMoved);
        disable(cu("cr_upper_part"), cu("cr_bottom_part"));
        play(genie(), "leg_action_1", LegMoving).then([this] {
            loop(genie(), "leg_idle_2", LegUp);
            zoomInOnDart();
        });
        updateCharIdleStates();
        continueStory();
    }

    void zoomInOnDart() {
        act(cu("anim_clipper/content"), "dart_zoom_in").locked().then([this] {
            // The zoom may end after the close-up has been closed. The text is then left for the
            // next opening, when updateCUGenie() zooms again.
            if (checkCUName("cu_genie")) showStoryBBT("BB_29_04");
        });
    }

    // --- Photos, dialogs, texts and leaving

    void onPhoneFinishOpen(ePhoneGuiScreenType screen, const BValue&) override {
        // Both photos are of the room's story but are asked for after a text in a close-up, so
        // that close-up is closed once the camera is up.
        if (screen == PGST_CAMERA && getCU()) closeCU();
    }

    void onCameraTemplateFinish(Name photo) override {
        if (!isOneOf(photo, {"RAVODAVU_MACHINE_AND_TREATS", "GENIE_DART_IN_LEG"})) return;
        // Ends in idle_2 after either photo, the same pose that updateCharIdleStates() gives when
        // the scene is reopened at that point.
        play("CHAR_ZIVUZ", "action_1").thenLoop("idle_2");
        continueStory();
    }

    void onDialogSpeechMarkTriggered(Name dialog, Name mark) override {
        if (dialog == "DLG_CH29_D06" && mark == "CHANGE_POSE") play("CHAR_ZIVUZ", "action_4").thenLoop("idle_5");
    }

    void onDialogCompleted(Name dialog) override {
        LC_RavodavuKeep::onDialogCompleted(dialog);
        // Each dialog opens just the next thing to do: the machine, the search for the gun, the
        // place to use it, and Genie's close-up.
        if (dialog == "DLG_CH29_D03") enable("cr_cu_treat_machine");
        if (dialog == "DLG_CH29_D04") {
            play("CHAR_ZIVUZ", "action_genie").thenLoop("idle_1");
            openErrand("HO_RAVODAVU_KEEP", "cr_ho_ravodavu");
        }
        if (dialog == "DLG_CH29_D05") {
            play("CHAR_ZIVUZ", "action_2").thenLoop("idle_3");
            enable("cr_gun_consumer");
        }
        if (dialog == "DLG_CH29_D06") enable("cr_cu_genie");
    }

    void onBlackBarFinish(Name text) override {
        // The text has been read, so the way into the close-up is shut before the story goes on to
        // the photo.
        if (text == "BB_29_01") disable(cu("cr_all"), "cr_cu_treat_machine");
        if (text == "BB_29_04") disable("cr_cu_genie");
        if (text == "BB_29_01" || text == "BB_29_04") continueStory();
    }

    void onLeaveCurrentScene(Name) override {
        // The flag also silences his last idle line, which is for the time between DLG_CH29_D23
        // and leaving.
        if (after("DLG_CH29_D23@END") && once(zivuzGone)) removeCharFromCurrentScene("CHAR_ZIVUZ");
    }
};

const SceneLogic<CH29_RavodavuKeep> ch29RavodavuKeep{"RAVODAVU_KEEP", {"CH29"}};
