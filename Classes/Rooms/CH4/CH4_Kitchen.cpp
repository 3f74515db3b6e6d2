// Bird opens the cold room, where Lucas lies with his key card.

#include "Classes/Locations/House/LC_Kitchen.h"
#include "Classes/Sessions/Scripts/Room.h"

// Bird waits by the cold room until the player needs the key card. Her dialog starts once the
// scene has appeared, opens the door as it begins and unlocks the fridge as it ends. She is
// dismissed when the player next leaves.
class CH4_Kitchen : public LC_Kitchen {
    static constexpr Flag birdPlaced{"STATE_INIT"}, birdReady{"OPEN_ANIM_START"}, birdGone{"BIRD_GOES_TO_FRIDGE"};

    void onLCLogicOpened() override {
        if (after("NEED_KEY_CARD@CHOICE") && !birdGone && once(birdPlaced)) {
            enable("cr_wine_cellar");
            placeHere("CHAR_BIRD");
        }
        if (after("DLG_CH4_D5@END")) {
            loop("CHAR_BIRD", "idle");
            loop("anim_door", "idle");
        }
        continueStory();
    }

    void onAnimateSceneAppearanceEnded() override {
        LC_Kitchen::onAnimateSceneAppearanceEnded();
        // Until birdReady is set here, the continueStory call in onLCLogicOpened cannot start the
        // dialog, so it never runs over a scene still appearing.
        if (between("NEED_KEY_CARD@CHOICE", "KEY_CARD@TAKEN") && once(birdReady)) continueStory();
    }

    void updateSceneDynamicState() override {
        if (birdReady && before("DLG_CH4_D5@END")) runStoryDialog("DLG_CH4_D5");
    }

    void onQVCharSATouched(Name character, Name) override {
        if (character == "CHAR_BIRD" && after("DLG_CH4_D5@END")) runIdleDialog("DLG_CH4_IDLE_BIRD_11");
    }

    void onDialogStarts(Name dialog) override {
        if (dialog != "DLG_CH4_D5") return;
        act("CHAR_BIRD", "action");
        play("anim_door", "action");
        playSound("BIRD_OPENS_FRIDGE");
    }

    void onSpineAnimTrackEvent(Name node, Name track, Name event) override {
        // The point is tied to the open event inside the animation, plus 0.2 seconds, not to the
        // start of the dialog.
        if (node == "anim_door" && track == "action" && event == "open") runAfter(0.2f, [] { report("FRIDGE_DOOR_OPENED"); });
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH4_D5") unlockScene("FRIDGE");
    }

    void onLeaveCurrentScene(Name) override {
        if (after("DLG_CH4_D5@END") && once(birdGone)) dismiss("CHAR_BIRD", "State1");
        // Checks the start of the dialog, not its end, because the door already opens then.
        if (after("DLG_CH4_D5@START")) reportOnce("CH4_FR_DOOR_OPEN");
    }
};

const SceneLogic<CH4_Kitchen> ch4Kitchen{"KITCHEN", {"CH4"}};
