// The burner lights once its balloon is fixed. The flask may be put on it before that or after, and boils when both have come to rest.

#include "Classes/HiddenObjects/Rooms/Laboratory/HOLaboratory.h"

void HOLaboratory::addBurner() {
    add(gasBox, burner, flask);
    add(Drag{.catcher = "cr_balon_drag", .part = "gas_balon_start", .carried = "gas_balon_move", .liftSound = "GAS_UP", .backSound = "GAS_BACK",
             .onLift = [this] { setBalloon(Balloon::Carried); }, .onBack = [this] { setBalloon(Balloon::InBox); },
             .onDrop = [this] {
                 setBalloon(Balloon::Fixed);
                 move(burner, Burner::Cold, "action_balon_in");
             }},
        Drag{.catcher = "cr_water_drag", .part = "cold_water_start", .carried = "cold_water_move", .liftSound = "GLASS_UP", .backSound = "GLASS_BACK",
             .onDrop = [this] { placeFlask(); }});
}

void HOLaboratory::setBalloon(Balloon state) {
    balloon.set(state);
    for (const char* node : {"gas_balon_start", "gas_balon_start_patch"}) setShown(node, state == Balloon::InBox && gasBox.saved);
    setShown("gas_balon_move", state == Balloon::Carried);
    if (state != Balloon::Fixed) hide("gas_balon2");
    setTouchable("cr_balon_drag", isTemplateHO("boiled_water") && isOpen(gasBox) && state != Balloon::Fixed);
}

void HOLaboratory::showBurner() {
    showBurnerCatchers();
    if (!isAt(burner, Burner::Burning)) return;
    stopSound("GAS_BURNING");
    playSound("GAS_BURNING");
    if (isAt(flask, Flask::OnBurner)) move(flask, Flask::Boiled, "action_boiling");
}

void HOLaboratory::showFlask() {
    showBurnerCatchers();
    setShown("cold_water_start", flask.saved == Flask::OnShelf);
    setTouchable("cr_water_drag", isTemplateHO("boiled_water") && flask.saved == Flask::OnShelf);
    setGatherable({"boiled_water"}, isAt(flask, Flask::Boiled));
    hide("boiled_water"); // the flask's skeleton draws it
    if (isMoving(&flask) || flask.saved == Flask::OnShelf) return;

    if (std::exchange(boilsOnceFlaskRests_, false) || (flask.saved == Flask::OnBurner && isAt(burner, Burner::Burning))) {
        move(flask, Flask::Boiled, "action_boiling");
    } else if (flask.saved == Flask::OnBurner) {
        if (std::exchange(lightsOnceFlaskRests_, false)) move(burner, Burner::Burning, "action_flame_in");
    } else if (isToBeSeen("boiled_water")) {
        stopSound("WATER_BOIL");
        playSound("WATER_BOIL");
    } else {
        hide("anim_flask");
    }
}

// Where no water is asked for, the burner is a toy.
void HOLaboratory::showBurnerCatchers() {
    if (!isTemplateHO("boiled_water")) return;
    const bool waits = flask.saved != Flask::Boiled && !isMoving(&burner);
    setTouchable("cr_gas_fire", waits && !lightsOnceFlaskRests_);
    setTouchable("cr_fire_bbt", waits);
}

void HOLaboratory::placeFlask() {
    boilsOnceFlaskRests_ = isAt(burner, Burner::Burning);
    if (boilsOnceFlaskRests_) move(flask, Flask::Boiled, "action_flame_on");
    else move(flask, Flask::OnBurner, "action_flame_off");
}

void HOLaboratory::turnGas() {
    stopHint("cr_gas_fire_2");
    if (isMoving(&burner)) return;
    if (burner.saved == Burner::Burning) return putOutFlame();
    if (balloon != Balloon::Fixed) return move(burner, Burner::NoGas, "action_wrong");
    if (!isMoving(&flask)) return move(burner, Burner::Burning, "action_flame_in");
    lightsOnceFlaskRests_ = true;
    showBurnerCatchers();
}

void HOLaboratory::putOutFlame() {
    stopSound("GAS_BURNING");
    move(burner, Burner::Cold, "action_flame_out");
}

void HOLaboratory::remarkOnBurner() {
    if (isAt(flask, Flask::OnBurner)) showIdleBBT("BB_29_HO_11");
    else if (isAt(flask, Flask::OnShelf)) showIdleBBT(isAt(burner, Burner::Burning) ? "BB_29_HO_04" : "BB_29_HO_02");
}

void HOLaboratory::onSpineAnimTrackComplete(Name node, Name track) {
    if (node == "anim_gas" && track == "action_wrong") showIdleBBT(isAt(flask, Flask::OnBurner) ? "BB_29_HO_13" : "BB_29_HO_03");
}
