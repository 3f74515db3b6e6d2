/*
 * Sets up the desk when the room opens and answers its taps, finds, close-ups and hints. Lids and
 * drags are registered in onRoomOpened, after the saved states have been adjusted, and the lids'
 * show callbacks lead back to methods such as showDocument and showPhoto. Taps and close-up events
 * that concern the lock, the clock or the chart are passed on to their own methods. onFound
 * prepares the scene for an object that has just been found.
 */
#include "Classes/HiddenObjects/Rooms/Study/HOStudy.h"

#include "Classes/Hints/HintBoards.h"
#include "Classes/SceneTools/SceneHelper.h"
#include "Classes/Sessions/GameCloseup.h"

namespace {

constexpr Flag scalesTipped{"WEIGHTS_UNBALANCED"}, jewelBoxEmptied{"HEART_SHAPED_BOX_INACTIVE"};

} // namespace

void HOStudy::onRoomOpened() {
    // Outside template 1 the stash counts as open from the start, so showLockInScene hides the
    // balls and sceneHints doesn't offer the lock.
    if (templateNumber() != 1) stash.saved.set();
    cigarBox.saved.initially = isAbsent("cuban_cigar");
    setAsideUnlessAskedFor("earrings", jewelBox.saved);
    setAsideUnlessAskedFor("business_card", wallet.saved);
    setAsideUnlessAskedFor("photo_whole", photo.saved);
    // Worked out anew on each opening: the scales are tipped when rune_x1 is not to be seen.
    // onFound doesn't set the flag itself.
    scalesTipped.set(!isToBeSeen("rune_x1"));

    add(stash, cigarBox, drawer, jewelBox, wallet, photo, document);
    add(Drag{.catcher = "cr_stamp_dragger", .part = "stamp_anim_1", .carried = "stamp_anim_2", .opens = &document, .remark = "cr_document_bbt",
             .liftSound = "STAMP_UP", .backSound = "STAMP_DOWN", .interaction = "CONTRACT"},
        Drag{.in = "cu_hidden_stash", .catcher = "cr_photo_dragger", .part = "old_photo_1", .carried = "old_photo_1", .opens = &photo,
             .remark = "cr_photo_bbt", .liftSound = "BICYCLE_UP", .backSound = "BICYCLE_BACK", .interaction = "BICYCLEPHOTO"});
    addRemarks({{"BB_4_HO_04", "HIDDENSTASH"}, {"BB_4_HO_05", "BICYCLEPHOTO"}, {"BB_5_HO_04", "CONTRACT"}, {"BB_4_HO_09", "MAPMAGNIFIER"}});
    for (Name object : drawer.holds) hide(object); // the drawer's skeleton draws them
    showScales(scalesTipped);
    setCUStateFunc("cu_magnetic", [this] { updateCUMagneticLockState(); });
    setCUStateFunc("cu_clock", [this] { updateCUClockState(); });
}

void HOStudy::showDocument() {
    // With no document to take, the stamp stays on its idle_0 track, and its draggable part is
    // shown just when isTrashHO holds.
    if (!isHOCanBeTaken("document")) {
        setShown("stamp_anim_1", isTrashHO("document"));
        return loop("anim_stamp", "idle_0");
    }
    // The imprint flies off with the document.
    Node *imprint = nodeOf("anim_stamp"), *paper = nodeOf("document");
    if (isOpen(document) && imprint && paper) SceneHelper::changeParentNodeWithPositionRecalc(imprint, paper);
}

void HOStudy::showPhoto() {
    if (!checkCUName("cu_hidden_stash")) return;
    // Before the merge the two halves stand for the picture, afterwards photo_whole does, so they
    // are not shown together.
    for (const char* half : {"old_photo_1", "old_photo_2"}) setShown(cu(half), !photo.saved && isToBeSeen("photo_whole"));
    setShown(cu("photo_whole"), photo.saved && isHOCanBeTaken("photo_whole"));
}

void HOStudy::showScales(bool tipped) {
    loop("anim_scales", tipped ? "idle_2" : "idle_1");
    setGatherable({"medal"}, tipped);
}

