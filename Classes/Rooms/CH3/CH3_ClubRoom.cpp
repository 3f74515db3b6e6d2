// The guests blame one another. Radoz hears Diruzo out and plays cards with the Admiral, before or after she looks after Vovir.

#include "Classes/Locations/House/LC_ClubRoom.h"
#include "Classes/Sessions/Scripts/Room.h"

// The talk with Diruzo and the card game may come in either order, and the story waits until both
// are done. Touching a character starts the open dialogs, the choices decide between the two last
// ones, and a curtain then takes Zod away. The marks are read afresh at each opening, so a scene
// left halfway picks up its placement, idles and next dialog.
class CH3_ClubRoom : public LC_ClubRoom {
    static constexpr Flag guestsPlaced{"FIRST_CHARS_INITED"}, cardsPutAway{"INITED_AFTER_MG"};
    static constexpr const char* curtain = "CURTAIN_AFTER_FINAL_DLG";

    // The two last dialogs exclude one another by the choice made, so either one ends the scene.
    static bool isAllSaid() { return after("DLG_CH3_D16@END") || after("DLG_CH3_D17@END"); }

    void onLCLogicOpened() override {
        // Runs on the first opening after the card game: Zod is placed in his second state, and
        // the way into the game is closed.
        if (after("MG_CARDS_PUZZLE@END") && once(cardsPutAway)) {
            placeHere("CHAR_ZOD", "State2");
            closeErrand("MG_CARDS_PUZZLE", "cr_mg_poker");
        }
        // Makes up for a curtain that was cut short. Normally its fade-out reports the mark, and
        // reportOnce() then finds it set and Zod is left alone.
        if (isAllSaid() && reportOnce("CH3_CLUB_CURTAIN_SHOWED")) sendAway("CHAR_ZOD");
        if (after("DLG_CH3_D8@END") && once(guestsPlaced)) placeHere({"CHAR_ADMIRAL", "CHAR_ZOD", "CHAR_DIRUZO"});
        updateCharsIdleStates();
        if (after("MG_CARDS_PUZZLE@END")) hide("c_zod_s1_patch");
        continueStory();
    }

    void updateCharsIdleStates() {
        if (before("CS_CLUB_ROOM_BLAMING@END")) return;
        if (isHere("CHAR_ADMIRAL", "State1")) admiralTaps("idle_2");
        if (isHere("CHAR_ZOD", "State1")) {
            loop("CHAR_ZOD", "idle");
            playSound("ZOD_DRINKS");
        }
        // Before DLG_CH3_D9 he is in idle_1. Later idle_2 holds until DLG_CH3_D13 ends, and beyond
        // it if ZOD_SHOULD was chosen.
        loop("CHAR_DIRUZO", {{before("DLG_CH3_D9@END"), "idle_1"},
                             {before("DLG_CH3_D13@END") || after("ZOD_SHOULD@CHOICE"), "idle_2"},
                             {after("ILL_GO@CHOICE"), "idle_1"}});
    }

    void onMainGuiViewSwitchingEnded(eMainGuiViewState current, eMainGuiViewState previous) override {
        LC_ClubRoom::onMainGuiViewSwitchingEnded(current, previous);
        // Counts only a view of the room itself after DLG_CH3_D12, and only the first one.
        if (current == MGVS_LOCATION && after("DLG_CH3_D12@END")) reportOnce("CLUB_VISIT_AFTER_DLG_CH3_D12");
    }

    void updateSceneDynamicState() override {
        if (between("CS_CLUB_ROOM_BLAMING@END", "DLG_CH3_D9@END")) return runStoryDialog("DLG_CH3_D9");
        if (between("MG_CARDS_PUZZLE@END", "DLG_CH3_D15@END")) return runStoryDialog("DLG_CH3_D15");
        // Both the dialog after the cards and the one with Diruzo have to end first. Whichever
        // comes last calls continueStory() and gets past this line.
        if (before("DLG_CH3_D15@END") || before("DLG_CH3_D13@END")) return;
        // Until DLG_CH3_D12 there is only BB_3_12 to show. Once it has ended the story waits, and
        // void() gives the other branch of the expression a matching type.
        if (before("DLG_CH3_D12@END")) return before("BB_3_12@END") ? showStoryBBT("BB_3_12") : void();
        if (between("THATS_SO_TRUE@CHOICE", "DLG_CH3_D16@END")) return runStoryDialog("DLG_CH3_D16");
        if (between("RAZORES_RIGHT@CHOICE", "DLG_CH3_D17@END")) return runStoryDialog("DLG_CH3_D17");
    }

    // --- Characters

