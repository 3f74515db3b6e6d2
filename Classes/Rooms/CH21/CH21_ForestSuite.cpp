/*
 * Takes Zod from a first talk, through a search for photos, to the handing over of the strip and a
 * last dialog. Taking the strip starts DLG_CH21_D05, whose end enables the catcher that accepts
 * it; using it there starts DLG_CH21_D06. That dialog's end adds an optional cutscene on the way
 * to the study, and Zod is sent away at the next exit.
 */
#include "Classes/Locations/House/LC_ForestSuite.h"
#include "Classes/Sessions/Scripts/Room.h"

// Zod has locked himself away, and comes out only when Radoz has found a strip of photos.
class CH21_ForestSuite : public LC_ForestSuite {
    static constexpr Flag searchOffered{"HO_UNLOCKED"}, searchOver{"HO_CATCHER_DISABLED"}, zodGone{"ZOD_MOVED_VOID"};

    // Placing, posing and tapping share this test, so they agree on when Zod is waiting for his
    // first talk.
    static bool isFirstTalkDue() { return between("DLG_CH21_D03@END", "DLG_CH21_D04@END"); }

    void onLCLogicOpened() override {
        if (after("HO_FOREST_SUITE@TPL_2@COMPLETE") && once(searchOver)) disable("cr_ho_forest_suite");
        if (isFirstTalkDue()) placeHere("CHAR_ZOD");
        // The rows rebuild the pose that live play left. For example, with the strip used and
        // DLG_CH21_D06 unfinished, the last row gives idle_4, as onInvItemConsumed does.
        loop("CHAR_ZOD", {{isFirstTalkDue(), "idle_1"},
                          {between("HO_FOREST_SUITE@TPL_2@COMPLETE", "DLG_CH21_D05@END"), "idle_2"},
                          {between("DLG_CH21_D05@END", "PHOTO_STRIP@USED"), "idle_3"},
                          {between("PHOTO_STRIP@USED", "DLG_CH21_D06@END"), "idle_4"}});
        continueStory();
    }

    void updateSceneDynamicState() override {
        // The flag lets this step through a single time. Later calls fall past it, so that the two
        // dialogs below can be reached.
        if (after("DLG_CH21_D04@END") && once(searchOffered)) return openErrand("HO_FOREST_SUITE", "cr_ho_forest_suite");
        if (between("PHOTO_STRIP@TAKEN", "DLG_CH21_D05@END")) return runStoryDialog("DLG_CH21_D05");
        if (between("PHOTO_STRIP@USED", "DLG_CH21_D06@END")) return runStoryDialog("DLG_CH21_D06");
    }

    // --- Zod and the photos

    void onQVCharSATouched(Name character, Name) override {
        if (character != "CHAR_ZOD") return;
        // This dialog isn't among the automatic steps, so the story waits here until the player
        // taps Zod.
        if (isFirstTalkDue()) return runStoryDialog("DLG_CH21_D04");
        chat({{between("DLG_CH21_D04@END", "HO_FOREST_SUITE@TPL_2@COMPLETE"), "DLG_CH21_IDLE_ZOD_01"},
              {between("DLG_CH21_D05@END", "PHOTO_STRIP@USED"), "DLG_CH21_IDLE_ZOD_02"},
              {after("DLG_CH21_D06@END"), "DLG_CH21_IDLE_ZOD_03"}});
    }

    void onIBItemAdded(Name item) override {
        LC_ForestSuite::onIBItemAdded(item);
        continueStory();
    }

    void onInvItemConsumed(Name item) override {
        if (item != "PHOTO_STRIP") return;
        // The catcher is closed before the story goes on, so it doesn't stay open for a strip that
        // is already used.
        disable("cr_photo_strip_consumer");
        play("CHAR_ZOD", "action_3").thenLoop("idle_4");
        continueStory();
    }

    // --- Dialogs and leaving

    void onDialogSpeechMarkTriggered(Name dialog, Name mark) override {
        if (dialog == "DLG_CH21_D04" && mark == "CHANGE_POSE") play("CHAR_ZOD", "action_1").thenLoop("idle_2");
        if (dialog == "DLG_CH21_D06" && mark == "CH21_ZOD_FOREST") play("CHAR_ZOD", "action_4").thenLoop("idle_5");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH21_D05") {
            play("CHAR_ZOD", "action_2").thenLoop("idle_3");
            // Enabling the catcher here keeps the strip from being handed over before DLG_CH21_D05
            // has ended.
            enable("cr_photo_strip_consumer");
        }
        if (dialog == "DLG_CH21_D06") addTransitionCS("STUDY", "CH21", "CS_WE_WILL_FIND_YOU", OnTheWay::Optional);
        continueStory();
    }

    void onLeaveCurrentScene(Name) override {
        // The flag comes after the presence test, so it isn't spent on an exit when Zod isn't in
        // the room.
        if (after("DLG_CH21_D06@END") && isHere("CHAR_ZOD") && once(zodGone)) sendAway("CHAR_ZOD");
    }
};

const SceneLogic<CH21_ForestSuite> ch21ForestSuite{"FOREST", {"CH21"}};
