// Freddie and Zod come to blows by the pool. Freddie is still here when Radoz returns with his medal, and again when she has seen the footage.

#include "Classes/Locations/Island/LC_PoolPatio.h"
#include "Classes/Sessions/Scripts/Room.h"

// Plays three stages of one place: the fight with its guests, the time after the display box is
// found, and Freddie alone after the footage. Each entry first settles removals, then places
// characters, then starts their idles, and only then goes on with the story. Freddie's State1,
// State2 and State3 belong to these stages in turn.
class CH4_PoolPatio : public LC_PoolPatio {
    static constexpr Flag guestsPlaced{"CHARS_SHOWED"}, guestsGone{"CHARS_REMOVED"}, qGone{"Q_REMOVED"}, birdGone{"BIRD_REMOVED"},
        boxHandedOver{"DISPLAY_BOX_REMOVED"}, qSpokenTo{"DLG_CH4_IDLE_Q_01@START"}, freddieTurned{"FRADDIE_TURNED"};

    void onLCLogicOpened() override {
        // Goes first because it sets qGone, which placeCharacters reads before placing Q.
        sideScenesDependences();
        placeCharacters();
        updateCharIdleStates();
        setShown("window_splinters", before("DLG_CH4_D2@END"));
        continueStory();
    }

    void sideScenesDependences() {
        if (after("DLG_CH4_D2@END") && once(qGone)) dismiss("CHAR_Q", "State1");
        if (after("CS_MEDAL_DISPLAY@END") && once(boxHandedOver)) removeItemFromInventory("DISPLAY_BOX");
        // The matching unlocks are in the callback of onAnimateSceneAppearanceEnded. Both places
        // test the same two conditions, so change them together, or the scene may stay locked.
        if (before("CS_FOOTAGE_REVEAL@END") || freddieTurned) return;
        // Until Freddie has turned round.
        lockTouches();
        lockMainGui();
    }

    void placeCharacters() {
        if (before("CS_MEDAL_DISPLAY@END") && once(guestsPlaced)) placeHere({"CHAR_BIRD", "CHAR_FREDDIE", "CHAR_VOVIR", "CHAR_DIRUZO", "CHAR_RAZORE"});
        if (after("DISPLAY_BOX@TAKEN") && once(guestsGone)) {
            // Bird and Freddie move on to State2, while the other three guests leave.
            placeHere({"CHAR_BIRD", "CHAR_FREDDIE"}, "State2");
            for (const char* guest : {"CHAR_VOVIR", "CHAR_DIRUZO", "CHAR_RAZORE"}) dismiss(guest, "State1");
        }
        // Has no flag of its own, so it runs on each entry until Q is removed.
        if (after("DISPLAY_BOX@TAKEN") && !qGone) placeHere("CHAR_Q");
        if (between("CS_FOOTAGE_REVEAL@END", "DLG_CH4_D11@END")) placeHere("CHAR_FREDDIE", "State3");
    }

    void updateCharIdleStates() {
        // Taking the display box ends this stage even though the medal scene has not played yet.
        if (before("CS_MEDAL_DISPLAY@END") && before("DISPLAY_BOX@TAKEN")) {
            for (const char* guest : {"CHAR_BIRD", "CHAR_FREDDIE", "CHAR_VOVIR", "CHAR_DIRUZO", "CHAR_RAZORE"}) loop(guest, "idle");
        } else if (between("DISPLAY_BOX@TAKEN", "CS_FOOTAGE_REVEAL@END")) {
            for (const char* guest : {"CHAR_BIRD", "CHAR_FREDDIE"}) loop(guest, "idle");
            // Starts the first round of the sound; onSpineAnimTrackComplete repeats it after each
            // idle_1.
            if (isHere("CHAR_Q", "State1") && !qSpokenTo) playSweeping();
            loop("CHAR_Q", qSpokenTo ? "idle_2" : "idle_1");
        } else if (between("CS_FOOTAGE_REVEAL@END", "DLG_CH4_D11@END")) {
            loop("CHAR_FREDDIE", freddieTurned ? "idle_2" : "idle_1");
        }
    }

    void onAnimateSceneAppearanceEnded() override {
        LC_PoolPatio::onAnimateSceneAppearanceEnded();
        if (after("CS_MEDAL_DISPLAY@END")) reportOnce("CS_MEDAL_DISPLAY_END");
        // once sets freddieTurned before the animation starts, so a later entry neither repeats
        // the turn nor locks the scene.
        if (before("CS_FOOTAGE_REVEAL@END") || !once(freddieTurned)) return;
        playSound("FREDDIE_TURN_TO_RADOZ");
        play("CHAR_FREDDIE", "action_1").thenLoop("idle_2").then([this] {
            unlockTouches();
            unlockMainGui();
            continueStory();
        });
    }

    void updateSceneDynamicState() override {
        if (before("CS_FREDDIE_VS_ZOD@END")) return runCSPlayer("CS_FREDDIE_VS_ZOD", false);
        if (before("DLG_CH4_D1@END")) return runStoryDialog("DLG_CH4_D1", 0.5f);
        // Without the flag, the continueStory call on entry would start this dialog before Freddie
        // has turned.
        if (freddieTurned && before("DLG_CH4_D11@END")) return runStoryDialog("DLG_CH4_D11");
        if (between("DLG_CH4_D11@END", "BB_4_28@END")) return showStoryBBT("BB_4_28");
    }

    // --- Q sweeps up the glass until he is spoken to

    void playSweeping() {
        if (after("DLG_CH4_D1@END")) playSound("Q_CLEANS_GLASS");
    }

    void onSpineAnimTrackComplete(Name node, Name track) override {
        LC_PoolPatio::onSpineAnimTrackComplete(node, track);
        // The event names the node c_q, not the character CHAR_Q.
        if (node == "c_q" && track == "idle_1") playSweeping();
    }

    void onDialogStarts(Name dialog) override {
        // Only the first talk stops the sweeping; later ones leave Q in idle_2.
        if (dialog != "DLG_CH4_IDLE_Q_01" || !once(qSpokenTo)) return;
        stopSound("Q_CLEANS_GLASS");
        playSound("Q_STOPS_CLEANING");
        play("CHAR_Q", "action_1").thenLoop("idle_2");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH4_D11") play("CHAR_FREDDIE", "action_2").thenLoop("idle_1");
        continueStory();
    }

    void onCSFinishShowLastPage(Name cutscene) override {
        LC_PoolPatio::onCSFinishShowLastPage(cutscene);
        if (cutscene == "CS_FREDDIE_VS_ZOD") continueStory();
    }

    // --- Leaving

    static bool endsChapter(Name nextScene) { return nextScene == "AQUA_ROOM" && after("DLG_CH4_D11@END"); }

    void onBeforeTeleportToScene(std::string& scene, std::string& mode) override {
        if (!endsChapter(scene)) return;
        // Both arguments are references, so writing to mode changes where the teleport leads.
        mode = "CH5";
        enterChapter("CH5");
    }

    void onLeaveCurrentScene(Name nextScene) override {
        // The state must match the one set in placeCharacters, which is State2 by this time.
        if (after("CS_MEDAL_DISPLAY@END") && once(birdGone)) dismiss("CHAR_BIRD", "State2");
        // Leaving for another scene, or before DLG_CH4_D11 ends, skips the farewell and the title
        // card.
        if (!endsChapter(nextScene)) return;
        dismiss("CHAR_FREDDIE", "State3");
        showTitleCard("TT_CH4_01");
    }
};

const SceneLogic<CH4_PoolPatio> ch4PoolPatio{"POOL_PATIO", {"CH4"}};
