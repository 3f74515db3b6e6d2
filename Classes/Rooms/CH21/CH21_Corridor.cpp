/*
 * Brings two characters into the corridor at separate points of the chapter and takes them out
 * again on leaving. Kat's private dialog waits for a tap, while the Admiral's is started by the
 * story step. Their flags keep a later opening from placing them twice.
 */
#include "Classes/Locations/House/LC_Corridor.h"
#include "Classes/Sessions/Scripts/Room.h"

// Kat has a word for Radoz alone, and later so has the Admiral.
class CH21_Corridor : public LC_Corridor {
    static constexpr Flag katPlaced{"INIT_A"}, admiralPlaced{"INIT_B"}, katGone{"KAT_MOVED_VOID"};

    void onLCLogicOpened() override {
        if (after("DLG_CH21_D01@END") && once(katPlaced)) placeHere("CHAR_KAT");
        if (after("DLG_CH21_D24@END") && once(admiralPlaced)) placeHere("CHAR_ADMIRAL");
        continueStory();
    }

    void updateSceneDynamicState() override {
        if (between("DLG_CH21_D24@END", "DLG_CH21_D35@END")) runStoryDialog("DLG_CH21_D35");
    }

    void onQVCharSATouched(Name character, Name) override {
        if (character == "CHAR_KAT" && between("DLG_CH21_D01@END", "DLG_CH21_D02@END")) return runStoryDialog("DLG_CH21_D02");
        chat({{character == "CHAR_KAT" && after("DLG_CH21_D02@END") && !katGone, "DLG_CH21_IDLE_KAT_08"},
              {character == "CHAR_ADMIRAL" && after("DLG_CH21_D35@END"), "DLG_CH21_IDLE_ADMIRAL_06"}});
    }

    void onLeaveCurrentScene(Name) override {
        // Kat goes first, and the return ends this exit. The Admiral is considered just when
        // katGone is already set or her dialog hasn't ended.
        if (after("DLG_CH21_D02@END") && !katGone) return katGone.set(dismiss("CHAR_KAT", "State1"));
        if (after("DLG_CH21_D35@END")) removeCharFromCurrentScene("CHAR_ADMIRAL");
    }
};

const SceneLogic<CH21_Corridor> ch21Corridor{"CORRIDOR", {"CH21"}};
