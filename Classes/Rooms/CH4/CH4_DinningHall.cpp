// The Admiral knows where the cameras' recordings are. Later Diruzo sits here, and knows where a multimeter is.

#include "Classes/Locations/House/LC_DinningHall.h"
#include "Classes/Sessions/Scripts/Room.h"

// Seats two groups one after the other. The Admiral and Bird are placed after the medal scene and
// leave once the player goes out after their dialog; Diruzo comes after DLG_CH4_D8 and goes once
// the multimeter is taken. Each arrival and departure has its own flag, so it happens once.
class CH4_DinningHall : public LC_DinningHall {
    static constexpr Flag pairPlaced{"STATE_A_INITED"}, pairGone{"CHARS_REMOVED"}, diruzoPlaced{"STATE_B_INITED"}, diruzoGone{"DIRUZO_REMOVED"};
    static constexpr const char* pair[]{"CHAR_ADMIRAL", "CHAR_BIRD"};
    // The hand is a separate node, so every animation must be played on both to keep them in step.
    static constexpr const char* diruzoAndHand[]{"CHAR_DIRUZO", "diruzo_hand"};

    void onLCLogicOpened() override {
        if (after("CS_MEDAL_DISPLAY@END") && once(pairPlaced)) placeHere({"CHAR_ADMIRAL", "CHAR_BIRD"});
        if (after("DLG_CH4_D8@END") && once(diruzoPlaced)) placeHere("CHAR_DIRUZO");
        if (after("MULTIMETER@TAKEN") && once(diruzoGone)) dismiss("CHAR_DIRUZO", "State1");
        updateCharIdleStates();
        // Must follow the placing and dismissing above, because it asks whether Diruzo is here
        // now.
        setShown("diruzo_hand", isHere("CHAR_DIRUZO", "State1"));
        continueStory();
    }

    void updateCharIdleStates() {
        if (after("DLG_CH4_D2@END") && !pairGone)
            for (const char* character : pair) loop(character, "idle_2");
        if (after("DLG_CH4_D9@END") && !diruzoGone)
            for (const char* part : diruzoAndHand) loop(part, "idle_3");
    }

    void updateSceneDynamicState() override {
        if (between("DLG_CH4_D8@END", "DLG_CH4_D9@END")) runStoryDialog("DLG_CH4_D9");
    }

    void onQVCharSATouched(Name character, Name) override {
        const bool talked = after("DLG_CH4_D2@END");
        // The first touch runs the story dialog, later ones the idle line.
        if (character == "CHAR_ADMIRAL") talked ? runIdleDialog("DLG_CH4_IDLE_ADMIRAL_01") : runStoryDialog("DLG_CH4_D2");
        if (character == "CHAR_BIRD") runIdleDialog(talked ? "DLG_CH4_IDLE_BIRD_03" : "DLG_CH4_IDLE_BIRD_09");
        if (character == "CHAR_DIRUZO" && after("DLG_CH4_D9@END")) runIdleDialog("DLG_CH4_IDLE_DIRUZO_02");
    }

    void onDialogSpeechMarkTriggered(Name, Name mark) override {
        if (mark != "CHANGE_POSE") return;
        // Leaves Diruzo in idle_2 for the rest of the dialog; onDialogCompleted moves him on to
        // idle_3.
        for (const char* part : diruzoAndHand) play(part, "action_1").thenLoop("idle_2");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH4_D2")
            for (const char* character : pair) play(character, "action").thenLoop("idle_2");
        if (dialog != "DLG_CH4_D9") return;
        for (const char* part : diruzoAndHand) play(part, "action_2").thenLoop("idle_3");
        playSound("DIRUZO_MOVES_FROM_CHAIR");
    }

    void onLeaveCurrentScene(Name) override {
        // The dialog is checked before once, or leaving early would use up pairGone and the pair
        // would never be dismissed.
        if (before("DLG_CH4_D2@END") || !once(pairGone)) return;
        for (const char* character : pair) dismiss(character, "State1");
    }
};

const SceneLogic<CH4_DinningHall> ch4DinningHall{"DINNING_HALL", {"CH4"}};
