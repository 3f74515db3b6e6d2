#pragma once

#include "Classes/Locations/House/LC_MasterSuite.h"

// Zivuz wakes, and has a seizure. Once he has been treated and his parrot silenced, he tells part of his secret.
class CH5_MasterSuite : public LC_MasterSuite {
    static constexpr Flag charactersPlaced{"START_STATE_INITED"}, folderAsked{"STATE_C_INITED"}, katReturned{"KAT_CAME_WITH_GLASSES"},
        sleeperSeen{"BB_5_13_START"};

    void onLCLogicOpened() override;
    void sideScenesDependencies();
    void updateCharsIdleStates();
    void updateSceneDynamicState() override;
    void sitZivuzUp();
    void onQVCharSATouched(Name character, Name state) override;
    void onIBItemAdded(Name item) override;
    void onStoryPointReached(Name point) override;
    void onDialogSpeechMarkTriggered(Name dialog, Name mark) override;
    void onDialogCompleted(Name dialog) override;
    void onBlackBarFinish(Name text) override;
    void onCameraTemplateFinish(Name photo) override;
    void onCSStarted(Name cutscene) override;
    void onCSStartShowFirstPage(Name cutscene) override;
    void onCSFinishShowLastPage(Name cutscene) override;
    void onCSEnded(Name cutscene) override;

    // --- The parrot's cage (CH5_MasterSuite.Cage.cpp)
    struct Knot {
        Deed undoing; // it is marked as finished only where it was the first of the two
        const char *catcher, *asFirst, *asSecond;
    };
    static constexpr const char* cageHints = "CH05_CALM_PARROT_CU";
    static constexpr Knot leftKnot{{"LEFT_HIDE_ANIM_FINISHED", "LEFT_KNOT_COMPLETED", cageHints, {"BOTH_KNOTS", "LEFT_KNOT"}},
                                   "cr_hide_cage_1", "action_left_1", "action_left_2"},
        rightKnot{{"RIGHT_HIDE_ANIM_FINISHED", "RIGHT_KNOT_COMPLETED", cageHints, {"BOTH_KNOTS", "RIGHT_KNOT"}},
                  "cr_hide_cage_2", "action_right_1", "action_right_2"};
    static constexpr Flag knotsOffered{"PARROT_CAGE_CATCHER_INIT"}, bothKnotsUndone{"BOTH_KNOT_COMPLETED"}, cageCovered{"PARROT_HIDED"};

    void updateSceneStaticState();
    void onSpineAnimTrackComplete(Name node, Name track) override;
    void updateCageCUState();
    void onCloseupOpened(Name closeup) override;
    void onCloseupCatcherClickUp(Name closeup, Name catcher) override;
    void undo(const Knot& knot, const Knot& other);
    void coverCage();
    void workOnCage(Name sound, Name track, std::function<void()> sequel);
    void onCloseupClosed(Name closeup) override;

    // --- The hand with the recipe (CH5_MasterSuite.Recipe.cpp)
    static constexpr Flag handPaid{"HAND_WITH_RECIPE_PAYED"}, edgeTappedEarly{"BEFORE_TAKE_BOTH"}, edgeTappedLast{"AFTER_TAKE_BOTH"};

    static bool isRecipeRead() { return after("BB_5_33@END") && after("BB_5_34@END"); }
    void runHandWithRecipeAnim();
    void updateHandWithRecipeState();
    void hideHandWithRecipe();
    void disableHandWithRecipeCatchers();
    void onCatcherClickUp(Name catcher) override;
    void read(Name text);
    void readSpot(Name spot, Name text);
    void onRecipeTextFinish(Name text);
    void onLockLayerTouched() override;
    void generateHintComponents(Name hint, std::vector<engine::RefPtr<HintVisualComponentBase>>& components) override;

    bool isHandUp_ = false;
};
