// Kat is resting when Radoz comes to fetch her.

#include "Classes/Locations/House/LC_StarshipSuite.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH7_StarshipSuite : public LC_StarshipSuite {
    static constexpr Flag katPlaced{"STARSHIP_FIRST_INITED"}, katGone{"KAT_REMOVED"};

    void onLCLogicOpened() override {
        if (after("CS_ADMIRAL_DOWN@END") && once(katPlaced)) placeHere("CHAR_KAT");
        if (after("CLOSEUP_ICE_OPEN") && once(katGone)) dismiss("CHAR_KAT", "State1");
        loop("CHAR_KAT", after("DLG_CH7_D01@END") ? "idle_2" : "idle_1");
    }

    void onQVCharSATouched(Name character, Name) override {
        if (character == "CHAR_KAT") after("DLG_CH7_D01@END") ? runIdleDialog("DLG_CH7_IDLE_KAT_01") : runStoryDialog("DLG_CH7_D01");
    }

    void onDialogSpeechMarkTriggered(Name dialog, Name mark) override {
        if (dialog != "DLG_CH7_D01" || mark != "CHANGE_POSE") return;
        play("CHAR_KAT", "action_1").thenLoop("idle_2");
        playSound("KAT_STANDS_UP");
    }
};

const SceneLogic<CH7_StarshipSuite> ch7StarshipSuite{"STARSHIP", {"CH7"}};
