/*
 * The room's main scene, where a gate in front of a fireplace decides what can be done with the
 * lever, shovel, kettle and letter. onRoomOpened() sets the starting states, then registers the
 * steps, drags and pills. Taps and drops move a step or set a flag, and the show methods work out
 * from those states what is visible, touchable and gatherable. The hints read the same states, so
 * a change to one condition usually concerns its show method and its hint.
 */
#include "Classes/HiddenObjects/Rooms/CastleSuite/HOCastleSuite.h"

#include "engine/scene/Node.h"

namespace {

constexpr Flag leverFitted{"LEVER_ARM_GATHERED"}, letterHeated{"SECRET_LETTER_GATHERED"};
const std::string atCandle = "anim_letter_candle", atFire = "anim_letter_fire";

} // namespace

void HOCastleSuite::onRoomOpened() {
    // The template decides where a step starts: helmet and sword box start as done except in
    // template 1, the gate starts up except in template 2, and the stash starts open in template 4
    // alone.
    helmet.saved.initially = swordBox.saved.initially = templateNumber() != 1;
    gate.saved = {perTemplate("CASTLE_GATE_OPENED_"), templateNumber() != 2};
    // Steps that serve only an absent object start as done, so that nothing asks the player for
    // them.
    coals.saved.initially = iron.saved.initially = isAbsent("hot_iron");
    water.saved.initially = isAbsent("boiling_kettle");
    stash.saved.initially = templateNumber() == 4;
    setAsideForDecoy("hot_iron", coals.saved, iron.saved);
    setAsideForDecoy("boiling_kettle", water.saved, kettle.saved);
    add(helmet, swordBox, guillotine, gate, coals, iron, water, kettle, stash);
    addDrags();
    addPills();
    whenOpened(stash.in, [this] { scrambleTriangles(); });

    for (Name object : onGate) addDouble(object, "anim_gate", {object});
    addDouble("crystal_ball", "anim_ball");
    addDouble("boiling_kettle", "anim_kettle");
    for (Name skeleton : iron.skeletons) addDouble("hot_iron", skeleton);
    addPatch("brass_knuckles", cu("brass_knuckles_weight"));
    addPatch("bottle_2", cu("bottle_2_patch"));
    // showLetter() ends with showGate(), so the gate needs no call of its own here.
    showLever();
    showLetter();
}

