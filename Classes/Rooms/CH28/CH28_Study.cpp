/*
 * Swings the library's door open on the first visit, then keeps the player in the study from D10
 * until the card is found.
 */
#include "Classes/Locations/House/LC_Study.h"
#include "Classes/Sessions/Scripts/Room.h"

// The library's door stands open at last. Radoz doesn't leave the study without the Haven's card.
class CH28_Study : public LC_Study {
    static constexpr Flag searchOffered{"HO_INIT"}, doorOpen{"DOOR_OPENED"};

    void onLCLogicOpened() override {
        // Once only, so later visits don't lock the corridor again after the card has opened it.
        if (after("DLG_CH28_D10@END") && once(searchOffered)) {
            openErrand("STUDY_HO", "cr_study_ho");
            lockScene("CORRIDOR");
            enable("cr_prev_scene_locked");
        }
        if (doorOpen) loop("anim_door_r_2", "idle_2");
        continueStory();
    }

    void onAnimateSceneAppearanceEnded() override {
        LC_Study::onAnimateSceneAppearanceEnded();
        // Waits for the scene to have appeared, so the swing is seen; later entries go straight to
        // the open loop.
        if (once(doorOpen)) play("anim_door_r_2", "action").thenLoop("idle_2");
    }

    void updateSceneDynamicState() override {
        if (between("HAVEN_CARD@TAKEN", "BB_28_04@END")) showStoryBBT("BB_28_04");
    }

    void onIBItemAdded(Name item) override {
        LC_Study::onIBItemAdded(item);
        if (item != "HAVEN_CARD") return;
        unlockScene("CORRIDOR");
        disable("cr_prev_scene_locked");
        continueStory();
    }
};

const SceneLogic<CH28_Study> ch28Study{"STUDY", {"CH28"}};
