#include "Classes/HiddenObjects/Rooms/Gothic/HOGothicRoom.h"

#include "Classes/Nodes/QVCatcherNode.h"
#include "Classes/SceneTools/SessionFreezer.h"
#include "Classes/Sessions/GameSession.h"

namespace {

const BValue* memberOf(const BValue* map, const std::string& key) {
    return map && map->isStringMap() && map->getValueMap().contains(key) ? &map->getValueMap().at(key) : nullptr;
}

} // namespace

void HOGothicRoom::onRoomOpened() {
    if (once(seeded)) readHOParams();
    initStates();

    add(leftSide, rightSide, leftCentre, rightCentre, mirror, dollHouse, giftBox);
    add(Drag{.catcher = "cr_giftbox_dragger", .part = "gift_box_bow", .opens = &giftBox, .liftSound = "RIBBON_UP", .backSound = "RIBBON_BACK",
             .canDrop = [this] { return isOpen(rightCentre); },
             .onBack = [this] {
                 if (isShut(rightCentre)) showIdleBBT("BB_HO_21_06");
             }});

    for (const char* object : {"black_rose_3", "crescent", "pomegranate", "skeleton", "wolf", "gargoyle"}) addDouble(object, "anim_c_door_left", {object});
    for (const char* object : {"bridal_veil", "dove", "phoenix"}) addDouble(object, "anim_c_door_right", {object});
    addDouble("heart", "anim_c_door_left", {"heart_2"});
    addDouble("heart", "anim_c_door_right", {"heart_1"});
    addDouble("black_rose_4", "black_rose_4_patch");
    addDouble("gift_box", "gift_box_box");
    setShown("anim_door_r_p", isMemory_);
    addCloseupProps();
}

// The scene's data may say, for each template, what stands open at first.
void HOGothicRoom::readHOParams() {
    const sHiddenInfo* info = getHiddenInfo();
    const auto param = [&](const char* key) { return memberOf(memberOf(info ? &info->additionalInfo : nullptr, key), getTemplateID()); };
    const auto row = [&](const char* key, size_t least) {
        const BValue* value = param(key);
        return value && value->checkType(BValue::VECTOR) && value->getValueVector().size() >= least ? &value->getValueVector() : nullptr;
    };

    const std::pair<const char*, std::vector<const Lid*>> groups[]{{"central_doors_st", {&leftCentre, &rightCentre}},
                                                                   {"jalousie_st", {&lowerBlind, &upperBlind}},
                                                                   {"shelf_st", {&leftDrawer, &centreDrawer, &rightDrawer, &bottomDrawer}}};
    for (const auto& [key, lids] : groups)
        if (const BValue::Vector* states = row(key, lids.size()))
            for (size_t i = 0; i < lids.size(); ++i) lids[i]->saved.set((*states)[i].getBool());
    for (const auto& [key, lid] : {std::pair("curtain_st", &curtain), std::pair("witch_wardrobe_st", &closet)})
        if (const BValue* state = param(key); state && state->checkType(BValue::BOOL)) lid->saved.set(state->getBool());
    if (const BValue::Vector* shifted = row("hangers_st", 2))
        hangers.saved.set((*shifted)[0].getBool() ? Hangers::BothShifted : (*shifted)[1].getBool() ? Hangers::OneShifted : Hangers::Home);
}

void HOGothicRoom::initStates() {
    isMemory_ = getTemplateID() == "MEM_DIRUZO";
    const int number = templateNumber();
    // What stands open in a template isn't saved as opened: others may share the saved values, and ask for it.
    const auto standOpen = [this](auto&... saved) { ((saved.name = perTemplate(std::string(saved.name) + "_"), saved.initially = true), ...); };
    if (number != 1 && !isMemory_) standOpen(leftSide.saved, rightSide.saved);
    if (number > 1 || isMemory_) standOpen(bagOpened, jacket.saved);
    if (number > 2 || isMemory_) standOpen(mirror.saved);
    if (number > 2) standOpen(dollHouse.saved);
    if (number == 4) standOpen(giftBox.saved);
    isDollHouseCovered_ = isMemory_ || (number < 2 && !dollHouse.saved);
    if (bagOpened) useOpenBagTracks();
}

bool HOGothicRoom::isMet(const Needs& needs) const {
    return std::ranges::all_of(needs, [this](const Need& need) { return need.open ? isOpen(*need.lid) : isShut(*need.lid); });
}