// Drags to the fire depend on the gate: the first shovel and the kettle can be dropped only while
// it is up, and their decoy polygon answers with a remark. The helper lambdas are locals, so the
// drags' own lambdas capture them by value, as they run long after this method has returned.
void HOCastleSuite::addDrags() {
    const auto isGateUp = [this] { return gate.saved.get(); };
    const auto remarkOnGate = [this](Name) { showIdleBBT("BB_14_HO_10"); };
    // The shovel is drawn by slots of anim_iron, which are hidden while the carried node stands in
    // for it and must return on both a drop and a way back.
    const auto showShovel = [this](bool shown) {
        for (const char* slot : {"shovel_1_1", "shovel_1_2", "shovel_1_3", "shovel_shadow", "coal"}) setSlotShown("anim_iron", slot, shown);
    };
    const auto showKettleSlots = [this](bool shown) {
        for (const char* slot : {"kettle_cap_close_1", "kettle_patch", "kettle_cap_open", "kettle_cap_close_2", "kettle_water", "kettle_1", "kettle_1_shadow"})
            setSlotShown("anim_kettle", slot, shown);
    };
    // This drag names no step to open, so its drop starts the kettle's move itself, after the
    // slots lifted out of the skeleton are visible again.
    const auto putKettleOn = [this, showKettleSlots] {
        showKettleSlots(true);
        move(kettle, true, "action_2");
    };

    add(Drag{.catcher = "cr_lever_arm_dragger", .part = "lever_arm_st1", .carried = "lever_arm_drag", .liftSound = "HANDLE_UP",
             .backSound = "HANDLE_BACK", .onDrop = [this] { fitLever(); }},
        Drag{.catcher = "cr_shovel_1_dragger", .part = "shovel_1", .opens = &coals, .decoys = {"DRAG_DEST_POLY"}, .liftSound = "SHOVEL_UP",
             .backSound = "SHOVEL_BACK", .canDrop = isGateUp, .onDecoy = remarkOnGate},
        Drag{.catcher = "cr_shovel_2_dragger", .carried = "shovel_2_drag", .opens = &iron, .liftSound = "SHOVEL_UP", .backSound = "SHOVEL_BACK",
             .onLift = [=] { showShovel(false); }, .onBack = [=] { showShovel(true); }, .onDrop = [=] { showShovel(true); }},
        Drag{.catcher = "cr_jug_dragger", .part = "jug", .opens = &water, .remark = "cr_kettle_empty_bbt", .liftSound = "JUG_UP", .backSound = "JUG_BACK"},
        Drag{.catcher = "cr_kettle_dragger", .carried = "kettle_drag", .decoys = {"DRAG_DEST_POLY"}, .liftSound = "KETTLE_UP", .backSound = "KETTLE_BACK",
             .canDrop = isGateUp, .onLift = [=] { showKettleSlots(false); }, .onBack = [=] { showKettleSlots(true); }, .onDrop = putKettleOn,
             .onDecoy = remarkOnGate});

    // With the gate down, only the candle is left for the letter.
    Drag letter{.catcher = "cr_letter_dragger", .part = "secret_letter_st1", .carried = "secret_letter_drag", .to = {"CANDLE", "FIREPLACE"},
                .liftSound = "LETTER_UP", .backSound = "LETTER_BACK", .canLift = isGateUp,
                .onDropAt = [this](Name polygon) { heatLetter(polygon); }, .onDecoy = remarkOnGate};
    add(letter);
    // A second drag on the same catcher, without a lift condition, covers the gate being down. The
    // fireplace turns from a target into a decoy that gives the remark.
    letter.to = {"CANDLE"};
    letter.decoys = {"FIREPLACE"};
    letter.canLift = nullptr;
    add(letter);
}

void HOCastleSuite::onTap(Name catcher) {
    if (catcher == "cr_fireplace") {
        showIdleBBT("BB_14_HO_04");
        // The target is the state the gate already has, so it plays the failed attempt and stays
        // where it is.
        move(gate, gate.saved.get(), "action_wrong");
    } else if (catcher == "cr_lever_arm_hole") {
        showIdleBBT("BB_14_HO_03");
    } else if (catcher == "cr_castle_gate_opened") {
        if (!hasLever()) showIdleBBT("BB_14_HO_03");
        else if (isShovelInFire()) showIdleBBT("BB_14_HO_07");
        else moveGate(false);
    } else if (catcher == "cr_castle_gate_closed") {
        moveGate(true);
    }
}

void HOCastleSuite::onFound(Name object) {
    // Once the kettle can no longer be taken, showKettle() finds that it does not boil and ends
    // smoke and sound.
    if (object == "boiling_kettle") showKettle();
    else if (object == "lime_half") setSlotShown("anim_guillotine", "lime_2", false);
}

// Until it comes down, a whole lime lies under it.
void HOCastleSuite::showGuillotine() {
    if (isToBeSeen("lime_half")) hide("lime_half");
    if (isOpen(guillotine)) setSlotShown("anim_guillotine", "lime_2", isHOCanBeTaken("lime_half"));
}

// --- The gate

bool HOCastleSuite::hasLever() const { return leverFitted || !isHOCanBeTaken("crown"); }

void HOCastleSuite::showLever() {
    setShown("lever_arm_st1", !hasLever());
    for (const char* catcher : {"cr_lever_arm_dragger", "cr_lever_arm_hole", "cr_fireplace"}) setTouchable(catcher, !hasLever());
}

