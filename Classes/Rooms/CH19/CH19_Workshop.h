#pragma once

#include "Classes/Locations/House/LC_Workshop.h"

// Kat, Zivuz and Radoz take a sample of his rash, grow it in the cell accelerator, and put it under the microscope.
class CH19_Workshop : public LC_Workshop {
    static constexpr Flag bothPlaced{"CR_WORK_HO"}, bothGone{"CHARS_REMOVED"};
    // Whether Radoz has dealt with the Admiral when she first comes here, or will do so while the cells grow.
    static constexpr Flag staysThroughout{"LOGIC_A_START"}, goesMeanwhile{"LOGIC_B_START"};

    static bool isSampleWanted() { return after("DLG_CH19_06@END") || after("DLG_CH19_07@END"); }

    void onLCLogicOpened() override;
    void sideScenesDependencies();
    void setWayOutBarred(bool barred);
    void updateSceneStaticState();
    void updateCharIdleStates();
    void showDishInHand(bool shown);
    void updateSceneDynamicState() override;
    void waitForCells();

    void zivuzMoves(Name action, Name idle);
    void onQVCharSATouched(Name character, Name state) override;
    void onIBItemAdded(Name item) override;
    void offerSample();
    void onInvItemConsumed(Name item) override;
    void onCloseupInvItemConsumed(Name closeup, Name item) override;
    void onCloseupBeforeClosed(Name closeup) override { updateSceneStaticState(); }
    void onCloseupClosed(Name closeup) override;

    void onDialogSpeechMarkTriggered(Name dialog, Name mark) override;
    void onDialogCompleted(Name dialog) override;
    void onBlackBarFinish(Name text) override;
    void onTransitionEffectStart(Name card) override;
    void onTransitionEffectFinish(Name card) override;
    void onCSFinishShowLastPage(Name cutscene) override;
    void onCSEnded(Name cutscene) override;
    void onLeaveCurrentScene(Name nextScene) override;

    // --- The close-ups. But for the pouring, a step is saved as done when it starts.

    enum class eSampleState { NoDish, Shut = 2, Open, Pouring, Filled, Finished = 7 };
    enum class eCellAccState { Shut, Open = 2, Emptied = 4 };
    static constexpr Saved<eSampleState> sample{"SAMPLE_STATE"};
    static constexpr Saved<eCellAccState> accelerator{"CELL_ACC_STATE"};
    static constexpr Flag vialOpen{"BOTTLE_OPENED"}, lidOpen{"PETRI_OPENED"}, dishFilled{"DISH_FILLED"}, sampleTaken{"CU_TISSUE_SAMPLE_COMPLETED"};

    static void completeHints();
    void updateCURashSampleState();
    void updateSampleCatchers();
    void runSampleStep(Name node, Name track);
    void placeDish();
    void pourVial();
    void applySwab();
    void updateCUCellAcceleratorState();
    void updateAcceleratorCatchers();
    void runAcceleratorStep(eCellAccState next, Name track);

    void onCloseupCatcherClickUp(Name closeup, Name catcher) override;
    void onCloseupCatcherClickDown(Name closeup, GameCloseup*, QVCatcherNode* catcher, Touch* touch, Event*) override;
    void onDraggerSuccessDragNodeToDest(Node* node) override;
    void onMultipleDraggerFakedDrag(Node* node, Name polygon) override;
    void onDraggerFailDragNodeToDest(Node* node) override;
    void onDraggerReturnDragNodeToOrigin(Node* node) override;
    void onSpineAnimTrackEvent(Name node, Name track, Name event) override;
};
