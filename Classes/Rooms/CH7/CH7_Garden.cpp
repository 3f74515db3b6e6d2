// The earring is Bird's. She shows Radoz the threat that she was sent, and asks for something to defend herself with.

#include "Classes/Locations/Island/LC_Garden.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH7_Garden : public LC_Garden {
    static constexpr Flag earringAwaited{"EARRING_CONSUMER_ENABLED"}, clubAwaited{"BLACKJACK_CONSUMER_ENABLED"};
    static constexpr Flag birdPlaced{"CHAR_BIRD_FIRST_INITED"}, birdHasEarring{"CHAR_BIRD_INITED_AFTER_EARRING"}, birdHasPointed{"BIRD_CHANGE_STATE_BEFORE_CU"},
        birdAwaitsClub{"CHAR_BIRD_INITED_AFTER_BJ_TAKEN"}, birdHasClub{"CHAR_BIRD_INITED_AFTER_BJ_USED"};
    static constexpr Flag noteSeen{"NOTE_IN_GARDEN_FIRST_ENTER"}, noteOffered{"CLOSED_NOTE_CR_ENABLED"}, noteOpened{"NOTE_OPENED"}, noteTaken{"NOTE_TAKEN"};

    void onLCLogicOpened() override {
        setCUStateFunc("cu_note_in_garden", [this] { updateCUNoteInGardenState(); });
        if (after("CS_RADOZ_INVEST@END") && once(earringAwaited)) enable("cr_consumer_earring");
        if (after("BLACKJACK_CLUB@TAKEN") && once(clubAwaited)) enable("cr_consumer_bj_club");
        updateCharIdleStates();
        updateSceneStaticState();
        continueStory();
    }

    void updateSceneStaticState() {
        if (noteTaken) hide("folded_note");
        else if (between("CS_RADOZ_INVEST@END", "THREAT_NOTE@TAKEN")) show("folded_note");
    }

    // She sits back after each stage.
    void updateCharIdleStates() {
        if (after("CS_RADOZ_INVEST@END") && once(birdPlaced)) placeHere("CHAR_BIRD");
        if (after("EARRING@USED") && once(birdHasEarring)) {
            placeHere("CHAR_BIRD");
            setSlotShown("CHAR_BIRD", "blackjack_club", false);
        }
        if ((noteSeen || after("THREAT_NOTE@TAKEN")) && once(birdHasPointed)) placeHere("CHAR_BIRD");
        if (after("BLACKJACK_CLUB@TAKEN") && once(birdAwaitsClub)) placeHere("CHAR_BIRD");
        if (after("BLACKJACK_CLUB@USED") && once(birdHasClub)) {
            placeHere("CHAR_BIRD");
            setSlotShown("CHAR_BIRD", "earring", false);
        }
    }

    void updateSceneDynamicState() override {
        if (between("CS_RADOZ_INVEST@END", "DLG_CH7_D08@END")) return runStoryDialog("DLG_CH7_D08");
        if (between("EARRING@USED", "DLG_CH7_D09@END")) return runStoryDialog("DLG_CH7_D09");
        if (between("THREAT_NOTE@TAKEN", "DLG_CH7_D10@END")) return runStoryDialog("DLG_CH7_D10");
        if (between("BLACKJACK_CLUB@TAKEN", "DLG_CH7_D12@END")) return runStoryDialog("DLG_CH7_D12");
        if (between("BLACKJACK_CLUB@USED", "DLG_CH7_D13@END")) return runStoryDialog("DLG_CH7_D13");
    }

    // --- Bird

    void onQVCharSATouched(Name character, Name state) override {
        if (character != "CHAR_BIRD") return;
        const bool sits = state == "State1", asks = state == "State2";
        chat({{sits && between("DLG_CH7_D10@END", "DLG_CH7_D12@END"), "DLG_CH7_IDLE_BIRD_03"},
              {!asks && between("DLG_CH7_D09@END", "THREAT_NOTE@TAKEN"), "DLG_CH7_IDLE_BIRD_02"},
              {sits && after("DLG_CH7_D13@END"), "DLG_CH7_IDLE_BIRD_05"},
              {asks && between("DLG_CH7_D08@END", "EARRING@USED"), "DLG_CH7_IDLE_BIRD_01"},
              {asks && between("DLG_CH7_D12@END", "DLG_CH7_D13@END"), "DLG_CH7_IDLE_BIRD_04"}});
    }

    void birdHoldsOutHand() {
        placeHere("CHAR_BIRD", "State2");
        act("CHAR_BIRD", "claim");
        playSound("BIRD_HAND_OUT");
    }

    void onInvItemConsumed(Name item) override {
        if (!isOneOf(item, {"EARRING", "BLACKJACK_CLUB"})) return;
        disable(item == "EARRING" ? "cr_consumer_earring" : "cr_consumer_bj_club");
        updateCharIdleStates();
        act("CHAR_BIRD", "take");
        playSound(item == "EARRING" ? "BIRD_TAKES_EARRING" : "BIRD_TAKES_BLACKJACK");
        continueStory();
    }

    void onIBItemAdded(Name item) override {
        LC_Garden::onIBItemAdded(item);
        if (item == "THREAT_NOTE") continueStory();
    }

    // --- The note

    static Thing note() { return cu("anim_clipper/anim_note"); }

    void updateCUNoteInGardenState() {
        if (after("DLG_CH7_D09@END") && once(noteOffered)) enable(cu("cr_note_state1"));
        loop(note(), noteOpened ? "idle_2" : "idle_1");
    }

    void onCloseupBeforeOpened(Name closeup) override {
        if (closeup != "cu_note_in_garden") return;
        if (!noteOpened) enableGestures(cu("cr_note_state1"));
        if (once(noteSeen)) updateCharIdleStates();
    }

    void onCloseupCatcherClickUp(Name, Name catcher) override {
        if (catcher == "cr_note_state1") runNoteOpenAnim();
        if (catcher == "cr_note_state2") runNoteTakeAnim();
    }

    void runNoteOpenAnim() {
        noteOpened.set();
        disable(cu("cr_note_state1"));
        enable(cu("cr_note_state2"));
        playSound("CU_NOTE_MESSAGE_OUT");
        play(note(), "action_1").locked().thenLoop("idle_2");
    }

    void runNoteTakeAnim() {
        noteTaken.set();
        receive("THREAT_NOTE");
        disable("cr_cu_note_in_garden", cu("cr_note_state2"));
        updateSceneStaticState();
        play(note(), "action_2").locked().thenLoop("idle_3").then([this] { closeCU(); });
    }

    // --- Dialogs

    void onDialogSpeechMarkTriggered(Name dialog, Name mark) override {
        if (mark != "CHANGE_POSE") return;
        if (dialog == "DLG_CH7_D12") birdHoldsOutHand();
        if (dialog != "DLG_CH7_D09") return;
        placeHere("CHAR_BIRD", "State3");
        act("CHAR_BIRD", "point_on_note");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH7_D08") birdHoldsOutHand();
        if (dialog == "DLG_CH7_D09") enable("cr_cu_note_in_garden");
    }
};

const SceneLogic<CH7_Garden> ch7Garden{"GARDEN", {"CH7"}};
