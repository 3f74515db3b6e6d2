#include "Classes/HiddenObjects/Rooms/Gothic/HOGothicRoom.h"

#include "Classes/Nodes/QVTutorialArrow.h"

namespace {

constexpr int witchTaken = 7, catTrack = 1;
constexpr Saved<int> witchState{"WITCH_STATE"};

} // namespace

void HOGothicRoom::addCloseupProps() {
    whenOpened("cu_dollhouse", [this] { loop(cu("anim_doll"), "idle_1", 0); });
    add(curtain, lowerBlind, upperBlind, closet, dress, broom, hat);
    const struct { const Lid* piece; std::string name, sounds; } pieces[]{{&hat, "hat", "HAT"}, {&broom, "broom", "BROOM"}, {&dress, "jacket", "DRESS"}};
    for (const auto& [piece, name, sounds] : pieces)
        add(Drag{.in = "cu_dollhouse", .catcher = "cr_" + name + "_dragger", .part = name + "1", .opens = piece, .price = Price::Multiple,
                 .liftSound = sounds + "_UP", .backSound = sounds + "_BACK"});

    add(leftDrawer, centreDrawer, rightDrawer, bottomDrawer);
    whenOpened("cu_jewelry_shelf", [this] {
        loopCat();
        hideDrawn(leftDrawer.skeletons.front(), {"dna_sample", "thimble", "usb_cable", "devils_horn"});
        hideDrawn(centreDrawer.skeletons.front(), {"cat", "sewing_thread", "gothic_key"});
        hideDrawn(rightDrawer.skeletons.front(), {"perfume"});
        hideDrawn(bottomDrawer.skeletons.front(), {"sharpener", "black_rose_2", "key_card_replicator"});
    });

    add(hangers, jacket);
    whenOpened("cu_hangers", [this] {
        hideDrawn(hangers.skeleton, {"corset", "fairy", "raven"});
        if (!isTrashHO("diruzo_top")) return;
        for (const char* shadow : {"left_shadow2_m9", "right_shadow2_12"}) setSlotShown(cu("anim_clipper/anim_jacket"), shadow, false);
    });
    addSlots("diruzo_top", cu("anim_clipper/anim_jacket"), {"left_shadow2_m9", "right_shadow2_12"});
}

void HOGothicRoom::onCloseupOpened(Name name, GameCloseup* closeup) {
    HORoom::onCloseupOpened(name, closeup);
    if (name != "cu_hangers") return;
    const std::string swipe = firstOf({{isAt(hangers, Hangers::BothShifted) && jacket.saved, "tutorial_swipe_arrow_l"},
                                       {isAt(hangers, Hangers::Home), "tutorial_swipe_arrow_r"}});
    if (auto* arrow = nodeOf<QVTutorialArrow>(cu(swipe))) arrow->play();
}

// They are children of the skeleton that draws them.
void HOGothicRoom::hideDrawn(Name skeleton, const Strings& objects) {
    for (Name object : objects) hide(cu(skeleton + "/" + object));
}

// --- The doll house

// Each piece has a track index of its own on the doll.
HORoom::Lid HOGothicRoom::witchPiece(const char* flag, Name name, int index) {
    return {.saved = {flag}, .in = "cu_dollhouse", .skeletons = {"anim_doll"},
            .tracks = {.shut = "", .opening = "action_" + name, .open = "idle_" + name, .index = index}, .locks = true,
            .works = [this] { return isHOCanBeTaken("witch"); }, .onMove = [this](bool) { witchIsBeingDressed_ = true; }, .show = [this] { showWitch(); }};
}

void HOGothicRoom::showWitch() {
    const bool isGone = witchState == witchTaken, isDressed = isOpen(hat) && isOpen(broom) && isOpen(dress), isWanted = isHOCanBeTaken("witch");
    setShown("jacket_door1", !closet.saved);
    setShown("witch", !isGone && isDressed);
    setShown("cu_doll", !isGone && !isDressed);
    for (const auto& [piece, node] : {std::pair(&hat, "cu_hat"), std::pair(&broom, "cu_broom"), std::pair(&dress, "cu_jacket")}) {
        setShown(std::string(node) + "1", !isGone && !isDressed && !piece->saved);
        setShown(std::string(node) + "2", !isGone && !isDressed && piece->saved);
    }
    setGatherable({"witch"}, isDressed);
    if (!checkCUName("cu_dollhouse")) return;

    setShown(cu("anim_doll"), !isGone);
    if (!isGone) hide(cu("witch"));
    setTouchable(cu("cr_jacket_dragger"), isWanted && !dress.saved && isOpen(closet));
    setTouchable(cu("cr_witch_bbt"), isWanted && !isDressed);
    if (isDressed && std::exchange(witchIsBeingDressed_, false)) showIdleBBT("BB_HO_21_05");
}

