#include "Classes/Rooms/CH38/CH38_WineCellar.h"

#include "Classes/Rooms/CH38/Takedown.h"
#include "Classes/Sessions/Scripts/Room.h"

namespace {

// Of Q and Zod, the one who doesn't join the hunt.
const char* guardOfTheCellar() { return takedown::withQ() ? "CHAR_ZOD" : "CHAR_Q"; }

} // namespace

void CH38_WineCellar::onLCLogicOpened() {
    setCUStateFunc("cu_panel_ch38", [this] { updateCUPanel(); });
    sideScenesDependencies();
    updateCharsIdleStates();
    restoreNoneFinishStates();
    updatePanelOnScene();
    continueStory();
}

void CH38_WineCellar::sideScenesDependencies() {
    if (after("CS_FRESH_AIR@END") && once(havenShut)) return lockScene("ENTRANCE_HALL");
    if (before("DLG_CH38_D08@END") || !once(placedForNews)) return;
    placeHere("CHAR_ZIVUZ", "State2");
    placeHere({"CHAR_KAT", "CHAR_BIRD", "CHAR_VOVIR", guardOfTheCellar()});
}

void CH38_WineCellar::restoreNoneFinishStates() {
    if (panelCompleted) {
        if (after("DLG_CH38_D01@END")) return;
        shutKitchen();
        enable("cr_entrance_bbt");
        if (after("TT_CH38_01@END") && !placedAfterTimeskip) initCharsAfterTimeskip();
        return;
    }
    if (before("CS_FRESH_AIR@END")) return;
    enable("cr_cu_panel_ch38", "cr_entrance_bbt");
    if (panelOpen && before("ZIVUZ@BLOCK_ID18@END")) {
        shutKitchen();
    } else if (after("ZIVUZ@BLOCK_ID18@END") && !kitchenReopened) {
        reopenKitchen();
    } else if (holds("ELECTRICAL_CABLES") || (panelPowered && before("PANEL_CODE@USED"))) {
        enable("cr_scene_consumer");
        if (wireRemoved) initCatcher("cr_scene_consumer", holds("ELECTRICAL_CABLES") ? "ELECTRICAL_CABLES" : "PANEL_CODE");
    }
    if (removingWire) endPullWire();
}

void CH38_WineCellar::onAnimateSceneAppearanceEnded() {
    LC_WineCellar::onAnimateSceneAppearanceEnded();
    if (after("CS_FRESH_AIR@END")) reportOnce("CH38_ENTER_CELLAR");
}

void CH38_WineCellar::updateSceneDynamicState() {
    if (panelOpen && before("BB_38_01@END")) return showStoryBBT("BB_38_01");
    if (between("BB_38_01@END", "ZIVUZ@BLOCK_ID18@END")) return runAbonentPlayableBlock("ZIVUZ", "BLOCK_ID18");
    if (panelState == ePanelState::Rewired && before("BB_38_07@END")) return showStoryBBT("BB_38_07");
    if (panelCompleted && before("BB_38_08@END")) return showStoryBBT("BB_38_08");
    if (between("BB_38_08@END", "ZIVUZ@BLOCK_ID19@END")) return runAbonentPlayableBlock("ZIVUZ", "BLOCK_ID19");
    if (between("ZIVUZ@BLOCK_ID19@END", "TT_CH38_01@END")) return showTitleCard("TT_CH38_01");
    if (between("TT_CH38_01@END", "DLG_CH38_D01@END")) return runStoryDialog("DLG_CH38_D01");
    if (after("DLG_CH38_D08@END") && !takedown::afterDialog("D09")) return runStoryDialog(takedown::withQ() ? "DLG_CH38_D09A" : "DLG_CH38_D09B");
}

// --- Characters

void CH38_WineCellar::initCharsAfterTimeskip() {
    placeHere({"CHAR_ZIVUZ", "CHAR_ADMIRAL", "CHAR_KAT", "CHAR_BIRD", "CHAR_Q", "CHAR_VOVIR", "CHAR_ZOD"});
    placedAfterTimeskip.set();
}

void CH38_WineCellar::updateCharsIdleStates() {
    if (before("TT_CH38_01@END") || takedown::afterDialog("D09")) return;
    const auto pose = [this](Names characters, Name state) {
        for (const char* character : characters) {
            setCharState(character, state);
            loop(character, "idle_1");
        }
    };
    pose({"CHAR_KAT", "CHAR_BIRD", "CHAR_VOVIR"}, "State1");
    if (before("DLG_CH38_D01@END")) return pose({"CHAR_ADMIRAL", "CHAR_ZIVUZ", "CHAR_Q", "CHAR_ZOD"}, "State1");
    pose({guardOfTheCellar()}, "State1");
    if (after("DLG_CH38_D08@END")) pose({"CHAR_ZIVUZ"}, "State2");
}

