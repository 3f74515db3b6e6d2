// Diruzo is asked about Q, before Zod or after him.

#include "Classes/Locations/House/LC_Foyer.h"
#include "Classes/Sessions/Scripts/Room.h"

// Lets Diruzo be asked about Q, with a dialog that depends on whether Zod was asked first in the
// garden. Starting it puts her in State2 and ending it sets diruzoAsked, after which taps give
// idle talk. She stays until the player leaves the room, and diruzoGone then records that she has
// been sent away.
class CH11_Foyer : public LC_Foyer {
    static constexpr Flag diruzoPlaced{"LOGIC_A_INITED"}, diruzoPlacedAgain{"LOGIC_B_INITED"}, diruzoAsked{"DLG_DIRUZO_ENDED"},
        diruzoGone{"DIRUZO_REMOVED"};

    static bool isAboutQ(Name dialog) { return dialog == "DLG_CH11_D01_M" || dialog == "DLG_CH11_D02_M"; }

    void onLCLogicOpened() override {
        if (after("BB_11_02@END") && once(diruzoPlaced)) placeHere("CHAR_DIRUZO");
        if (after("BB_11_05@END") && once(diruzoPlacedAgain)) placeHere("CHAR_DIRUZO");
        if (diruzoAsked && diruzoGone && isHere("CHAR_DIRUZO")) sendAway("CHAR_DIRUZO");
        // State2 belongs to the dialog; found at opening, it was left by one that did not end, and
        // she is put back.
        if (!diruzoGone && isHere("CHAR_DIRUZO", "State2")) placeHere("CHAR_DIRUZO");
    }

    void onQVCharSATouched(Name character, Name) override {
        if (character != "CHAR_DIRUZO") return;
        if (before("BB_11_05@END")) return runIdleDialog("DLG_CH11_IDLE_DIRUZO_01");
        if (diruzoAsked) return chat({{after("DLG_CH11_D02_M@END"), "DLG_CH11_IDLE_DIRUZO_03"}, {after("DLG_CH11_D01_M@END"), "DLG_CH11_IDLE_DIRUZO_02"}});
        // With DLG_CH11_D01_J ended, Zod was first and this is the second talk; with neither first
        // talk ended, the line below runs DLG_CH11_D01_M.
        if (between("DLG_CH11_D01_J@END", "DLG_CH11_D02_M@END")) return runStoryDialog("DLG_CH11_D02_M");
        if (before("DLG_CH11_D01_J@END") && before("DLG_CH11_D01_M@END")) return runStoryDialog("DLG_CH11_D01_M");
    }

    void onDialogStarts(Name dialog) override {
        if (!isAboutQ(dialog)) return;
        reportOnce(dialog + "@START");
        placeHere("CHAR_DIRUZO", "State2");
        act("CHAR_DIRUZO", "action_1");
    }

    void onDialogCompleted(Name dialog) override {
        if (!isAboutQ(dialog)) return;
        reportOnce(dialog + "@END");
        diruzoAsked.set();
        placeHere("CHAR_DIRUZO");
        act("CHAR_DIRUZO", "action_2");
    }

    void onLeaveCurrentScene(Name nextScene) override {
        LC_Foyer::onLeaveCurrentScene(nextScene);
        // once comes last, so diruzoGone is spent only when she is really sent away.
        if (diruzoAsked && isHere("CHAR_DIRUZO", "State1") && once(diruzoGone)) sendAway("CHAR_DIRUZO");
    }
};

const SceneLogic<CH11_Foyer> ch11Foyer{"FOYER", {"CH11_DAY"}};
