#pragma once

#include "Classes/Locations/House/LC_DinningHall.h"

// Q is carried in wounded. Nobody leaves until the leg is dressed; then smelling salts bring Q round, and the gun changes hands for good.
class CH14_DinningHall : public LC_DinningHall {
    static constexpr Flag sideDoorsShut{"SCENES_LOCKED_FIRST"}, allDoorsShut{"SCENES_LOCKED_SECOND"}, menPlaced{"CHARS_INITED_C"},
        menGone{"CHARS_REMOVED_D"}, katGone{"KAT_REMOVED"};

    static bool hasArrived() { return after("CS_JUMPING_OUT_BUSHES_A@END") || after("CS_JUMPING_OUT_BUSHES_B@END"); }
    static bool hasQSpoken() { return after("DLG_CH14_D08_1@END") || after("DLG_CH14_D09@END"); }
    static bool isAllSaid() { return after("DLG_CH14_D08_2@END") || after("DLG_CH14_D09@END"); }

    void onLCLogicOpened() override;
    void sideScenesDependencies();
    void setExitsLocked(Names exits, bool locked);
    void updateSceneStaticState();
    void updateSceneDynamicState() override;

    void updateCharIdleStates();
    void updateKatIdleState();
    void updateQIdleState();
    void updateQsLegs();
    void updateAdmiralIdleState();
    void admiralMoves(Name track, Name sound);
    void onQVCharSATouched(Name character, Name state) override;
    void onSpineAnimTrackComplete(Name node, Name track) override;
    void onCatcherClickUp(Name catcher) override;
    void onIBItemAdded(Name item) override;
    void onInvItemConsumed(Name item) override;

    void onDialogSpeechMarkTriggered(Name dialog, Name mark) override;
    void onDialogCompleted(Name dialog) override;
    void onBlackBarFinish(Name text) override;
    void onCSStarted(Name cutscene) override;
    void onCSFinishShowLastPage(Name cutscene) override;
    void onLeaveCurrentScene(Name nextScene) override;

    // --- Both close-ups have four patches to drag, numbered from 1. A step counts from its start.
    static constexpr int patches = 4;
    enum ePatchState { PATCH_AT_START, PATCH_PICKED_UP, PATCH_MOVED };

    static Thing part(Name name) { return cu("anim_clipper/" + name); }
    static std::string numbered(const char* before, int number, const char* after = "") { return before + std::to_string(number) + after; }
    // The digit in a name such as "patch_2_drag"; 0 where there is no patch of that number.
    static int numberIn(Name name);

    void onCloseupOpened(Name closeup) override;
    void onCloseupCatcherClickDown(Name closeup, GameCloseup*, QVCatcherNode* catcher, Touch* touch, Event*) override;
    void onDraggerSuccessDragNodeToDest(Node* node) override;
    void onDraggerReturnDragNodeToOrigin(Node* node) override;
    void onCloseupClosed(Name closeup) override;

    // --- The first-aid box
    static constexpr Flag boxSeen{"CU_BANDAGES_FIRST_INIT"}, lidOpen{"BOX_COVER_MOVED"}, lidSwipeOff{"GESTURE_BOX_DISABLE"},
        boxPacked{"ALL_CU_BANDAGE_PATCHES_MOVED"}, boxTaken{"CU_BANDAGES_COMPLETED"};
    static constexpr Flag patchPacked[patches]{
        {"CU_BANDAGESATCH_1_MOVED"}, {"CU_BANDAGESATCH_2_MOVED"}, {"CU_BANDAGESATCH_3_MOVED"}, {"CU_BANDAGESATCH_4_MOVED"}};
    static constexpr Saved<int> boxPatchCount{"BOX_PATCHES"};
    static constexpr const char* boxHints = "CH14_DINNING_AID";

    // What lies on a patch.
    struct Cover {
        Flag moved;
        const char *catcher, *node, *frees, *hint, *sound;
    };
    static constexpr Cover covers[]{
        {{"TAPE_MOVED"}, "cr_tape", "anim_coil", "cr_patch_2", "HO_REMOVE1", "CU_BAND_MOVE_TAPE"},
        {{"TRANSPARENT_BAG_OPENED"}, "cr_transparent_bag", "anim_sac", "cr_patch_3", "HO_REMOVE2", "CU_BAND_PACKAGE_OPEN"},
        {{"GLOVES_MOVED"}, "cr_gloves", "anim_glove", "cr_patch_4", "HO_REMOVE3", "CU_BAND_MOVE_GLOVE"},
    };

    void updateCUBandagesState();
    void updateCUBandagesVisualState();
    void switchBoxPatchState(int number, ePatchState state);
    void checkCUBandagesPatchesState();
    void onCloseupCatcherClickUp(Name closeup, Name catcher) override;
    void openLid();
    void moveCover(const Cover& cover);
    void pickUpForBox(QVCatcherNode& catcher, const Vec2& finger);
    void packPatch(int number);
    void takeBox();

    // --- Q's leg
    static constexpr Flag boxPut{"BOX_WITH_BANDAGES_PUT"}, peroxidePut{"PEROXIDE_PUT"}, woundCleaned{"PEROXIDE_USED_ON_LEG"},
        readyTextShown{"BB_14_12_SHOWED"}, legDressed{"CU_QS_LEG_COMPLETED"};
    static constexpr Flag patchUsed[patches]{{"CU_QS_LEGATCH_1_MOVED"}, {"CU_QS_LEGATCH_2_MOVED"}, {"CU_QS_LEGATCH_3_MOVED"}, {"CU_QS_LEGATCH_4_MOVED"}};
    static constexpr Flag placeCovered[patches]{{"ANIM_PLASTER_1_USED"}, {"ANIM_PLASTER_2_USED"}, {"ANIM_PLASTER_3_USED"}, {"ANIM_PLASTER_4_USED"}};
    static constexpr const char* legHints = "CH14_DINNING_Q";

    static bool isAllAtHand() { return after("PEROXIDE@USED") && after("BANDAGES@USED"); }

    void updateCUQsLegState();
    void updateCUQsLegVisualState();
    void updateCUQsLegCatchers();
    void switchLegPatchState(int number, ePatchState state);
    void checkCUQsLegPatchesState();
    void onCloseupInvItemConsumed(Name closeup, Name item) override;
    void putThingsDown();
    void putBoxWithBandages();
    void putPeroxide();
    void pickUpForLeg(QVCatcherNode& catcher, const Vec2& finger);
    void cleanWound();
    void onMultipleDraggerSuccessDragNodeToDestPoly(Node* node, Name polygon) override;
    void onMultipleDraggerFakedDrag(Node* node, Name polygon) override;
};
