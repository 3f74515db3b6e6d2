// The first-aid box is opened, and four patches are dug out and packed into it.
#include "Classes/Rooms/CH14/CH14_DinningHall.h"

#include "Classes/Sessions/Scripts/Room.h"

void CH14_DinningHall::updateCUBandagesState() {
    if (once(boxSeen)) enable(cu("cr_box"), cu("cr_bbt_all"));
    for (int number = 1; number <= patches; ++number) switchBoxPatchState(number, patchPacked[number - 1] ? PATCH_MOVED : PATCH_AT_START);
    updateCUBandagesVisualState();
    checkCUBandagesPatchesState();
}

void CH14_DinningHall::updateCUBandagesVisualState() {
    if (auto* box = nodeOf<QVCatcherNode>(cu("cr_box")); box && !lidSwipeOff) {
        lidOpen ? box->disableGesture("GE_SWIPE") : box->enableAllGestures();
        lidSwipeOff.set(lidOpen);
    }
    loop(part("anim_box"), numbered("idle_", lidOpen ? boxPatchCount + 2 : 1));
    for (const Cover& cover : covers) {
        loop(part(cover.node), cover.moved ? "idle_2" : "idle_1");
        setSwipeable(cu(cover.catcher), lidOpen && !cover.moved);
    }
}

void CH14_DinningHall::switchBoxPatchState(int number, ePatchState state) {
    if (number == 0) return;
    patchPacked[number - 1].set(state == PATCH_MOVED);
    if (state == PATCH_MOVED) disable(cu(numbered("cr_patch_", number)));
    setShown(cu(numbered("patch_", number, "_drag")), state == PATCH_PICKED_UP);
    for (const char* lying : {"_start", "_start_shadow"}) setShown(cu(numbered("patch_", number, lying)), state == PATCH_AT_START);
    if (number == 3) setSlotShown(part("anim_sac"), "plaster3", state == PATCH_AT_START);
}

void CH14_DinningHall::checkCUBandagesPatchesState() {
    if (!std::ranges::all_of(patchPacked, std::identity()) || !once(boxPacked)) return;
    disable(cu("cr_bbt_box"));
    continueStory();
}

// --- Taps

void CH14_DinningHall::onCloseupCatcherClickUp(Name closeup, Name catcher) {
    if (closeup != "cu_bandages") return;
    if (catcher == "cr_box") lidOpen ? takeBox() : openLid();
    for (const Cover& cover : covers)
        if (catcher == cover.catcher) moveCover(cover);
}

void CH14_DinningHall::openLid() {
    lidOpen.set();
    completeHint(boxHints, "HO_BONDAGE_OPEN");
    enable(cu("cr_patch_1"), cu("cr_bbt_box"));
    disable(cu("cr_bbt_all"));
    playSound("CU_BAND_LID_OPEN");
    play(part("anim_box"), "action_1").locked().then([this] { updateCUBandagesVisualState(); });
    continueStory();
}

void CH14_DinningHall::moveCover(const Cover& cover) {
    cover.moved.set();
    completeHint(boxHints, cover.hint);
    disable(cu(cover.catcher));
    enable(cu(cover.frees));
    playSound(cover.sound);
    play(part(cover.node), "action_1").locked().then([this] { updateCUBandagesVisualState(); });
}

void CH14_DinningHall::takeBox() {
    if (!boxPacked || !once(boxTaken)) return;
    disable("cr_cu_bandages");
    receive("BANDAGES");
    completeHint(boxHints, "HO_BONDAGE_CLOSE");
    playSound("CU_BAND_TAKE_BOX");
    act(cu("anim_clipper"), "pick").locked().then([this] { closeCU(0.3f); });
}

// --- The patches

void CH14_DinningHall::pickUpForBox(QVCatcherNode& catcher, const Vec2& finger) {
    const int number = numberIn(catcher.getName());
    Node* patch = catcher.getName().starts_with("cr_patch_") ? nodeOf(cu(numbered("patch_", number, "_drag"))) : nullptr;
    if (!patch) return;
    switchBoxPatchState(number, PATCH_PICKED_UP);
    startDragNodeByDragger(finger, patch, &catcher, "DRAG_DEST_POLY", eDragTrackingType::NODE_ANCHOR_OR_TOUCH);
    playSound(numbered("CU_BAND_UP_PATCH_", number));
}

void CH14_DinningHall::packPatch(int number) {
    boxPatchCount.set(boxPatchCount + 1);
    switchBoxPatchState(number, PATCH_MOVED);
    completeHint(boxHints, numbered("HO_BONDAGE", number));
    playSound(numbered("CU_BAND_PUT_PATCH_", boxPatchCount));
    play(part("anim_box"), numbered("action_", boxPatchCount + 1)).locked().then([this] {
        updateCUBandagesVisualState();
        checkCUBandagesPatchesState();
    });
}
