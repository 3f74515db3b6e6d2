#include "Classes/Locations/House/LC_Corridor.h"
#include "Classes/Sessions/Scripts/Room.h"

// Bird bursts in with a suspicion. She has Radoz open Razore's room, and waits for the earring that is in there.
class CH12_Corridor : public LC_Corridor {
    static constexpr Flag birdPlaced{"BIRD_INITED"}, birdBurstIn{"ANIM_BIRD_IDLE_1_FINISHED"}, birdCaughtBreath{"ANIM_BIRD_ACTION_2_FINISHED"},
        birdTurned{"DLG_CH12_D02_POSE_1"}, birdGone{"BIRD_REMOVED"};

    void onLCLogicOpened() override {
        if (between("BB_11_26@END", "DLG_CH12_D04@END") && once(birdPlaced)) placeHere("CHAR_BIRD");
        birdPlaced && !birdBurstIn ? holdEntrance() : updateCharsIdleStates();
        updateSceneStaticState();
        continueStory();
    }

    void updateCharsIdleStates() {
        loop("CHAR_BIRD", {{birdBurstIn && before("DLG_CH12_D02@END"), "idle_2"},
                           {after("BB_12_02@END") && !birdTurned, "idle_3"},
                           {birdTurned && before("DLG_CH12_D03@END"), "idle_2"},
                           {between("DLG_CH12_D03@END", "RAZORE_EARRING@USED"), "idle_4"},
                           {after("RAZORE_EARRING@USED"), "idle_2"}});
    }

    void updateSceneStaticState() { loop("anim_door_l", {{after("DLG_CH12_D02@END"), "idle_2"}, {after("BB_12_02@END"), "idle_1"}}); }

    // Until the scene has appeared.
    void holdEntrance() {
        auto* bird = nodeOf<BSpineAnimation>("CHAR_BIRD");
        if (!bird) return;
        lockTouches();
        bird->pauseAnimation();
    }

    void onAnimateSceneAppearanceEnded() override {
        LC_Corridor::onAnimateSceneAppearanceEnded();
        if (!birdPlaced || !once(birdBurstIn)) return;
        if (auto* bird = nodeOf<BSpineAnimation>("CHAR_BIRD")) bird->resumeAnimation();
        unlockTouches();
        playSound("BIRD_BREAK_IN");
        play("CHAR_BIRD", "idle_1").locked().then([this] { continueStory(); });
    }

    void updateSceneDynamicState() override {
        if (birdBurstIn && before("DLG_CH12_D01@END")) return runStoryDialog("DLG_CH12_D01");
        if (between("BB_12_04@END", "DLG_CH12_D03@END")) return runStoryDialog("DLG_CH12_D03");
        if (between("RAZORE_EARRING@USED", "DLG_CH12_D04@END")) return runStoryDialog("DLG_CH12_D04");
        if (between("BB_12_02@END", "DLG_CH12_D02@END")) return runStoryDialog("DLG_CH12_D02");
    }

    // --- Bird and the earring

    void birdMoves(Name track) {
        play("CHAR_BIRD", track).then([this] { updateCharsIdleStates(); });
    }

    void onQVCharSATouched(Name character, Name) override {
        if (character != "CHAR_BIRD") return;
        chat({{between("DLG_CH12_D01@END", "BB_12_02@END"), "DLG_CH12_IDLE_BIRD_01"},
              {between("DLG_CH12_D02@END", "BB_12_04@END"), "DLG_CH12_IDLE_BIRD_02"},
              {between("DLG_CH12_D03@END", "RAZORE_EARRING@USED"), "DLG_CH12_IDLE_BIRD_03"},
              {after("DLG_CH12_D04@END"), "DLG_CH12_IDLE_BIRD_04"}});
    }

    void onInvItemConsumed(Name item) override {
        if (item != "RAZORE_EARRING") return;
        disable("cr_consumer");
        birdMoves("action_5");
        playSound("BIRD_TAKES_EARRING");
        continueStory();
    }

    // --- Dialogs and leaving

    void onDialogStarts(Name dialog) override {
        if (dialog == "DLG_CH12_D01" && once(birdCaughtBreath)) play("CHAR_BIRD", "action_2").thenLoop("idle_2");
    }

    void onDialogSpeechMarkTriggered(Name dialog, Name mark) override {
        if (dialog != "DLG_CH12_D02" || mark != "POSE_1") return;
        birdTurned.set();
        birdMoves("action_3");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH12_D02") {
            unlockScene("RAZORES_ROOM");
            play("anim_door_l", "action_open").then([this] { updateSceneStaticState(); });
        }
        if (dialog == "DLG_CH12_D03") {
            enable("cr_consumer");
            birdMoves("action_4");
            playSound("BIRD_HAND_OUT");
        }
        if (dialog == "DLG_CH12_D04") unlockScene("CASTLE_SUITE");
    }

    void onLeaveCurrentScene(Name) override {
        if (after("DLG_CH12_D04@END") && once(birdGone)) sendAway("CHAR_BIRD");
    }
};

const SceneLogic<CH12_Corridor> ch12Corridor{"CORRIDOR", {"CH12"}};