void HOCastleSuite::fitLever() {
    // Set first, because showLever() reads it to hide the loose lever and turn off its catchers.
    // The move then brings the gate down.
    leverFitted.set();
    showLever();
    move(gate, false, "action_1");
}

void HOCastleSuite::showGate() {
    const bool isUp = isAt(gate, true), isLetterDone = letterHeated || !isToBeSeen("secret_letter");
    // A gate that is up idles differently with and without its lever; the last pair, with its
    // condition true, is the fallback. A moving gate is left alone so that its action is not cut
    // off.
    if (!isMoving(&gate)) loop("anim_gate", {{!isUp, "idle_down"}, {hasLever(), "idle_up"}, {true, "idle_1"}});
    setGatherable(onGate, !gate.saved);
    setGatherable({"boiling_kettle"}, gate.saved && isAt(kettle, true));
    setTouchable("cr_castle_gate_closed", isAt(gate, false) && hasLever());
    // Without a lever, the raised gate takes taps only when the letter is done, and onTap() then
    // gives a remark. While the letter is heated at the fire it takes none, so it cannot be closed
    // on it.
    setTouchable("cr_castle_gate_opened", isUp && (hasLever() || isLetterDone) && letterHeatedBy_ != atFire);
    setTouchable("cr_fireplace_bbt", isUp && !coals.saved && isHOCanBeTaken("hot_iron"));
}

void HOCastleSuite::moveGate(bool open) {
    stopHint("cr_fireplace");
    // With the gate down the shovel cannot be dropped into the fire, so its hint ends as well.
    if (!open) stopHint("cr_shovel_1_dragger");
    move(gate, open, open ? "action_up" : "action_down");
}

// --- What is put into the fire

void HOCastleSuite::showIron() {
    if (isOpen(coals) && isShut(iron))
        for (Name skeleton : iron.skeletons) loop(skeleton, "idle_2");
    if (iron.saved) hide("shovel_2");
    // showGate() sets this catcher too and also demands that the coals are not done, so the order
    // of the two calls does not matter.
    if (coals.saved) setTouchable("cr_fireplace_bbt", false);
    setTouchable("cr_iron_bbt", !iron.saved && isHOCanBeTaken("hot_iron"));
}

void HOCastleSuite::showKettle() {
    const bool isWanted = isHOCanBeTaken("boiling_kettle"), isFull = isOpen(water) && !kettle.saved, boils = isWanted && isAt(kettle, true);
    if (isFull) loop("anim_kettle", "idle_2");
    setTouchable("cr_kettle_dragger", isWanted && isFull);
    if (!isWanted) setTouchable("cr_kettle_bbt", false);
    // showGate() applies the same rule, since moving the gate changes it as well.
    setGatherable({"boiling_kettle"}, boils && gate.saved);
    setShown("anim_smoke_ptcl", boils);
    // This method runs often, so the sound is touched only when the state changes: a second call
    // with boils still true returns here and does not start the loop again.
    if (std::exchange(isKettleHeard_, boils) == boils) return;
    if (boils) playSound("KETTLE_BOIL_LOOP");
    else stopSound("KETTLE_BOIL_LOOP");
}

void HOCastleSuite::onSpineAnimTrackEvent(Name node, Name track, Name event) {
    // The kettle's state changes at the smoke event inside the track that its drop started.
    // Renaming either in the skeleton would break this link.
    if (node == kettle.skeleton && track == "action_2" && event == "smoke") put(kettle, true);
}

void HOCastleSuite::showLetter() {
    // The letter has three stages: not heated; heating, when letterHeatedBy_ names the skeleton at
    // work; and legible, when the flag is set and that name is empty again.
    const bool isWanted = isHOCanBeTaken("secret_letter"), isLegible = letterHeated && letterHeatedBy_.empty();
    setShown("secret_letter_st1", !letterHeated && isToBeSeen("secret_letter"));
    setShown("secret_letter", isLegible && isToBeSeen("secret_letter"));
    for (Name skeleton : {atCandle, atFire}) setShown(skeleton, skeleton == letterHeatedBy_);
    setTouchable("cr_letter_dragger", isWanted && !letterHeated);
    setGatherable({"secret_letter"}, isLegible);
    showGate();
}

