/*
 * Plays the meeting around the brooch as a relay between dialogs and player actions. A finished
 * dialog opens an errand or enables a catcher, the player's item then records a point, and the
 * item handlers call continueStory for the next dialog. The looped poses are worked out afresh
 * from the points on opening, so each animation played during the scene has to end in the pose
 * that updateCharsIdleStates would pick.
 */
#include "Classes/Locations/House/LC_Security.h"
#include "Classes/Sessions/Scripts/Room.h"

// Radoz finds a brooch, and Zivuz fits a microphone into it.
class CH35_Security : public LC_Security {
    static bool isMeeting() { return between("DLG_CH35_D02@END", "DLG_CH35_D06@END"); }

    void onLCLogicOpened() override {
        for (const char* man : {"CHAR_ADMIRAL", "CHAR_ZIVUZ"})
            if (isMeeting() && !isHere(man)) placeHere(man);
        if (after("HO_SECURITY@TPL_4@COMPLETE")) closeErrand("HO_SECURITY", "cr_ho_security");
        updateCharsIdleStates();
        setShown("chair_3", isMeeting());
        setShown("chair_2", !isMeeting());
        continueStory();
    }

    void updateCharsIdleStates() {
        // True in two separate stretches: until the search is complete, and again from the use of
        // the brooch to the end of DLG_CH35_D05. In between, and afterwards, the admiral rests in
        // idle_2.
        const bool watches = before("HO_SECURITY@TPL_4@COMPLETE") || between("BROOCH@USED", "DLG_CH35_D05@END");
        loop("CHAR_ADMIRAL", watches ? "idle_1" : "idle_2");
        // The rows must stay in story order, because early on nearly all of them hold at once.
        // With DLG_CH35_D04 over and the brooch not yet used, the first two fail and the third
        // gives idle_3.
        loop("CHAR_ZIVUZ", {{before("DLG_CH35_D03@END"), "idle_1"},
                            {before("DLG_CH35_D04@END"), "idle_2"},
                            {before("BROOCH@USED"), "idle_3"},
                            {before("DLG_CH35_D05@END"), "idle_4"},
                            {before("BROOCH_NEW@TAKEN"), "idle_5"},
                            {true, "idle_2"}});
    }

    void updateSceneDynamicState() override {
        if (between("DLG_CH35_D02@END", "DLG_CH35_D03@END")) return runStoryDialog("DLG_CH35_D03");
        // Between the end of one dialog and the start of the next window nothing matches: the
        // scene waits for the player to find, hand over or pick up the brooch.
        if (between("BROOCH@TAKEN", "DLG_CH35_D04@END")) return runStoryDialog("DLG_CH35_D04");
        if (between("BROOCH@USED", "DLG_CH35_D05@END")) return runStoryDialog("DLG_CH35_D05");
        if (between("BROOCH_NEW@TAKEN", "DLG_CH35_D06@END")) return runStoryDialog("DLG_CH35_D06");
    }

    // --- Characters, taps and items

    void onQVCharSATouched(Name character, Name) override {
        const bool searching = between("DLG_CH35_D03@END", "DLG_CH35_D04@END"), found = between("DLG_CH35_D04@END", "DLG_CH35_D05@END");
        if (character == "CHAR_ADMIRAL")
            chat({{searching, "DLG_CH35_IDLE_ADMIRAL_02"},
                  {found, "DLG_CH35_IDLE_ADMIRAL_03"},
                  {between("DLG_CH35_D05@END", "BROOCH_NEW@TAKEN"), "DLG_CH35_IDLE_ADMIRAL_04"},
                  {after("DLG_CH35_D06@END"), "DLG_CH35_IDLE_ADMIRAL_05"}});
        if (character == "CHAR_ZIVUZ")
            chat({{searching, "DLG_CH35_IDLE_ZIVUZ_01"}, {found, "DLG_CH35_IDLE_ZIVUZ_02"}, {after("DLG_CH35_D06@END"), "DLG_CH35_IDLE_ZIVUZ_03"}});
    }

    // Ends in idle_2, the pose for not watching; admiralLeansIn ends in idle_1, the pose for
    // watching.
    void admiralLeansBack() { play("CHAR_ADMIRAL", "action_1").thenLoop("idle_2"); }
    void admiralLeansIn() { play("CHAR_ADMIRAL", "action_2").thenLoop("idle_1"); }

    void onCatcherClickUp(Name catcher) override {
        if (catcher != "cr_take_brooch") return;
        // Only hands the item over. Zivuz's animation and the next dialog follow from
        // onIBItemAdded.
        receive("BROOCH_NEW");
        disable("cr_take_brooch");
        checkReceivedItems();
    }

    void onIBItemAdded(Name item) override {
        LC_Security::onIBItemAdded(item);
        if (item == "BROOCH_NEW") play("CHAR_ZIVUZ", "action_6").thenLoop("idle_2");
        if (item == "BROOCH_NEW" || item == "BROOCH") continueStory();
    }

    void onInvItemConsumed(Name item) override {
        if (item != "BROOCH") return;
        disable("cr_brooch_consumer");
        // By now BROOCH@USED is what the pose table goes by, so Zivuz ends in idle_4 and the
        // admiral in idle_1, just as a reopened scene would show them.
        play("CHAR_ZIVUZ", "action_3").thenLoop("idle_4");
        admiralLeansIn();
        continueStory();
    }

    // --- Dialogs and leaving

    void onDialogSpeechMarkTriggered(Name dialog, Name mark) override {
        if (dialog == "DLG_CH35_D03" && mark == "ON_RADOZ_1") play("CHAR_ZIVUZ", "action_1").thenLoop("idle_2");
        if (dialog != "DLG_CH35_D05") return;
        if (mark == "ON_ADM_1") admiralLeansIn();
        // The admiral leans back only after Zivuz's own movement, as the last link of the chain.
        if (mark == "ON_RADOZ_1") play("CHAR_ZIVUZ", "action_4").thenLoop("idle_5").then([this] { admiralLeansBack(); });
        if (mark == "ON_RADOZ_2") admiralLeansBack();
    }

    // No branch calls continueStory, since after each of these dialogs it is the player's turn.
    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH35_D03") openErrand("HO_SECURITY", "cr_ho_security");
        if (dialog == "DLG_CH35_D04") {
            play("CHAR_ZIVUZ", "action_2").thenLoop("idle_3");
            enable("cr_brooch_consumer");
        }
        if (dialog == "DLG_CH35_D05") {
            play("CHAR_ZIVUZ", "action_5").thenLoop("idle_5");
            enable("cr_take_brooch");
        }
    }

    void onLeaveCurrentScene(Name) override {
        // Until the last dialog is over the men stay in the scene when the player leaves.
        // Afterwards they go, and isMeeting keeps onLCLogicOpened from placing them again.
        if (before("DLG_CH35_D06@END")) return;
        for (const char* man : {"CHAR_ADMIRAL", "CHAR_ZIVUZ"}) removeCharFromCurrentScene(man);
    }
};

const SceneLogic<CH35_Security> ch35Security{"SECURITY", {"CH35"}};
