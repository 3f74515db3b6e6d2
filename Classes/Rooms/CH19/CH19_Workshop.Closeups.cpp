// The dish is put down and opened, the vial poured in and the swab rubbed over it. Later the accelerator gives the dish back.

#include "Classes/Rooms/CH19/CH19_Workshop.h"

#include "Classes/Rooms/Remarks.h"
#include "Classes/SceneTools/SessionElementDraggerNodeListener.h"
#include "Classes/Sessions/Scripts/Room.h"
#include "corvel/particles/BMagicParticle.h"

void CH19_Workshop::completeHints() {
    const std::pair<bool, const char*> steps[]{{vialOpen, "HT_OPEN_VIAL"}, {lidOpen, "HT_USE_PETRI"}, {dishFilled, "HT_MOVE_VIAL"}, {sampleTaken, "HT_ON_STICK"}};
    for (const auto& [isDone, hint] : steps)
        if (isDone) completeHint("CH19_CU_WORKSHOP_1", hint);
    if (accelerator != eCellAccState::Shut) completeHint("CH19_ACCELERATOR", "HT_ON_BUTTON");
    if (accelerator == eCellAccState::Emptied) completeHint("CH19_ACCELERATOR", "HT_ON_PETRIDISH");
}

// --- The sample

void CH19_Workshop::updateCURashSampleState() {
    using enum eSampleState;
    const eSampleState state = sample;
    setShown(cu("anim_bottle"), state < Pouring);
    loop(cu("anim_bottle"), vialOpen ? "idle_2" : "idle_1");
    setShown(cu("stick_st1"), state != Finished);
    setShown(cu("anim_cup"), state != NoDish);
    if (Node* dish = nodeOf(cu("anim_cup/petri_dish_empty")); dish && state != NoDish) dish->setOpacity(255);
    loop(cu("anim_cup"), {{state == Shut, "idle_0"}, {state == Open, "idle_1"}, {state == Filled, "idle_3"}, {state == Finished, "idle_4"}});
    updateSampleCatchers();
    if (state == Shut && !vialOpen && before("BB_19_21@END")) showStoryBBT("BB_19_21");
    if (state == Pouring) pourVial();
}

void CH19_Workshop::updateSampleCatchers() {
    using enum eSampleState;
    const eSampleState state = sample;
    const bool isEmpty = state == Shut || state == Open;
    setEnabled(cu("cr_rash_sample_item"), state == NoDish);
    setEnabled(cu("cr_rash_sample_lock"), state == NoDish);
    setSwipeable(cu("cr_rash_sample_petri_cl"), isEmpty && state == Shut);
    setSwipeable(cu("cr_rash_sample_cap_bot"), isEmpty && !vialOpen);
    setEnabled(cu("cr_rash_sample_bottle"), isEmpty && vialOpen);
    for (const char* catcher : {"cr_rash_sample_petri_op", "cr_rash_sample_petri_cap_op"}) setEnabled(cu(catcher), state == Open);
    for (const char* catcher : {"cr_hand_bbt", "cr_stick_st1_bbt"}) setEnabled(cu(catcher), isEmpty);
    for (const char* catcher : {"cr_rash_sample_hand_lock", "cr_stick_st1"}) setEnabled(cu(catcher), state == Filled);
}

void CH19_Workshop::runSampleStep(Name node, Name track) {
    updateSceneStaticState();
    updateSampleCatchers();
    play(cu(node), track).locked().then([this] {
        if (sample == eSampleState::Pouring) sample.set(eSampleState::Filled);
        completeHints();
        updateCURashSampleState();
        if (sampleTaken) closeCU(0.3f);
    });
}

void CH19_Workshop::placeDish() {
    sample.set(eSampleState::Shut);
    disable("cr_petri_dish_consume");
    show(cu("anim_cup"));
    act(cu("anim_cup"), "action").locked();
    runSampleStep("anim_cup", "action_0");
}

void CH19_Workshop::pourVial() {
    sample.set(eSampleState::Pouring);
    dishFilled.set();
    hide(cu("bottle_drag"));
    updateCharIdleStates();
    runSampleStep("anim_cup", "action_2");
}

void CH19_Workshop::applySwab() {
    sample.set(eSampleState::Finished);
    sampleTaken.set();
    completeHints();
    disable("cr_cu_rash_tissue_sample");
    hide(cu("stick_drag"));
    runSampleStep("anim_cup", "action_3");
}