void HOGothicRoom::showWardrobe() {
    for (const Place& place : compartments) setGatherable(place.objects, isMet(place.needs));
    if (checkCUName("cu_jewelry_shelf")) showDrawers(); // they hide the mandrake too
    setGatherable({"crescent"}, isOpen(leftCentre) && bagOpened && !bagMoves_);
    setGatherable({"black_rose_4"}, isOpen(rightCentre) && isOpen(mirror));

    const bool isOneHalfOfHeartAway = (isOpen(leftCentre) && isShut(rightCentre)) || (isShut(leftCentre) && isOpen(rightCentre));
    const std::pair<const char*, bool> catchers[]{{"cr_left_side_door", isShut(leftSide) && isShut(leftCentre)},
                                                  {"cr_right_side_door", isShut(rightSide) && isShut(rightCentre)},
                                                  {"cr_green_bag", isOpen(leftCentre) && isHOCanBeTaken("crescent") && !bagOpened},
                                                  {"cr_mirror_op", isShut(mirror) && isOpen(rightCentre)},
                                                  {"cr_heart_bbt", isHOCanBeTaken("heart") && isOneHalfOfHeartAway},
                                                  {"cr_cu_wristwatch_manual", isMet(inLeftSide) && isCUEnabled("cu_wristwatch")},
                                                  {"cr_cu_shoes_manual", isOpen(rightCentre) && isCUEnabled("cu_shoes")}};
    for (const auto& [catcher, touchable] : catchers) setTouchable(catcher, touchable);
    setReachable("cu_hangers", isOpen(leftCentre));
    setReachable("cu_jewelry_shelf", isMet(inRightSide));
    showGiftBox();
    showDollHouse();
}

void HOGothicRoom::showGiftBox() {
    const bool isWanted = isHOCanBeTaken("gift_box"), wantsBow = isWanted && !giftBox.saved;
    setShown("anim_bow", isWanted);
    if (isDraggerEmpty()) setShown("gift_box_bow", wantsBow || isTrashHO("gift_box"));
    setTouchable("cr_giftbox_dragger", wantsBow && isMet(inLeftSide));
    setTouchable("cr_giftbox_bbt", wantsBow && isOpen(rightCentre));
    setGatherable({"gift_box"}, isOpen(giftBox) && isOpen(rightCentre) && isOpen(leftSide));
}

void HOGothicRoom::showDollHouse() {
    setShown("dollhouse_cover_cl", isDollHouseCovered_);
    setShown("anim_dollhouse", !isDollHouseCovered_);
    setTouchable("cr_doll_house", !isDollHouseCovered_ && isShut(dollHouse) && isMet(inLeftSide));

    // The open central door leaves less of it to be tapped.
    const bool invites = !isDollHouseCovered_ && isOpen(dollHouse) && isOpen(leftSide) && isCUEnabled("cu_dollhouse");
    setTouchable("cr_cu_dollhouse", invites && isShut(leftCentre));
    setTouchable("cr_cu_dollhouse_manual", invites && isOpen(leftCentre));
}

// The bag hangs on the left central door, whose skeleton draws it.
void HOGothicRoom::openGreenBag() {
    bagOpened.set();
    bagMoves_ = true;
    useOpenBagTracks();
    showWardrobe();
    play("anim_c_door_left", "bag_action").locked().then([this] {
        bagMoves_ = false;
        update(leftCentre);
    });
}

void HOGothicRoom::useOpenBagTracks() {
    leftCentre.tracks = {.opening = "action_3_bag_opened", .open = "idle_3_bag_opened", .closing = "action_4_bag_opened"};
}

// --- Touches

// The doors are worked so often that this must not count as tapping at random.
void HOGothicRoom::forgiveDoorTouch(const QVCatcherNode* catcher, Event* event) {
    SessionFreezer* freezer = getSession() ? getSession()->getSessionFreezer() : nullptr;
    if (!freezer || !catcher || catcher->getName().find("_door") == std::string::npos) return;
    freezer->clearMissclickingCount();
    if (event) event->stop();
}

void HOGothicRoom::onCatcherClickUp(QVCatcherNode* catcher, Touch* touch, Event* event) {
    HORoom::onCatcherClickUp(catcher, touch, event);
    forgiveDoorTouch(catcher, event);
}

void HOGothicRoom::onCatcherGestureCompleted(QVCatcherNode* catcher, eQVCatcherType type, Name gesture, Touch* touch, Event* event) {
    HORoom::onCatcherGestureCompleted(catcher, type, gesture, touch, event);
    forgiveDoorTouch(catcher, event);
}

void HOGothicRoom::onTap(Name catcher) {
    for (const std::string closeup : {"cu_dollhouse", "cu_wristwatch", "cu_shoes"})
        if (catcher == catcherOf(closeup) + "_manual") openCloseup(closeup, calculateCatcherStartPos(catcher));
    if (catcher == "cr_green_bag" && pay(Price::Interaction)) openGreenBag();
    if (catcher == "cr_medallion" && pay(Price::Interaction)) openMedallion();
    if (catcher == "cr_hanger_right" || catcher == "cr_hanger_left") shiftHangers(catcher == "cr_hanger_right");
    if (catcher == "cr_witch_bbt" && countWitchPieces() < 3) showIdleBBT(countWitchPieces() == 0 ? "BB_HO_21_03" : "BB_HO_21_04");
}

void HOGothicRoom::onFound(Name object) {
    if (object == "witch") takeWitch();
    showWardrobe();
}

void HOGothicRoom::onAllHiddenObjectsTaken() {
    seeded.set(false);
    mirrorTurned.set(false);
}

const SceneLogic<HOGothicRoom> gothicSuiteSearch{"HO_GOTHIC_SUITE", {"MEM_DIRUZO", "TPL_1", "TPL_2", "TPL_3", "TPL_4"}};