void HOStudy::onTap(Name catcher) {
    for (int button = 1; button <= MagneticLock::buttonCount; ++button)
        if (catcher == "cr_btn_" + std::to_string(button)) return pressButton(button);
    // arrow1 is reported as 2 and arrow2 as 1; joinMoon reports 3 under the same name.
    if (catcher.starts_with("cr_drag_arrow")) return reportCustomHOInteractionMetric("CLOCKHANDS", catcher.ends_with('1') ? 2 : 1);

    const Node* side = nodeOf("anim_side");
    // A shake already under way is left to finish, so quick taps don't stack actions, remarks and
    // sounds.
    if (catcher != "cr_closed_hidden_stash" || !side || side->getNumberOfRunningActions() > 0) return;
    showIdleBBT("BB_4_HO_04");
    act("anim_side", "shake");
    playSound("DRAWER_MECH_SHAKING");
}

void HOStudy::onHiddenObjectTaken(HiddenObject* object) {
    HORoom::onHiddenObjectTaken(object);
    if (object && checkCUName("cu_map")) onFoundOnChart(*object);
}

void HOStudy::onFound(Name object) {
    // onRoomOpened hid these nodes in favour of the drawer's skeleton, so the one found has to be
    // shown again.
    if (std::ranges::count(drawer.holds, object) > 0) {
        show(object);
    } else if (object == "rune_x1") {
        runAfter(0.5f, [this] {
            // The medal can be taken from the moment the scales begin to move; showScales then
            // settles them in the tipped loop.
            setGatherable({"medal"}, true);
            play("anim_scales", "action").then([this] { showScales(true); });
        });
    } else if (object == "earrings") {
        jewelBoxEmptied.set();
        disable("cr_heart_close");
    } else if (object == "full_moon") {
        releaseMoon();
    } else if (Node* picture = object == "photo_whole" ? nodeOf(cu(photo.skeletons.front())) : nullptr) {
        // Out of what clips it, before it flies.
        SceneHelper::changeParentNodeWithPositionRecalc(picture, nodeOf(cu("photo_whole")));
    }
}

// --- Close-ups

void HOStudy::onCloseupBeforeOpened(Name name, GameCloseup* closeup) {
    HORoom::onCloseupBeforeOpened(name, closeup);
    if (name == "cu_map" && closeup) prepareChart(*closeup);
}

void HOStudy::onCloseupOpened(Name name, GameCloseup* closeup) {
    HORoom::onCloseupOpened(name, closeup);
    if (name != "cu_map") return;
    introduceLoupe();
    updateCUMapBBTCatchers();
}

void HOStudy::onCloseupClosed(Name name, GameCloseup* closeup) {
    HORoom::onCloseupClosed(name, closeup);
    // solveLock stored the state while the close-up was still up, so the stash is moved here, once
    // the scene is in view.
    if (name == "cu_magnetic" && stash.saved) move(stash, true);
}

// --- Hints

HORoom::HintRules HOStudy::sceneHints() {
    return {{!stash.saved, {"cr_cu_magnetic", "cr_closed_hidden_stash"}},
            {isAnyLeft(drawer.holds), {"cr_box_open"}, "OPEN_STUDY_DRAWER"},
            {isHOCanBeTaken("business_card"), {"cr_wallet"}, "OPEN_WALLET"},
            {isHOCanBeTaken("earrings"), {"cr_heart_open"}, "OPEN_EARRINGS_BOX"},
            {isHOCanBeTaken("document"), {"cr_stamp_dragger", "cr_document_bbt"}, "DRAG_STUMP_THE_DOCUMENT"},
            {isHOCanBeTaken("cuban_cigar"), {"cr_cig_open"}, "OPEN_STUDY_CIGARETTE_BOX"}};
}

HORoom::HintRules HOStudy::closeupHints(Name closeup) {
    // anyLitButton picks at random, so one hint may name a different button from the next.
    if (closeup == "cu_magnetic") return {{true, {anyLitButton()}}};
    const Strings hands = hintBoards::areShown() ? Strings{"arrow2"} : Strings{"arrow1", "arrow2"};
    return {{closeup == "cu_clock" && isHOCanBeTaken("full_moon") && !isHOGatharable("full_moon"), hands, "COMBINE_CLOCK_ARROWS"},
            {closeup == "cu_hidden_stash" && isHOCanBeTaken("photo_whole"), {"old_photo_1", "old_photo_2"}, "DRAG_PHOTO_PIECE_TO_ANOTHER"}};
}

const SceneLogic<HOStudy> studySearch{"STUDY_HO", {"TPL_1", "TPL_2", "TPL_3", "TPL_4"}};
