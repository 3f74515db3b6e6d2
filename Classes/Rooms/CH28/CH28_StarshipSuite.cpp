/*
 * Carries the suite from the chapter's title card through a comic and two dialogs, with the false
 * nail used in between. Entering the scene rebuilds who is present and how they stand from the
 * story marks, and the handlers play the moves between those poses. The nail's consumer is open
 * from the end of the first dialog until the nail is used.
 */
#include "Classes/Locations/House/LC_StarshipSuite.h"
#include "Classes/Sessions/Scripts/Room.h"

// Diruzo walks in on the two sleepers, and is shown the false nail.
class CH28_StarshipSuite : public LC_StarshipSuite {
    static constexpr Flag bothPlaced{"CHARS_INIT"};

    void onLCLogicOpened() override {
        // The chapter is switched as the card comes up, so the game may have been closed before its end.
        if (after("TT_CH27_01@START")) reportOnce("TT_CH27_01@END");
        // Comes after the report above, so a game closed during the card still gets both
        // characters on this entry.
        if (after("TT_CH27_01@END") && once(bothPlaced)) placeHere({"CHAR_KAT", "CHAR_DIRUZO"});
        if (after("DIRUZO_PHOTO@TAKEN")) removeCharFromCurrentScene("CHAR_DIRUZO");
        loop("CHAR_KAT", between("DLG_CH28_D01@END", "DIRUZO_PHOTO@TAKEN") ? "idle_2" : "idle_1");
        // The first row that holds wins. Each pose is the one that the matching handler ends on:
        // with D01 ended and the nail unused it is idle_3, as in onDialogCompleted(). Change them
        // together, or a reload will show another pose.
        loop("CHAR_DIRUZO", {{before("DLG_CH28_D01@END"), "idle_1"}, {before("FAKE_NAIL@USED"), "idle_3"}, {before("DLG_CH28_D02@END"), "idle_4"}, {true, "idle_2"}});
        continueStory();
    }

    void updateSceneDynamicState() override {
        if (between("TT_CH27_01@END", "CS_CAUGHT_BY_SURPRISE@END")) return runCSPlayer("CS_CAUGHT_BY_SURPRISE", false);
        if (between("CS_CAUGHT_BY_SURPRISE@END", "DLG_CH28_D01@END")) return runStoryDialog("DLG_CH28_D01");
        if (between("FAKE_NAIL@USED", "DLG_CH28_D02@END")) return runStoryDialog("DLG_CH28_D02");
    }

    void onQVCharSATouched(Name character, Name) override {
        if (before("DLG_CH28_D01@END")) return;
        // There is no line for Diruzo once the photograph is taken; the next entry removes the
        // character.
        if (character == "CHAR_DIRUZO") chat({{before("DLG_CH28_D02@END"), "DLG_CH28_IDLE_DIRUZO_01"}, {before("DIRUZO_PHOTO@TAKEN"), "DLG_CH28_IDLE_DIRUZO_02"}});
        if (character == "CHAR_KAT")
            chat({{before("DLG_CH28_D02@END"), "DLG_CH28_IDLE_KAT_01"}, {before("DIRUZO_PHOTO@TAKEN"), "DLG_CH28_IDLE_KAT_02"}, {true, "DLG_CH28_IDLE_KAT_03"}});
    }

    void onInvItemConsumed(Name item) override {
        if (item != "FAKE_NAIL") return;
        disable("cr_nail_polish_consumer");
        play("CHAR_DIRUZO", "action_3").thenLoop("idle_4");
        // The used nail is what makes D02 due, so the story is asked to go on here.
        continueStory();
    }

    // --- Dialogs and the comic

    void onDialogSpeechMarkTriggered(Name dialog, Name mark) override {
        if (dialog == "DLG_CH28_D01" && mark == "LOOK_KM")
            for (const char* character : {"CHAR_KAT", "CHAR_DIRUZO"}) play(character, "action_1").thenLoop("idle_2");
        if (dialog == "DLG_CH28_D02" && mark == "REMOVE_POLISH") play("CHAR_DIRUZO", "action_4").thenLoop("idle_2");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog != "DLG_CH28_D01") return;
        play("CHAR_DIRUZO", "action_2").thenLoop("idle_3");
        enable("cr_nail_polish_consumer");
    }

    void onCSFinishShowLastPage(Name cutscene) override {
        LC_StarshipSuite::onCSFinishShowLastPage(cutscene);
        // The end of the comic opens the first dialog.
        if (cutscene == "CS_CAUGHT_BY_SURPRISE") continueStory();
    }
};

const SceneLogic<CH28_StarshipSuite> ch28StarshipSuite{"STARSHIP", {"CH28"}};
