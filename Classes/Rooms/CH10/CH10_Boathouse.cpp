#include "Classes/Rooms/CH10/CH10_Boathouse.h"

#include "Classes/Sessions/GameSession.h"
#include "Classes/Sessions/Scripts/Room.h"

void CH10_Boathouse::onLCLogicOpened() {
    if (once(switchFeeReset)) profile().setCloseupFirstEnterPayed("cu_light_switch", false);
    initCUStateFunc();
    updateCharIdleStates();
    updateSceneStaticState();
    restoreNoneFinishStates();
    sideSceneDependences();
    continueStory();
}

void CH10_Boathouse::updateCharIdleStates() {
    if (between("DLG_CH10_D5@END", "DLG_CH10_D7@END")) return placeHere("CHAR_KAT");
    if (between("QUESTION_GUESTS@CHOICE", "SCUBA_VALVE@TAKEN")) {
        const bool waits = before("DLG_CH10_D8@END") || before("DLG_CH10_D9@END") || between("DLG_CH10_D10@END", "DLG_CH10_D11@END");
        return placeHere("CHAR_KAT", waits ? "State2" : "State1");
    }
    const bool isBedtime = after("BB_10_09@END") || after("DLG_CH10_D15@END");
    if (between("SEARCH_WRECKAGE@CHOICE", "SCUBA_VALVE@TAKEN") || between("SCUBA_VALVE@TAKEN", "DLG_CH10_D16@END") ||
        (between("SCUBA_VALVE@USED", "DLG_CH10_D14@END") && !isBedtime))
        return placeHere("CHAR_KAT", "State2");
    if (isBedtime) sendAway("CHAR_KAT");
}

void CH10_Boathouse::updateSceneStaticState() {
    setShown("baloon_right/valve", after("SCUBA_VALVE@USED"));
    setShown("wreckage", before("FUEL_TANK@TAKEN"));
    setShown("fuel_tank", after("FUEL_TANK@USED"));
    for (const char* lit : {"underwater_light", "luke_light", "button_green"}) setShown(lit, lightOn);
    setShown("luke", !lightOn);
}

void CH10_Boathouse::restoreNoneFinishStates() {
    const bool meansToDive = (after("DLG_CH10_D7@END") && after("SEARCH_WRECKAGE@CHOICE")) || after("DLG_CH10_D10@END");
    const bool lacksValve = meansToDive && before("SCUBA_VALVE@TAKEN");
    const bool awaitsValve = between("SCUBA_VALVE@TAKEN", "SCUBA_VALVE@USED");
    setEnabled("cr_cu_scuba_gear", lacksValve || awaitsValve);
    setEnabled("cr_valve_consumer", awaitsValve);
    if (before("DLG_CH10_D12@END") && once(waterClosed)) closeErrand("UNDERWATER", "cr_underwater_teleport");
    if (after("DLG_CH10_D12@END") && once(waterOpened)) openErrand("UNDERWATER", "cr_underwater_teleport");
    setEnabled("cr_fuel_tank_consumer", between("DLG_CH10_D13@END", "FUEL_TANK@USED"));
    katIsStill.set();
}

void CH10_Boathouse::sideSceneDependences() {
    if (after("MG_BOATHOUSE@END") && once(boardPutAway)) disable("cr_board");
    if (after("UNDERWATER_FIRST_ENTER") && once(suitPutAway)) disable("cr_underwater_teleport");
}

void CH10_Boathouse::updateSceneDynamicState() {
    const bool guestsFirst = after("QUESTION_GUESTS@CHOICE"), wreckFirst = after("SEARCH_WRECKAGE@CHOICE");
    if (between("DLG_CH10_D5@END", "DLG_CH10_D6@END")) return runStoryDialog("DLG_CH10_D6");
    if (between("DLG_CH10_D6@END", "BB_10_02@END")) return showStoryBBT("BB_10_02");
    if (between("MG_BOATHOUSE@END", "DLG_CH10_D7@END")) return runStoryDialog("DLG_CH10_D7");
    if (guestsFirst && between("DLG_CH10_D7@END", "BB_10_50@END")) return showStoryBBT("BB_10_50");
    if (guestsFirst && after("DLG_CH10_D8@END") && between("DLG_CH10_D9@END", "DLG_CH10_D10@END")) return runStoryDialog("DLG_CH10_D10");
    if (fullTankNoticed && before("BB_10_19@END")) return showStoryBBT("BB_10_19");
    if (between("BB_10_19@END", "DLG_CH10_D11@END")) return runStoryDialog("DLG_CH10_D11");
    if (between("SCUBA_VALVE@USED", "BB_10_24@END")) return showStoryBBT("BB_10_24");
    if (between("BB_10_24@END", "DLG_CH10_D16@END")) return runStoryDialog("DLG_CH10_D16");
    if (lightOn && before("DLG_CH10_D12@END")) return runStoryDialog("DLG_CH10_D12");
    if (between("FUEL_TANK@TAKEN", "DLG_CH10_D13@END")) return runStoryDialog("DLG_CH10_D13");
    if (between("FUEL_TANK@USED", "BB_10_03@END")) return showStoryBBT("BB_10_03");
    if (between("BB_10_03@END", "CAMERA@BOATHOUSE_TANK@END")) return runCameraWithTemplate("BOATHOUSE_TANK");
    if (guestsFirst && between("CAMERA@BOATHOUSE_TANK@END", "DLG_CH10_D15@END")) return runStoryDialog("DLG_CH10_D15");
    if (between("DLG_CH10_D15@END", "BB_10_09@END")) return showStoryBBT("BB_10_09");
    if (wreckFirst && between("CAMERA@BOATHOUSE_TANK@END", "DLG_CH10_D14@END")) return runStoryDialog("DLG_CH10_D14");
    if (between("DLG_CH10_D14@END", "BB_10_50@END")) return showStoryBBT("BB_10_50");
}

