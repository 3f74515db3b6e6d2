/*
 * Plays the laboratory scene with Zivuz as a chain of three dialogs joined by the purple folder.
 * Each step is bounded by story marks, so reopening the room resumes at the unfinished one. Taking
 * the folder leads to the second dialog, and handing it over leads to the third, after which he
 * goes when the player leaves.
 */
#include "Classes/Locations/House/LC_Laboratory.h"
#include "Classes/Sessions/Scripts/Room.h"

// Somebody has been at Zivuz's bench. The purple folder is still there, but it is empty.
class CH29_Laboratory : public LC_Laboratory {
    void onLCLogicOpened() override {
        // Again, if Radoz has been to the keep meanwhile.
        if (between("CS_SYSTEM_GOES_BEEP@END", "DLG_CH29_D12@END") && !isHere("CHAR_ZIVUZ")) placeHere("CHAR_ZIVUZ");
        // Each pose lasts until its mark, earliest first: with D10 ended and D11 not, the first
        // test fails and idle_2 is the first that holds.
        loop("CHAR_ZIVUZ", {{before("DLG_CH29_D10@END"), "idle_1"},
                            {before("DLG_CH29_D11@END"), "idle_2"},
                            {before("PURPLE_FOLDER@USED"), "idle_3"},
                            {before("DLG_CH29_D12@END"), "idle_4"}});
        continueStory();
    }

    void updateSceneDynamicState() override {
        if (between("CS_SYSTEM_GOES_BEEP@END", "DLG_CH29_D10@END")) return runStoryDialog("DLG_CH29_D10");
        if (between("PURPLE_FOLDER@TAKEN", "DLG_CH29_D11@END")) return runStoryDialog("DLG_CH29_D11");
        if (between("PURPLE_FOLDER@USED", "DLG_CH29_D12@END")) return runStoryDialog("DLG_CH29_D12");
    }

    void onQVCharSATouched(Name character, Name) override {
        if (character != "CHAR_ZIVUZ") return;
        chat({{after("DLG_CH29_D12@END"), "DLG_CH29_IDLE_ZIVUZ_17"},
              {after("DLG_CH29_D11@END"), "DLG_CH29_IDLE_ZIVUZ_16"},
              {after("DLG_CH29_D10@END"), "DLG_CH29_IDLE_ZIVUZ_15"}});
    }

    void onIBItemAdded(Name item) override {
        LC_Laboratory::onIBItemAdded(item);
        // The dialog about the folder waits for PURPLE_FOLDER@TAKEN, so the story is asked to go
        // on here.
        if (item == "PURPLE_FOLDER") continueStory();
    }

    void onInvItemConsumed(Name item) override {
        if (item != "PURPLE_FOLDER") return;
        disable("cr_purple_folder_consumer");
        // The story goes on only after the action, so that DLG_CH29_D12 does not cut into it.
        play("CHAR_ZIVUZ", "action_3").thenLoop("idle_4").then([this] { continueStory(); });
    }

    void onDialogSpeechMarkTriggered(Name dialog, Name mark) override {
        if (mark != "CHANGE_POSE") return;
        if (dialog == "DLG_CH29_D10") play("CHAR_ZIVUZ", "action_1").thenLoop("idle_2");
        if (dialog == "DLG_CH29_D12") play("CHAR_ZIVUZ", "action_4").thenLoop("idle_5");
    }

    void onDialogCompleted(Name dialog) override {
        // The errand is the search that the second dialog waits for. The consumer for the folder
        // comes on only after that dialog.
        if (dialog == "DLG_CH29_D10") openErrand("HO_LABORATORY", "cr_ho_laboratory");
        if (dialog != "DLG_CH29_D11") return;
        play("CHAR_ZIVUZ", "action_2").thenLoop("idle_3");
        enable("cr_purple_folder_consumer");
    }

    void onLeaveCurrentScene(Name) override {
        if (after("DLG_CH29_D12@END")) removeCharFromCurrentScene("CHAR_ZIVUZ");
    }
};

const SceneLogic<CH29_Laboratory> ch29Laboratory{"LABORATORY", {"CH29"}};
