// Vovir wants her letter back from Zivuz's desk. She is still explaining it when something explodes outside.

#include "Classes/Locations/House/LC_Study.h"
#include "Classes/Sessions/Scripts/Room.h"

// Runs Vovir's errand from the search of the desk to the cutscene. Finding JANETS_LETTER starts
// DLG_CH9_D13, whose end lets the letter be handed over; using it starts the dialog that fits the
// choice made, and that dialog's end brings the cutscene and then BB_10_21. The handlers call
// continueStory, and updateSceneDynamicState reads from the story marks which step is due. The
// cutscene's last page also takes Vovir out of the room.
class CH10_Study : public LC_Study {
    static constexpr Flag searchOffered{"LOGIC_A_INITED"}, letterDiscussed{"DLG_A7_STARTED"}, vovirGone{"VOVIR_CAME_OUT"};

    void onLCLogicOpened() override {
        sideScenesDependences();
        updateCharIdleStates();
        continueStory();
    }

    void sideScenesDependences() {
        if (after("DLG_CH9_D12@END") && once(searchOffered)) {
            placeHere("CHAR_VOVIR");
            return openErrand("STUDY_HO", "cr_ho");
        }
        // isEnabled keeps this from closing an errand that is closed already.
        if (after("STUDY_HO@TPL_3@COMPLETE") && isEnabled("cr_ho")) closeErrand("STUDY_HO", "cr_ho");
    }

    void updateCharIdleStates() {
        // Vovir is placed together with searchOffered, so before that there is nobody to animate.
        if (!searchOffered) return;
        // The first limit not yet reached decides: with DLG_CH9_D13 ended and the letter not used,
        // that is idle2.
        loop("CHAR_VOVIR",
             {{before("DLG_CH9_D13@END"), "idle"}, {before("JANETS_LETTER@USED"), "idle2"}, {before("CS_UNEXPECTED_INTERRUPTION@END"), "idle3"}});
    }

    void updateSceneDynamicState() override {
        if (between("JANETS_LETTER@TAKEN", "DLG_CH9_D13@END")) return runStoryDialog("DLG_CH9_D13");
        // The letter stays used, so without once this line would return each time and the cutscene
        // below would never be reached.
        if (after("JANETS_LETTER@USED") && once(letterDiscussed)) return discussLetter();
        if ((after("DLG_CH9_D14@END") || after("DLG_CH9_D15@END")) && before("CS_UNEXPECTED_INTERRUPTION@END"))
            return runCutscene("CS_UNEXPECTED_INTERRUPTION");
        if (between("CS_UNEXPECTED_INTERRUPTION@END", "BB_10_21@END")) return showStoryBBT("BB_10_21");
    }

    void discussLetter() {
        if (after("OKAY_I_SUPPOSE@CHOICE")) return runStoryDialog("DLG_CH9_D14");
        if (after("NOT_UNLESS_YOU_EXPLAIN@CHOICE")) return runStoryDialog("DLG_CH9_D15");
    }

    // --- Vovir and her letter

    void onQVCharSATouched(Name character, Name) override {
        if (character != "CHAR_VOVIR") return;
        chat({{between("DLG_CH9_D12@END", "JANETS_LETTER@TAKEN"), "DLG_CH9_IDLE_VOVIR_03"},
              {between("DLG_CH9_D13@END", "JANETS_LETTER@USED"), "DLG_CH9_IDLE_VOVIR_04"}});
    }

    void vovirMoves(Name track) {
        playSound("VOVIR_HAND_UP");
        // The loop is chosen when the gesture ends, by the marks reached by then.
        play("CHAR_VOVIR", track).then([this] { updateCharIdleStates(); });
    }

    void onIBItemAdded(Name item) override {
        LC_Study::onIBItemAdded(item);
        if (item == "JANETS_LETTER") continueStory();
    }

    void onInvItemConsumed(Name item) override {
        if (item != "JANETS_LETTER") return;
        vovirMoves("action_2");
        disable("cr_letter_consumer");
        continueStory();
    }

    // --- Dialogs and comics

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH9_D14" || dialog == "DLG_CH9_D15") continueStory();
        if (dialog != "DLG_CH9_D13") return;
        vovirMoves("action_1");
        enable("cr_letter_consumer");
    }

    void onCSFinishShowLastPage(Name cutscene) override {
        LC_Study::onCSFinishShowLastPage(cutscene);
        if (cutscene == "CS_UNEXPECTED_INTERRUPTION" && once(vovirGone)) dismiss("CHAR_VOVIR", "State1");
    }

    void onCSEnded(Name cutscene) override {
        LC_Study::onCSEnded(cutscene);
        if (cutscene == "CS_UNEXPECTED_INTERRUPTION") continueStory();
    }
};

const SceneLogic<CH10_Study> ch10Study{"STUDY", {"CH10"}};
