// Peroxide and patches are put down by Q's leg. The wound is cleaned, and then covered in four places.
#include "Classes/Rooms/CH14/CH14_DinningHall.h"

#include "Classes/Sessions/Scripts/Room.h"

void CH14_DinningHall::updateCUQsLegState() {
    for (int number = 1; number <= patches; ++number) {
        switchLegPatchState(number, patchUsed[number - 1] ? PATCH_MOVED : PATCH_AT_START);
        loop(part(numbered("anim_plaster_", number)), placeCovered[number - 1] ? "idle_2" : "idle_1");
    }
    updateCUQsLegVisualState();
    updateCUQsLegCatchers();
}

void CH14_DinningHall::updateCUQsLegVisualState() {
    loop(part("anim_peroxide"), {{woundCleaned, "idle_3"}, {peroxidePut, "idle_2"}, {true, "idle_1"}});
    loop(part("anim_box"), boxPut ? "idle_2" : "idle_1");
    hide(cu("peroxide_drag"));
}

void CH14_DinningHall::updateCUQsLegCatchers() {
    for (const Thing& target : {Thing("cr_peroxide_consumer"), cu("cr_peroxide_consumer")}) setEnabled(target, before("PEROXIDE@USED"));
    for (const Thing& target : {Thing("cr_bandages_consumer"), cu("cr_bandages_consumer")}) setEnabled(target, before("BANDAGES@USED"));
    setEnabled(cu("cr_bbt"), !isAllAtHand());
    for (const char* catcher : {"cr_leg_bbt", "cr_peroxide_drag"}) setEnabled(cu(catcher), isAllAtHand() && !woundCleaned);
    setEnabled(cu("cr_leg_bbt_2"), woundCleaned);
    // They come out of the box in their order.
    const auto next = 1 + std::ranges::count_if(patchUsed, std::identity());
    for (int number = 1; number <= patches; ++number) setEnabled(cu(numbered("cr_patch_", number)), isAllAtHand() && number == next);
}

void CH14_DinningHall::switchLegPatchState(int number, ePatchState state) {
    if (number == 0) return;
    const std::string name = numbered("patch_", number);
    patchUsed[number - 1].set(state == PATCH_MOVED);
    setShown(cu(name), state == PATCH_PICKED_UP);
    setSlotShown(part("anim_box"), name, state == PATCH_AT_START && after("BANDAGES@USED"));
}

void CH14_DinningHall::checkCUQsLegPatchesState() {
    if (!std::ranges::all_of(placeCovered, std::identity())) return;
    legDressed.set();
    disable("cr_cu_qs_leg");
    getCU() ? showIdleBBT("BB_14_15") : continueStory();
}

// --- The bottle and the box

void CH14_DinningHall::onCloseupInvItemConsumed(Name closeup, Name item) {
    if (closeup != "cu_qs_leg" || (item != "PEROXIDE" && item != "BANDAGES")) return;
    completeHint(legHints, item == "PEROXIDE" ? "QS_PLACE_PEROXIDE" : "QS_PLACE_BONDAGE");
    updateSceneStaticState();
    updateCUQsLegState();
    putThingsDown();
}

// Whatever has been used, here or in the room, and doesn't stand by the leg yet.
void CH14_DinningHall::putThingsDown() {
    if (isAllAtHand() && once(readyTextShown)) showIdleBBT("BB_14_12");
    if (after("BANDAGES@USED") && once(boxPut)) putBoxWithBandages();
    if (after("PEROXIDE@USED") && once(peroxidePut)) putPeroxide();
}

void CH14_DinningHall::putBoxWithBandages() {
    playSound("CU_LEG_BOX_PUT");
    play(part("anim_box"), "action_1").locked().thenLoop("idle_2");
}

void CH14_DinningHall::putPeroxide() {
    playSound("CU_LEG_PEROXIDE_PUT");
    play(part("anim_peroxide"), "action_1").locked();
}

// --- Dragging

void CH14_DinningHall::pickUpForLeg(QVCatcherNode& catcher, const Vec2& finger) {
    constexpr auto tracking = eDragTrackingType::NODE_ANCHOR_OR_TOUCH;
    if (Node* bottle = catcher.checkCatcherName("cr_peroxide_drag") ? shown(cu("peroxide_drag")) : nullptr) {
        loop(part("anim_peroxide"), "idle_1");
        playSound("CU_LEG_PEROXIDE_UP");
        return startDragNodeByDragger(finger, bottle, &catcher, "DRAG_DEST_POLY", tracking);
    }
    const int number = numberIn(catcher.getName());
    Node* patch = catcher.getName().starts_with("cr_patch_") ? nodeOf(cu(numbered("patch_", number))) : nullptr;
    if (!patch) return;

    // On a wound that isn't clean, the places only pretend to take it.
    std::vector<std::string> destinations, fakes;
    for (int place = 1; place <= patches; ++place)
        if (!placeCovered[place - 1]) (woundCleaned ? destinations : fakes).push_back(numbered("ANIM_PLASTER_", place));
    switchLegPatchState(number, PATCH_PICKED_UP);
    startMultipleDestDragger(finger, patch, &catcher, destinations, fakes, tracking);
    playSound("CU_LEG_PATCH_UP");
}

void CH14_DinningHall::cleanWound() {
    woundCleaned.set();
    completeHint(legHints, "QS_USE_PEROXIDE");
    hide(cu("peroxide_drag"));
    playSound("CU_LEG_PEROXIDE_USE");
    play(part("anim_peroxide"), "action_2").locked().then([this] {
        updateCUQsLegVisualState();
        updateCUQsLegCatchers();
        updateSceneStaticState();
    });
}

void CH14_DinningHall::onMultipleDraggerSuccessDragNodeToDestPoly(Node* node, Name polygon) {
    const int place = numberIn(polygon);
    if (place == 0) return;
    switchLegPatchState(numberIn(node->getName()), PATCH_MOVED);
    placeCovered[place - 1].set();
    completeHint(legHints, numbered("QS_USE_BANDAGES", place));
    playSound(numbered("CU_LEG_PATCH_USE", place));
    play(part(numbered("anim_plaster_", place)), "action_1").locked().thenLoop("idle_2").then([this] {
        updateCUQsLegVisualState();
        updateCUQsLegCatchers();
        checkCUQsLegPatchesState();
    });
}

void CH14_DinningHall::onMultipleDraggerFakedDrag(Node* node, Name) {
    switchLegPatchState(numberIn(node->getName()), PATCH_AT_START);
    showIdleBBT("BB_14_16");
}