void CH38_WineCellar::onQVCharSATouched(Name character, Name) {
    if (before("DLG_CH38_D01@END")) return;
    const bool isOver = takedown::afterDialog("D09"), withQ = takedown::withQ(), withZod = takedown::withZod();
    if (character == "CHAR_Q") chat({{isOver, "DLG_CH38_IDLE_Q_08"}, {withQ, "DLG_CH38_IDLE_Q_09"}, {withZod, "DLG_CH38_IDLE_Q_01"}});
    if (character == "CHAR_ZOD") chat({{isOver, "DLG_CH38_IDLE_ZOD_10"}, {withQ, "DLG_CH38_IDLE_ZOD_11"}, {withZod, "DLG_CH38_IDLE_ZOD_01"}});
    if (character == "CHAR_KAT") runIdleDialog(isOver ? "DLG_CH38_IDLE_KAT_02" : "DLG_CH38_IDLE_KAT_01");
    if (character == "CHAR_BIRD") runIdleDialog(isOver ? "DLG_CH38_IDLE_BIRD_02" : "DLG_CH38_IDLE_BIRD_01");
    if (character == "CHAR_ZIVUZ") runIdleDialog(isOver ? "DLG_CH38_IDLE_ZIVUZ_06" : "DLG_CH38_IDLE_ZIVUZ_01");
    if (character == "CHAR_VOVIR") runIdleDialog(isOver ? "DLG_CH38_IDLE_VOVIR_02" : "DLG_CH38_IDLE_VOVIR_01");
    if (character == "CHAR_ADMIRAL" && !isOver) runIdleDialog("DLG_CH38_IDLE_ADMIRAL_01");
}

// --- Taps and items

void CH38_WineCellar::onCatcherClickUp(Name catcher) {
    if (catcher == "cr_entrance_bbt") showIdleBBT(panelCompleted || between("BB_38_01@END", "ZIVUZ@BLOCK_ID18@END") ? "BB_38_18" : "BB_38_17");
}

void CH38_WineCellar::onInvItemConsumed(Name item) {
    if (!isOneOf(item, {"ELECTRICAL_CABLES", "PANEL_CODE"})) return;
    disable("cr_scene_consumer");
    openCloseupFrom("cu_panel_ch38");
}

void CH38_WineCellar::onWrongInvItemDrop(QVCatcherNode* catcher, Name expected, Name item, const Vec2& point) {
    LC_WineCellar::onWrongInvItemDrop(catcher, expected, item, point);
    if (item != "ELECTRICAL_CABLES") return;
    openCloseupFrom("cu_panel_ch38");
    showIdleBBT("BB_38_12", 0.3f);
}

void CH38_WineCellar::onCloseupClosed(Name) {
    if (panelCompleted && before("BB_38_08@END")) continueStory();
}

// --- Dialogs, texts, the phone and leaving

void CH38_WineCellar::onDialogSpeechMarkTriggered(Name dialog, Name mark) {
    if (isOneOf(dialog, {"DLG_CH38_D09A", "DLG_CH38_D09B"}) && mark == "TO_RADOZ") play("CHAR_ZIVUZ", "action_1").thenLoop("idle_2");
}

void CH38_WineCellar::onDialogCompleted(Name dialog) {
    if (dialog != "DLG_CH38_D01") return;
    unlockScene("KITCHEN");
    unlockScene("ENTRANCE_HALL");
    disable("cr_kitchen_bbt", "cr_entrance_bbt");
}

void CH38_WineCellar::onBlackBarFinish(Name text) {
    if (text == "BB_38_07") getCU() ? powerUp() : panelState.set(ePanelState::PowerDue);
    if (text != "BB_38_01" && text != "BB_38_08") return;
    shutKitchen();
    continueStory();
}

void CH38_WineCellar::shutKitchen() {
    lockScene("KITCHEN");
    enable("cr_kitchen_bbt");
}

void CH38_WineCellar::onPhoneFinishClose() {
    LC_WineCellar::onPhoneFinishClose();
    if (after("ZIVUZ@BLOCK_ID18@END") && !kitchenReopened) return reopenKitchen();
    if (between("ZIVUZ@BLOCK_ID19@END", "TT_CH38_01@END")) continueStory();
}

void CH38_WineCellar::reopenKitchen() {
    disable("cr_kitchen_bbt");
    unlockScene("KITCHEN");
    kitchenReopened.set();
}

void CH38_WineCellar::onTransitionEffectHideBegin(Name effect) {
    LC_WineCellar::onTransitionEffectHideBegin(effect);
    if (effect != "TT_CH38_01") return;
    initCharsAfterTimeskip();
    updateCharsIdleStates();
}

void CH38_WineCellar::onTransitionEffectFinish(Name effect) {
    if (effect == "TT_CH38_01") continueStory();
}

void CH38_WineCellar::onLeaveCurrentScene(Name) {
    if (after("DLG_CH38_D01@END") && once(huntersGone)) {
        for (const char* hunter : {"CHAR_ADMIRAL", "CHAR_ZIVUZ", takedown::withQ() ? "CHAR_Q" : "CHAR_ZOD"}) removeCharFromCurrentScene(hunter);
    } else if (takedown::afterDialog("D09")) {
        for (const char* character : {"CHAR_ZIVUZ", "CHAR_KAT", "CHAR_BIRD", "CHAR_VOVIR", guardOfTheCellar()}) removeCharFromCurrentScene(character);
        reportOnce("CH38_WINE_CELLAR_END");
    }
}

const SceneLogic<CH38_WineCellar> ch38WineCellar{"WINE_CELLAR", {"CH38"}};