void HOGothicRoom::takeWitch() {
    witchState.set(witchTaken);
    showWitch();
}

// --- The jewellery shelf

HORoom::Lid HOGothicRoom::drawer(const char* flag, Name skeleton, Name catchers, Name hint, Lid::Tracks tracks) {
    return {.saved = {flag}, .in = "cu_jewelry_shelf", .skeletons = {"clip_anim/anim_draver_" + skeleton}, .tracks = std::move(tracks),
            .opener = "cr_shelf_" + catchers + "_op", .closer = "cr_shelf_" + catchers + "_cl", .locks = true, .hint = hint,
            .show = [this] { showDrawers(); }};
}

void HOGothicRoom::showDrawers() {
    for (int number = 1; const Lid* each : {&leftDrawer, &centreDrawer, &rightDrawer, &bottomDrawer})
        setShown("cu_box_" + std::to_string(number++) + "_op", each->saved);
    if (medallionOpened) hide("cu_box_2_op/medallion_cl");
    if (!checkCUName("cu_jewelry_shelf")) return;

    for (const Place& place : drawerPlaces) setGatherable(place.objects, isMet(place.needs));
    if (!medallionOpened || medallionMoves_) setGatherable({"cat"}, false);

    // An open drawer is in the way of others.
    const auto letOpen = [this](const Lid& drawer, Name remark, bool isBlocked) {
        setTouchable(cu(drawer.opener), isShut(drawer) && !isBlocked);
        setTouchable(cu(remark), isBlocked);
    };
    letOpen(centreDrawer, "cr_shelf_center_bbt", isOpen(leftDrawer));
    letOpen(bottomDrawer, "cr_shelf_bot_bbt", isOpen(leftDrawer));
    letOpen(rightDrawer, "cr_shelf_right_bbt", isOpen(leftDrawer) || isOpen(centreDrawer));
    setTouchable(cu("cr_tulip_bbt"), isOpen(centreDrawer) && isOpen(bottomDrawer) && isHOCanBeTaken("black_rose_2"));
    setTouchable(cu("cr_medallion"), isHOCanBeTaken("cat") && !medallionOpened && isMet(inCentreDrawer));
}

void HOGothicRoom::loopCat() { loop(cu(centreDrawer.skeletons.front()), medallionOpened ? "cat_idle_2" : "cat_idle_1", catTrack); }

void HOGothicRoom::openMedallion() {
    medallionOpened.set();
    medallionMoves_ = true;
    showDrawers();
    play(cu(centreDrawer.skeletons.front()), "cat_action_1", catTrack).locked().then([this] {
        medallionMoves_ = false;
        loopCat();
        showDrawers();
    });
}

// --- The hangers

void HOGothicRoom::showHangers() {
    const bool atHome = isAt(hangers, Hangers::Home), halfWay = isAt(hangers, Hangers::OneShifted), atEnd = isAt(hangers, Hangers::BothShifted);
    setGatherable({"fairy"}, atHome);
    setGatherable({"corset", "raven"}, halfWay);
    setGatherable({"black_rose_1", "rapier"}, atEnd);
    setGatherable({"hexagon"}, !isMoving(&hangers));
    setGatherable({"diruzo_top"}, atEnd && isOpen(jacket));
    if (isMoving(&hangers)) return disable(cu("cr_hanger_right"), cu("cr_hanger_left"), cu("cr_jacket"));

    setShown("cu_hanger_1", !atEnd);
    setShown("cu_hanger_2", atEnd);
    setShown("cu_hanger_3", atHome);
    setShown("cu_hanger_4", !atHome);
    if (atEnd) setShown("diruzo_top_patch_2", !jacket.saved);
    setTouchable(cu("cr_hanger_right"), !atEnd);
    setTouchable(cu("cr_hanger_left"), !atHome);
    setTouchable(cu("cr_jacket"), atEnd && !jacket.saved && isHOCanBeTaken("diruzo_top"));
}

void HOGothicRoom::shiftHangers(bool toRight) {
    stopHint(cu(toRight ? "cr_hanger_right" : "cr_hanger_left"));
    if (isAt(hangers, Hangers::OneShifted)) move(hangers, toRight ? Hangers::BothShifted : Hangers::Home, toRight ? "action_3" : "action_2");
    else if (isAt(hangers, toRight ? Hangers::Home : Hangers::BothShifted)) move(hangers, Hangers::OneShifted, toRight ? "action_1" : "action_4");
}