// --- The accelerator

void CH19_Workshop::updateCUCellAcceleratorState() {
    using enum eCellAccState;
    updateAcceleratorCatchers();
    if (Node* cap = nodeOf(cu("anim_clipper")); cap && accelerator != Shut) cap->setLocalZ(13);
    loop(cu("anim_clipper/anim_cap"), {{accelerator == Shut, "idle_1"}, {accelerator == Open, "idle_2"}});
    loop(cu("anim_petri_dish"), {{accelerator == Shut, "idle_1"}, {accelerator == Open, "idle_2"}, {true, "idle_3"}});
    if (accelerator == Emptied) closeCU(0.3f);
}

void CH19_Workshop::updateAcceleratorCatchers() {
    for (const char* catcher : {"cr_closed_cap", "cr_big_btn_lighted"}) setEnabled(cu(catcher), accelerator == eCellAccState::Shut);
    for (const char* catcher : {"cr_cell_accelerator", "cr_petri_dish"}) setEnabled(cu(catcher), accelerator == eCellAccState::Open);
}

void CH19_Workshop::runAcceleratorStep(eCellAccState next, Name track) {
    accelerator.set(next);
    updateAcceleratorCatchers();
    play(cu("anim_petri_dish"), track).locked().then([this] {
        completeHints();
        updateSceneStaticState();
        updateCUCellAcceleratorState();
    });
}

void CH19_Workshop::onSpineAnimTrackEvent(Name node, Name track, Name event) {
    if (node != "anim_cap" || track != "action_2" || event != "steam") return;
    if (auto* steam = nodeOf<BMagicParticle>(cu("anim_clipper_2/ptcl_steam"))) steam->play();
}

// --- Taps and drags

void CH19_Workshop::onCloseupCatcherClickUp(Name, Name catcher) {
    if (catcher == "cr_rash_sample_cap_bot") {
        vialOpen.set();
        runSampleStep("anim_bottle", "action_1");
    } else if (catcher == "cr_rash_sample_petri_cl") {
        lidOpen.set();
        sample.set(eSampleState::Open);
        runSampleStep("anim_cup", "action_1");
    } else if (catcher == "cr_big_btn_lighted") {
        play(cu("anim_clipper/anim_cap"), "action_2").locked();
        runAcceleratorStep(eCellAccState::Open, "action_2");
    } else if (catcher == "cr_petri_dish") {
        receive("CULTIVATED_CELLS");
        disable("cr_cu_cell_accelerator");
        runAcceleratorStep(eCellAccState::Emptied, "action_3");
    }
}

void CH19_Workshop::onCloseupCatcherClickDown(Name, GameCloseup*, QVCatcherNode* catcher, Touch* touch, Event*) {
    const bool isVial = catcher->checkCatcherName("cr_rash_sample_bottle");
    if (!isDraggerEmpty() || !(isVial || catcher->checkCatcherName("cr_stick_st1"))) return;
    Node* carried = shown(cu(isVial ? "bottle_drag" : "stick_drag"));
    if (!carried) return;
    hide(cu(isVial ? "anim_bottle" : "stick_st1"));
    playSound(isVial ? "VIAL_UP" : "SWAB_UP");
    constexpr auto tracking = eDragTrackingType::NODE_ANCHOR_OR_TOUCH;
    if (sample == eSampleState::Shut) return startMultipleDestDragger(touch->location, carried, catcher, {}, {"DRAG_DEST_POLY"}, tracking);
    startDragNodeByDragger(touch->location, carried, catcher, "DRAG_DEST_POLY", tracking);
}

void CH19_Workshop::onDraggerSuccessDragNodeToDest(Node* node) { node->getName() == "bottle_drag" ? pourVial() : applySwab(); }

void CH19_Workshop::onMultipleDraggerFakedDrag(Node*, Name) { showIdleBBT("BB_19_22"); }

void CH19_Workshop::onDraggerFailDragNodeToDest(Node* node) {
    if (node->getName() == "stick_drag" && isWritten("BB_19_SWABBED")) showIdleBBT("BB_19_SWABBED");
}

void CH19_Workshop::onDraggerReturnDragNodeToOrigin(Node* node) {
    const bool isVial = node->getName() == "bottle_drag";
    hide(node);
    show(cu(isVial ? "anim_bottle" : "stick_st1"));
    playSound(isVial ? "VIAL_BACK" : "SWAB_BACK");
}