void HOCastleSuite::heatLetter(Name polygon) {
    letterHeated.set();
    // Set before showLetter(), which shows the skeleton of this name and hides the other. Any
    // polygon but the candle counts as the fire.
    letterHeatedBy_ = polygon == "CANDLE" ? atCandle : atFire;
    showLetter();
    play(letterHeatedBy_, "action_candle").then([this] {
        Node *letter = nodeOf("secret_letter"), *flame = nodeOf(letterHeatedBy_);
        // The legible letter takes over where the flame's skeleton was, so its move starts from
        // there.
        if (letter && flame && nodeOf("secret_letter_st2")) letter->setPosition(flame->getBoundingBox().center());
        hide(flame);
        act(letter, letterHeatedBy_ == atCandle ? "move_from_candle" : "move_from_fireplace").then([this] {
            // Cleared only now, because the steps before still read it to find the skeleton and to
            // choose the move. showLetter() then makes the letter gatherable and frees the gate.
            letterHeatedBy_.clear();
            playSound("LETTER_BACK");
            showLetter();
        });
    });
}

// --- Hints

// The gate is asked to move only for what is on the list, or it would go up and down for ever.
HORoom::HintRules HOCastleSuite::sceneHints() {
    const bool needsCoals = isHOCanBeTaken("hot_iron") && !coals.saved, needsKettle = isHOCanBeTaken("boiling_kettle");
    // An iron that is still to be found but not listed does not raise the gate, and a listed
    // kettle does so only after the water is in.
    const bool needsFire = (needsCoals && isAnyListed({"hot_iron"})) || (water.saved && isAnyListed({"boiling_kettle"}));
    // Closing the gate is not suggested while the shovel is in the fire, because onTap() refuses
    // it then. The rule for moving the shovel on to the iron applies instead.
    return {{isCUEnabled("cu_knights_hemlet"), {"cr_closed_hemlet"}, "OPEN_HELMET"},
            {isCUEnabled("cu_sword_in_the_box"), {"cr_sword_box"}, "PULL_KNIFE"},
            {!hasLever(), {"cr_lever_arm_dragger", "cr_lever_arm_hole"}, "FIX_LEVER"},
            {isHOCanBeTaken("lime_half"), {"cr_guillotine_raised"}, "LOWER_GUILLOTINE"},
            {isAnyListed(onGate) && !isShovelInFire(), {"cr_castle_gate_opened"}, "CLOSE_PARTITION"},
            {isShovelInFire(), {"cr_shovel_2_dragger", "cr_iron_bbt"}, "MOVE_SHOVEL_TO_IRON"},
            {needsFire, {"cr_castle_gate_closed"}, "OPEN_PARTITION"},
            {needsCoals && gate.saved, {"cr_shovel_1_dragger", "cr_fireplace"}, "MOVE_SHOVEL_TO_FIREPLACE"},
            {needsKettle, {"cr_jug_dragger", "cr_kettle_empty_bbt"}, "MOVE_WATER"},
            {needsKettle && gate.saved, {"cr_kettle_dragger", "cr_fireplace"}, "MOVE_KETTLE"},
            {isHOCanBeTaken("secret_letter"), {"cr_letter_dragger", "cr_candle_hint"}, "MOVE_CANDLE"}};
}

HORoom::HintRules HOCastleSuite::closeupHints(Name closeup) {
    if (closeup == stash.in) return stashHints();
    return closeup == swordBox.leadsTo ? pillHints() : HintRules();
}

// Constructed at program start, without a call from the code above. The template tests in
// onRoomOpened() rely on the numbers of these four.
const SceneLogic<HOCastleSuite> castleSuiteSearch{"HO_CASTLE_SUITE", {"TPL_1", "TPL_2", "TPL_3", "TPL_4"}};