// --- Kat and taps

void CH10_Boathouse::onQVCharSATouched(Name character, Name) {
    if (character != "CHAR_KAT") return;
    const bool guestsFirst = after("QUESTION_GUESTS@CHOICE");
    if (between("DLG_CH10_D6@END", "MG_BOATHOUSE@END")) return runIdleDialog("DLG_CH10_IDLE_KAT_05");
    if (guestsFirst && (before("DLG_CH10_D8@END") || before("DLG_CH10_D9@END"))) return runIdleDialog("DLG_CH10_IDLE_KAT_06");
    const bool meansToDive = (after("SEARCH_WRECKAGE@CHOICE") && after("DLG_CH10_D7@END")) || (guestsFirst && after("DLG_CH10_D10@END"));
    if (meansToDive && before("DLG_CH10_D11@END")) {
        runIdleDialog("DLG_CH10_IDLE_KAT_07");
        if (katIsStill) katPoints();
        return;
    }
    chat({{between("DLG_CH10_D11@END", "SCUBA_VALVE@TAKEN"), "DLG_CH10_IDLE_KAT_08"},
          {holds("SCUBA_VALVE"), "DLG_CH10_IDLE_KAT_09"},
          {between("SCUBA_VALVE@USED", "DLG_CH10_D12@END"), "DLG_CH10_IDLE_KAT_10"},
          {between("DLG_CH10_D12@END", "UNDERWATER_FIRST_ENTER"), "DLG_CH10_IDLE_KAT_11"},
          {between("UNDERWATER_FIRST_ENTER", "FUEL_TANK@TAKEN"), "DLG_CH10_IDLE_KAT_12"},
          {after("DLG_CH10_D15@END"), "DLG_CH10_IDLE_KAT_14"},
          {after("DLG_CH10_D14@END"), "DLG_CH10_IDLE_KAT_06"},
          {after("DLG_CH10_D13@END"), "DLG_CH10_IDLE_KAT_13"}});
}

void CH10_Boathouse::katPoints() {
    katIsStill.set(false);
    playSound("KAT_SHOWS_TO_SCUBA_GEAR");
    act("CHAR_KAT", "point").then([] { katIsStill.set(); });
}

void CH10_Boathouse::onCatcherClickUp(Name catcher) {
    if (catcher == "cr_board") photoTaken ? teleportToScene("MG_BOATHOUSE") : void(openCloseupFrom("cu_board", "cr_board"));
    if (catcher == "cr_underwater_teleport" && before("UNDERWATER_FIRST_ENTER")) showIdleBBT("BB_10_59");
}

void CH10_Boathouse::onSceneTeleportDisabledClick(QVSceneTeleport*) {
    if (between("DLG_CH10_D6@END", "SCUBA_VALVE@USED")) return showIdleBBT("BB_10_33");
    if (between("SCUBA_VALVE@USED", "BB_10_15@END")) return showIdleBBT("BB_10_14");
}

void CH10_Boathouse::onCameraTemplateFinish(Name photo) {
    if (photo == "BOATHOUSE_TANK") continueStory();
}

// --- Dialogs, texts and leaving

void CH10_Boathouse::onDialogStarts(Name dialog) {
    if (dialog == "DLG_CH10_IDLE_KAT_06") placeHere("CHAR_KAT", "State2");
}

void CH10_Boathouse::onDialogSpeechMarkTriggered(Name, Name mark) {
    if (mark != "KAT_S3") return;
    placeHere("CHAR_KAT", "State3");
    katPoints();
}

void CH10_Boathouse::onDialogCompleted(Name dialog) {
    if (dialog == "DLG_CH10_D6") enable("cr_board");
    if (dialog == "DLG_CH10_D7") after("SEARCH_WRECKAGE@CHOICE") ? enable("cr_cu_scuba_gear") : continueStory();
    if (dialog == "DLG_CH10_D10") enable("cr_cu_scuba_gear");
    if (dialog == "DLG_CH10_D11" || (dialog == "DLG_CH10_IDLE_KAT_06" && before("DLG_CH10_D14@END"))) placeHere("CHAR_KAT");
    if (dialog == "DLG_CH10_D16") enable("cr_cu_light_switch");
    if (dialog == "DLG_CH10_D12") {
        waterOpened.set();
        openErrand("UNDERWATER", "cr_underwater_teleport");
    }
    if (dialog == "DLG_CH10_D13") enable("cr_fuel_tank_consumer");
    if (isOneOf(dialog, {"DLG_CH10_D6", "DLG_CH10_D14", "DLG_CH10_D15"})) continueStory();
}

void CH10_Boathouse::onBlackBarFinish(Name text) {
    if (text == "BB_10_19") fullTankNoticed.set(false);
    if (text == "BB_10_59") diveWhenFree();
    // After the gear's two texts, it is the closing of its close-up that goes on; but the player may have closed it already.
    if (text == "BB_10_03" || (isOneOf(text, {"BB_10_19", "BB_10_24"}) && !isRoomCUOpen())) return continueStory();
    if (text == "BB_10_24" || text == "BB_10_60") closeCU();
}

void CH10_Boathouse::onLeaveCurrentScene(Name) {
    if (after("DLG_CH10_D14@END") || after("DLG_CH10_D15@END")) dismiss("CHAR_KAT", "State2");
}

const SceneLogic<CH10_Boathouse> ch10Boathouse{"BOATHOUSE", {"CH10"}};
