// Radoz holds the recipe up before the scene, and puts it down when she has read what it asks for: charcoal, and a mortar.

#include "Classes/Locations/Exploration/ZoneHint.h"
#include "Classes/Rooms/CH5/CH5_MasterSuite.h"
#include "Classes/Sessions/Scripts/Room.h"

#include <utility>

// Unpaid, the scene stays locked, and a tap on it tries again.
void CH5_MasterSuite::runHandWithRecipeAnim() {
    if (isHandUp_ || isBeingLeft()) return;
    lockTouches();
    if (!handPaid && !inventory().payForCuLastAction()) return;
    handPaid.set();
    isHandUp_ = true;
    if (hud()) hud()->switchGuiViewToCustomState({MGE_BTN_ENERGY, MGE_BTN_MENU, MGE_BTN_HINT});
    playSound("RADOZ_RECIPE_UP");
    show("hand_with_recipe");
    act("hand_with_recipe", "show").then([this] {
        unlockTouches();
        showIdleBBT("BB_5_32");
        updateHandWithRecipeState();
    });
}

void CH5_MasterSuite::onLockLayerTouched() {
    if (after("DETOX_RECIPE@TAKEN") && !handPaid) runHandWithRecipeAnim();
}

void CH5_MasterSuite::updateHandWithRecipeState() {
    if (before("BB_5_33@END")) act("hand_with_recipe", "attention_charcoal");
    if (before("BB_5_34@END")) act("hand_with_recipe", "attention_mortar");
    enable("cr_charcoal", "cr_mortar", "cr_down_side", "cr_block_layer");
}

void CH5_MasterSuite::hideHandWithRecipe() {
    if (!std::exchange(isHandUp_, false)) return;
    if (hud()) hud()->switchGuiViewFromCustomState();
    disableHandWithRecipeCatchers();
    playSound("RADOZ_RECIPE_DOWN");
    act("hand_with_recipe", "hide").locked().then([this] {
        if (hud()) hud()->unlockGuiElements();
        continueStory();
    });
}

void CH5_MasterSuite::disableHandWithRecipeCatchers() { disable("cr_hide_hand", "cr_block_layer", "cr_down_side", "cr_charcoal", "cr_mortar"); }

// --- Reading

void CH5_MasterSuite::onCatcherClickUp(Name catcher) {
    if (catcher == "cr_charcoal") readSpot("charcoal", "BB_5_33");
    if (catcher == "cr_mortar") readSpot("mortar", "BB_5_34");
    if (catcher == "cr_hide_hand") hideHandWithRecipe();
    if (catcher == "cr_no_energy") runHandWithRecipeAnim();
    if (catcher != "cr_down_side") return;
    if (before("BB_5_35@END")) {
        edgeTappedLast.set(isRecipeRead());
        edgeTappedEarly.set(!isRecipeRead());
    }
    read("BB_5_35");
}

void CH5_MasterSuite::read(Name text) { after(text + "@END") ? showIdleBBT(text) : showStoryBBT(text); }

void CH5_MasterSuite::readSpot(Name spot, Name text) {
    read(text);
    stop("hand_with_recipe", "attention_" + spot);
    act("hand_with_recipe", "stop_" + spot);
}

void CH5_MasterSuite::onRecipeTextFinish(Name text) {
    if (text == "BB_5_35" && edgeTappedLast) hideHandWithRecipe();
    if (!isHandUp_ || !((text == "BB_5_33" && after("BB_5_34@END")) || (text == "BB_5_34" && after("BB_5_33@END")))) return;
    if (edgeTappedEarly) disable("cr_down_side");
    enable("cr_hide_hand");
}

void CH5_MasterSuite::generateHintComponents(Name hint, HintComponents& components) {
    if (hint != "CH05_MEET_ZIVUZ_IN_MS_RECIPE_HINT") return;
    const std::string zone = firstOf({{before("BB_5_33@END"), "hint_charcoal"}, {before("BB_5_34@END"), "hint_mortar"}, {true, "hint_exit_recipe"}});
    components.push_back(heldZoneHint(*getContainer(), "hand_with_recipe", zone));
}
