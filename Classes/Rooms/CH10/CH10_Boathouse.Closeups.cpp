// The board with the old photo, the diving gear, and the switch of the lamp under the water.

#include "Classes/Rooms/CH10/CH10_Boathouse.h"

#include "Classes/Sessions/Scripts/Room.h"

void CH10_Boathouse::initCUStateFunc() {
    setCUStateFunc("cu_board", [this] { updateCUBoardState(); });
    setCUStateFunc("cu_scuba_gear", [this] { updateCUScubaGearState(); });
    setCUStateFunc("cu_light_switch", [this] { updateCULightSwitchState(); });
}

void CH10_Boathouse::updateCUBoardState() {
    setCollectibleGatherable("MOVIE", "TICKET", false);
    setEnabled(cu("cr_photo_1"), before("MG_BOATHOUSE@END"));
    hide(cu("movie_ticket"));
}

void CH10_Boathouse::updateCUScubaGearState() {
    enable(cu("cr_closeup"));
    for (const char* tank : {"cr_whole_balloon", "cr_damaged_balloon"}) setEnabled(cu(tank), before("SCUBA_VALVE@TAKEN"));
    loop(cu("anim_scuba"), after("SCUBA_VALVE@USED") ? "idle_2" : "idle_1");
}

void CH10_Boathouse::updateCULightSwitchState() { lightOn ? show(cu("button_on")) : enable(cu("cr_button")); }

void CH10_Boathouse::onCloseupOpened(Name closeup) {
    if (closeup == "cu_scuba_gear" && between("SCUBA_VALVE@USED", "BB_10_24@END")) continueStory();
}

void CH10_Boathouse::onCloseupClosed(Name closeup) {
    if (closeup == "cu_board" && photoTaken && before("MG_BOATHOUSE@END") && inventory().payForMiniGame("MG_BOATHOUSE")) teleportToScene("MG_BOATHOUSE");
    if (closeup == "cu_light_switch" && lightOn) continueStory();
    if (closeup == "cu_scuba_gear" && (between("BB_10_19@END", "DLG_CH10_D11@END") || between("BB_10_24@END", "DLG_CH10_D16@END"))) continueStory();
}

// --- Taps

void CH10_Boathouse::onCloseupCatcherClickUp(Name closeup, Name catcher) {
    if (closeup == "cu_board" && catcher == "cr_photo_1") takePhoto();
    if (closeup == "cu_light_switch" && catcher == "cr_button") switchLightOn();
    if (closeup == "cu_scuba_gear") lookAtScubaGear(catcher);
}

void CH10_Boathouse::takePhoto() {
    if (!inventory().checkEnergyForMinigame()) return;
    photoTaken.set();
    playSound("CU_TAKE_INV_LIST_BOARD");
    play(cu("anim_photo"), "action1").hudLocked().then([this] { showStoryBBT("BB_10_60"); });
}

void CH10_Boathouse::switchLightOn() {
    report("UNDERWATER_LIGHT_SWITCHED");
    lightOn.set();
    disable("cr_cu_light_switch", cu("cr_button"));
    updateSceneStaticState();
    updateCULightSwitchState();
    playSound("CU_LIGHT_SWITCH");
    closeCU(0.3f);
}

void CH10_Boathouse::lookAtScubaGear(Name catcher) {
    if (catcher == "cr_closeup" && before("SCUBA_VALVE@USED")) showIdleBBT(before("SCUBA_VALVE@TAKEN") ? "BB_10_23" : "BB_10_20");
    if (catcher == "cr_damaged_balloon") showIdleBBT("BB_10_18");
    if (catcher != "cr_whole_balloon") return;
    if (after("BB_10_19@END") || fullTankNoticed) return showIdleBBT("BB_10_19");
    fullTankNoticed.set();
    continueStory();
}

// --- The valve and the fuel tank

void CH10_Boathouse::onInvItemConsumed(Name item) {
    if (item == "SCUBA_VALVE") {
        onValveConsumed();
        openCloseupFrom("cu_scuba_gear");
        attachValve();
    }
    if (item != "FUEL_TANK") return;
    disable("cr_fuel_tank_consumer");
    playSound("FUEL_TANK_ATTACH");
    updateSceneStaticState();
    continueStory();
}

void CH10_Boathouse::onCloseupInvItemConsumed(Name closeup, Name item) {
    if (closeup != "cu_scuba_gear" || item != "SCUBA_VALVE") return;
    continueStory();
    onValveConsumed();
    attachValve();
}

void CH10_Boathouse::onValveConsumed() {
    disable("cr_cu_scuba_gear", "cr_valve_consumer");
    placeHere("CHAR_KAT", "State2");
    updateSceneStaticState();
}

void CH10_Boathouse::attachValve() {
    playSound("CU_ATTACH_SCUBA_VALVE");
    play(cu("anim_scuba"), "action_1").then([this] { updateCUScubaGearState(); });
}