    void onQVCharSATouched(Name character, Name) override {
        const bool isZod = character == "CHAR_ZOD", isAdmiral = character == "CHAR_ADMIRAL", isDiruzo = character == "CHAR_DIRUZO";
        if (after("CS_FRIENDLY_COMIC@END") || after("CS_HOSTILE_COMIC@END")) return chat({{isDiruzo, "DLG_CH3_IDLE_DIRUZO_01"}});
        if (isAllSaid()) return chat({{isAdmiral, "DLG_CH3_IDLE_ADMIRAL_03"}, {isDiruzo, "DLG_CH3_IDLE_DIRUZO_04"}});
        // Neither choice has been made, so nobody answers yet.
        if (before("ZOD_SHOULD@CHOICE") && before("ILL_GO@CHOICE")) return;
        // ILL_GO must have been chosen here, as the line above has ruled out the lack of both.
        // Until DLG_CH3_D12 the guests have only idle lines, and after it the touches below start
        // the dialogs.
        if (before("ZOD_SHOULD@CHOICE") && before("DLG_CH3_D12@END"))
            return chat({{isZod, "DLG_CH3_IDLE_ZOD_04"}, {isAdmiral, "DLG_CH3_IDLE_ADMIRAL_02"}, {isDiruzo, "DLG_CH3_IDLE_DIRUZO_02"}});

        const bool hasPlayed = after("DLG_CH3_D15@END");
        if (isDiruzo) before("DLG_CH3_D13@END") ? runStoryDialog("DLG_CH3_D13") : runIdleDialog("DLG_CH3_IDLE_DIRUZO_01");
        // Once his dialog has ended, the Admiral stays silent until the game is played and
        // DLG_CH3_D15 is over.
        if (isAdmiral) before("DLG_CH3_D14@END") ? runStoryDialog("DLG_CH3_D14") : chat({{hasPlayed, "DLG_CH3_IDLE_ADMIRAL_01"}});
        if (isZod && hasPlayed) runIdleDialog(after("BB_3_12@END") ? "DLG_CH3_IDLE_ZOD_05" : "DLG_CH3_IDLE_ZOD_07");
        if (isZod && !hasPlayed) runIdleDialog(after("DLG_CH3_D12@END") ? "DLG_CH3_IDLE_ZOD_02" : "DLG_CH3_IDLE_ZOD_06");
    }

    void admiralTaps(Name idle) {
        // The sound is started by hand for the first round of the loop; onSpineAnimTrackComplete()
        // repeats it for the next ones.
        loop("CHAR_ADMIRAL", idle);
        playSound("ADMIRAL_BLACKJACK_TABLE_TAP");
    }

    void admiralMoves(Name track, Name idle) {
        playSound("ADMIRAL_MOVES_HANDS");
        play("CHAR_ADMIRAL", track).then([this, idle] { admiralTaps(idle); });
    }

    void onSpineAnimTrackComplete(Name node, Name track) override {
        LC_ClubRoom::onSpineAnimTrackComplete(node, track);
        // A looping track completes at the end of each round, so the sound keeps time with the
        // animation.
        if (node == "c_zod_s1" && track == "idle") playSound("ZOD_DRINKS");
        if (node == "c_admiral_s1" && (track == "idle_1" || track == "idle_2")) playSound("ADMIRAL_BLACKJACK_TABLE_TAP");
    }

    // --- Dialogs and leaving

    void onDialogStarts(Name dialog) override {
        if (dialog == "DLG_CH3_D13") play("CHAR_DIRUZO", "action_2").thenLoop("idle_1");
        if (dialog == "DLG_CH3_D14") admiralMoves("action_2", "idle_1");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH3_D9" || dialog == "DLG_CH3_D13") play("CHAR_DIRUZO", "action_1").thenLoop("idle_2");
        // Either of these may be the last one needed for the final dialog, so both ask the story
        // to go on.
        if (dialog == "DLG_CH3_D13" || dialog == "DLG_CH3_D15") continueStory();
        if (dialog == "DLG_CH3_D16" || dialog == "DLG_CH3_D17") runCurtain(curtain);
        if (dialog != "DLG_CH3_D14") return;
        admiralMoves("action_1", "idle_2");
        openErrand("MG_CARDS_PUZZLE", "cr_mg_poker");
    }

    void onSceneCurtainFadeInFinish(Name id) override {
        // Zod goes while the curtain hides him. The state is the one he was given after the card
        // game.
        if (id == curtain) dismiss("CHAR_ZOD", "State2");
    }

    void onSceneCurtainFadeOutFinish(Name id) override {
        // Reported only at the end of the fade-out. If the scene is left earlier,
        // onLCLogicOpened() still finds the mark missing and sends him away.
        if (id == curtain) report("CH3_CLUB_CURTAIN_SHOWED");
    }

    void onLeaveCurrentScene(Name) override {
        if (isAllSaid()) dismiss("CHAR_ADMIRAL", "State1");
    }
};

const SceneLogic<CH3_ClubRoom> ch3ClubRoom{"CLUB_ROOM", {"CH3"}};
