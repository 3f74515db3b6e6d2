#include "Classes/HiddenObjects/Rooms/Overlook/HOOverlook.h"

#include "Classes/Cutscenes/TranstionCSManager.h"
#include "Classes/Data/HiddenInfo.h"
#include "Classes/Data/ValueFields.h"
#include "Classes/Inventory/InventorySystem.h"

void HOOverlook::onRoomOpened() {
    lightOn.initially = templateNumber() > 1;
    drawer.saved = {perTemplate(drawer.saved.name)};
    shelf = {perTemplate("CURR_SHELF_POS_")};
    if (templateNumber() > 1) vise.saved.set(Vise::Open);
    initHOParams();

    add(drawer, vise);
    // The nail is taken as it comes out, which costs too.
    const auto canPayBoth = [] {
        return InventorySystem::getInstance().checkEnergy(
            {eEnergyOperationType::PAY_FOR_HO_SCENE_COMBINATION, eEnergyOperationType::PAY_FOR_HIDEN_OBJ_TAKEN});
    };
    add(Drag{.catcher = "cr_hammer_dragger", .part = "hammer", .liftSound = "HAMMER_UP", .backSound = "HAMMER_BACK", .dropSound = "HAMMER_USE",
             .canLift = canPayBoth, .onDrop = [this] { pullNail(); }},
        Drag{.catcher = "cr_oil_dragger", .part = "oil", .liftSound = "OIL_UP", .backSound = "OIL_BACK", .dropSound = "OIL_USE",
             .onDrop = [this] { move(vise, Vise::Oiled, "action_2"); }});
    addCloseups();

    hide("nail");
    setShown("anim_hammer", isToBeSeen("nail"));
    loop("anim_hammer", "idle_1");
    showHammer();
    showLight(lightOn);
}

void HOOverlook::initHOParams() {
    if (const BValue& position = getSessionParam("default_shelf_pos"); position.checkType(BValue::INT)) shelf.initially = position.getInt();
    const sHiddenInfo* info = getHiddenInfo();
    if (!info || !info->additionalInfo.checkType(BValue::MAP)) return;
    const BValue::Map& tuning = info->additionalInfo.getValueMap();
    const auto speed = tuning.find("keys_return_speed");
    if (speed == tuning.end()) return;
    keyReturnSpeed_ = numberOf(speed->second, keyReturnSpeed_);
}

// --- The light

void HOOverlook::showLight(bool lit) {
    for (const char* node : {"night", "llight_switch", "llight_switch_patch"}) setShown(node, !lit);
    for (const char* catcher : {"cr_all_bbt", "cr_light_turn_on"}) setTouchable(catcher, !lit);
    for (Name closeup : getCloseupContainerNames()) setReachable(closeup, lit);
    if (!lit) setGatherable(getAllHOObjectsIDs(), false);
}

void HOOverlook::switchLightOn() {
    lightOn.set();
    reportOnce("HO_OVERLOOK_LIGHT_ON");
    playSound("LIGHT_LAMP_ON");
    for (const char* catcher : {"cr_all_bbt", "cr_light_turn_on"}) setTouchable(catcher, false);
    act("llight_switch", "turn_on").locked().then([this] {
        showLight(true);
        // The props take back what they hold; those of a close-up, when that opens.
        setGatherable(getAllHOObjectsIDs(), true);
        update(drawer);
        update(vise);
        showHammer();
    });
}

// --- The hammer and the vise

void HOOverlook::showHammer() {
    setShown("hammer", isToBeSeen("nail") && !isNailPulled_);
    for (const char* catcher : {"cr_hammer_dragger", "cr_nail_bbt"}) setTouchable(catcher, isHOCanBeTaken("nail") && !isNailPulled_);
    setGatherable({"nail"}, isNailPulled_);
}

// Nothing is saved of it but the find.
void HOOverlook::pullNail() {
    isNailPulled_ = true;
    showHammer();
    play("anim_hammer", "action_1").thenLoop("idle_2").then([this] {
        setSlotShown("anim_hammer", "nail", false);
        show("nail");
        takeHOAutomatically("nail");
    });
}

void HOOverlook::showVise() {
    const bool isWanted = isHOCanBeTaken("round_blade_1");
    setShown("oil", vise.saved == Vise::Locked);
    setTouchable("cr_oil_dragger", isWanted && isAt(vise, Vise::Locked));
    setTouchable("cr_vise_2", isWanted && vise.saved != Vise::Open);
    setGatherable({"round_blade_1"}, isAt(vise, Vise::Open));
    if (isAt(vise, Vise::Open)) setSlotShown("anim_vise", "round_blade_1", isWanted);
}

void HOOverlook::tapVise() {
    if (isAt(vise, Vise::Locked)) {
        showIdleBBT("BB_HO_15_03");
        playSound("VISE_LOCKED");
        move(vise, Vise::Locked, "action_1");
    } else if (isAt(vise, Vise::Oiled) && pay(Price::Interaction)) {
        playSound("VISE_UNLOCK");
        move(vise, Vise::Open, "action_3");
    }
}

void HOOverlook::onTap(Name catcher) {
    if (catcher == "cr_light_turn_on" && pay(Price::Interaction)) switchLightOn();
    else if (catcher == "cr_vise_2") tapVise();
    else tapInCloseup(catcher);
}

void HOOverlook::onAllHiddenObjectsTaken() {
    if (templateNumber() == 4 && InventorySystem::getInstance().isEnoughEnergyForCutscene())
        TranstionCSManager::getInstance().addTransitionCS("OVERLOOK", "CH39", "CS_WERE_HERE", TranstionCSManager::TT_MANDATORY);
}

// --- Hints

void HOOverlook::generateHintsDataForInteractiveObjBeforeAutoGenerateHint(Hints& hints) {
    follow({{!lightOn, {"cr_light_turn_on"}, "TURN_LIGHTS_ON"}}, {}, hints);
}

HORoom::HintRules HOOverlook::sceneHints() {
    if (!lightOn) return {};
    return {{isHOCanBeTaken("round_blade_1"), {"cr_oil_dragger", "cr_vise"}, "UNCLENCH_THE_VICE"},
            {vise.saved == Vise::Oiled, {"cr_vise_2"}, "OPEN_VISE"},
            {isAnyLeft(drawer.holds), {"cr_drawer_door_cl"}, "OVERLOOK_DRAWER_OPEN"},
            {isHOCanBeTaken("nail"), {"cr_hammer_dragger", "cr_nail_bbt"}, "GET_NAIL"}};
}

const SceneLogic<HOOverlook> overlookSearch{"HO_OVERLOOK", {"TPL_1", "TPL_2", "TPL_3", "TPL_4"}};
