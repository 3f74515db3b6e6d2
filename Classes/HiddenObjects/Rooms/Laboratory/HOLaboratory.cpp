#include "Classes/HiddenObjects/Rooms/Laboratory/HOLaboratory.h"

void HOLaboratory::onRoomOpened() {
    initInteractiveStates();

    add(bananaBox, cell, locker, fridge, archive);
    add(Drag{.catcher = "cr_scalpel_drag", .part = "scalpel_banan", .carried = "scalpel_banan_move", .opens = &bananaBox, .remark = "cr_banana_bbt",
             .liftSound = "SCALPEL_UP", .backSound = "SCALPEL_BACK"},
        Drag{.catcher = "cr_spray_drag", .part = "sprayer", .carried = "sprayer_move", .opens = &fridge, .liftSound = "SPRAY_UP",
             .backSound = "SPRAY_BACK", .onDrop = [this] { sprayerUsed.set(); }},
        Drag{.catcher = "cr_card_drag", .part = "card", .carried = "card_move", .liftSound = "KEY_CARD_UP", .backSound = "KEY_CARD_BACK",
             .onLift = [this] { setCard(Card::Carried); }, .onBack = [this] { setCard(Card::Lying); },
             .onDrop = [this] {
                 setCard(Card::Used);
                 move(cell, true);
             }});
    for (int number = 1; const Lid& photo : xRay) {
        const std::string name = "xray" + std::to_string(number++);
        add(photo, Drag{.catcher = "cr_" + name + "_drag", .part = name, .opens = &photo, .price = Price::Multiple, .liftSound = "XRAY_UP",
                        .backSound = "XRAY_BACK"});
    }
    addDouble("spring_balance", "anim_door", {"patch_closed", "patch_open", "holder_closed_m30", "holder_open_m30", "spring_balance_closed",
                                              "spring_balance_open", "shadow_holder_closed_m30", "shadow_spring_balance_closed"});
    hide("sprayer_use");
    setCard(card);
    addBurner();
    addCloseupProps();
}

void HOLaboratory::initInteractiveStates() {
    // The game may have ended with one in the player's hand.
    if (balloon == Balloon::Carried) balloon.set(Balloon::InBox);
    if (card == Card::Carried) card.set(Card::Lying);
    const int number = templateNumber();
    if (number == 2 && once(Flag{"TPL_2_FIRST_ENTER"})) archive.saved.set(false);
    if (number > 1) {
        leaveOpen(bananaBox, cd);
        windows_[0].closed.set();
        windows_[1].closed.set();
    }
    if (number > 2) {
        leaveOpen(gasBox, fridge);
        balloon.set(Balloon::Fixed);
        sprayerUsed.set();
        windows_[2].closed.set();
    }
    if (number > 2 || (burner.saved == Burner::Burning && flask.saved == Flask::OnBurner)) {
        burner.saved.set(Burner::NoGas);
        flask.saved.set(Flask::Boiled);
    }
    if (number > 3) {
        leaveOpen(container, cell);
        card.set(Card::Used);
    }
}

HORoom::Lid HOLaboratory::xRayPhoto(const char* flag, int number) {
    return {.saved = numbered(flag, 3), .skeletons = {"anim_xray" + std::to_string(number)}, .tracks = {.opening = "action_1"},
            .works = [this] { return isTemplateHO("genies_skeleton"); }, .show = [this] { showXRay(); }};
}

void HOLaboratory::showXRay() {
    const bool isWhole = std::ranges::all_of(xRay, [this](const Lid& photo) { return isOpen(photo); });
    setGatherable({"genies_skeleton"}, isWhole);
    setTouchable("cr_lamp_for_xray_photos_bbt", isTemplateHO("genies_skeleton") && !isWhole);
    if (!isHOTaken("genies_skeleton")) return hide("genies_skeleton");
    hide("genies_skeleton1");
    for (const Lid& photo : xRay) hide(photo.skeletons.front());
}

void HOLaboratory::setCard(Card state) {
    card.set(state);
    const bool isNeeded = isTemplateHO("glowing_liquid") && state != Card::Used;
    setShown("card", isNeeded && state == Card::Lying);
    setShown("card_move", state == Card::Carried);
    setTouchable("cr_card_drag", isNeeded);
    setTouchable("cr_cell_bbt", isNeeded && !cell.saved);
}

void HOLaboratory::onTap(Name catcher) {
    if (catcher == "cr_gas_fire") turnGas();
    if (catcher == "cr_fire_bbt") remarkOnBurner();
    if (catcher == "cr_left" || catcher == "cr_right") browse(catcher == "cr_right" ? 1 : -1);
    for (sWindow& window : windows_)
        if (catcher == catcherOf(window.node) && pay(Price::Multiple)) closeWindow(window);
}

void HOLaboratory::onFound(Name object) {
    if (object == "crutch") update(locker);
    if (object == "genies_skeleton") showXRay();
    if (object == "syringe") showContainer();
    if (object == "boiled_water") {
        stopSound("WATER_BOIL");
        hide("anim_flask");
        putOutFlame();
    }
}

HORoom::HintRules HOLaboratory::sceneHints() {
    const bool wantsWater = isHOCanBeTaken("boiled_water") && flask.saved != Flask::Boiled, wantsFridge = isCUEnabled("cu_analysis") && !fridge.saved;
    HintRules rules{{isCUEnabled("cu_archive"), {archive.opener}},
                    {isHOCanBeTaken("banana"), {"cr_scalpel_drag", "cr_banana_bbt"}, "OPEN_BOX_WITH_BANANA"},
                    {wantsWater, {gasBox.opener}, "OPEN_BOX_WITH_BALONS"},
                    {wantsWater, {"cr_balon_drag", "cr_gas_fire"}, "MOVE_BALON_TO_BURNER"},
                    {wantsWater && isAt(burner, Burner::Burning), {"cr_water_drag", "cr_fire_bbt"}, "MOVE_WATER_TO_BURNER"},
                    {wantsWater && isAt(burner, Burner::Cold), {"cr_gas_fire_2"}, "OPEN_GAS_VENT", HintRule::MarksPlace},
                    {wantsFridge, {"cr_spray_drag", "cr_right_door_bbt"}, "CLEAN_FRIDGE_DOOR"},
                    {wantsFridge, {locker.opener}, "OPEN_SMALL_LOCKER"},
                    {wantsFridge, {"cr_analysis_door_open"}, "OPEN_FRIDGE_DOOR"},
                    {isAnyLeft({"pulse_oximeter", "tablet", "spring_balance"}), {archive.closer}, "CLOSE_LARGE_LOCKER"},
                    {true, {"cr_card_drag", "cr_cell_bbt"}, "DRAG_KEYCARD_TO_LIQUID_BOX"}};
    for (int number = 1; const std::string part : {"FIRST", "SECOND", "THIRD"})
        rules.push_back({true, {"cr_xray" + std::to_string(number++) + "_drag", "cr_lamp_for_xray_photos_bbt"}, "MOVE_XRAY_" + part + "_PART"});
    return rules;
}

const SceneLogic<HOLaboratory> laboratorySearch{"HO_LABORATORY", {"TPL_1", "TPL_2", "TPL_3", "TPL_4"}};
