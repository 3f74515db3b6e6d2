#include "Classes/Rooms/CH28/CH28_ForestSuite.h"

#include "Classes/Audio/FadeSoundTo.h"
#include "Classes/Gui/GuiManager.h"
#include "Classes/Hints/HighlightInvItemComp.h"
#include "Classes/Locations/Exploration/ZoneHint.h"
#include "Classes/Memories/MemoriesManager.h"
#include "Classes/Sessions/GameCloseup.h"
#include "Classes/Sessions/Scripts/Room.h"

CH28_ForestSuite::CH28_ForestSuite() { GuiManager::getInstance().addGuiManagerListener(this); }

void CH28_ForestSuite::onLCLogicOpened() {
    holdUp({"anim_hand", "cr_hand", "cr_canister_consumer"}, 0.9f);
    setCUStateFunc("cu_cupboard", [this] { updateCUCupboardState(); });
    sideSceneDependencies();
    updateCupboardState();
    updateVovirIdleStates();
    updateZodIdleStates();
    switchHandState(between("BB_28_03@END", "INHALER_CANISTER@USED") ? eHandState::Waiting : eHandState::Away);
    continueStory();
}

void CH28_ForestSuite::sideSceneDependencies() {
    if (logicStartCondition()) {
        if (after("DLG_CH28_D08@END")) removeCharFromCurrentScene("CHAR_ZOD");
        else placeHere("CHAR_ZOD");
        placeHere("CHAR_VOVIR");
    }
    if (after("HO_FOREST_SUITE@TPL_4@COMPLETE")) closeErrand("HO_FOREST_SUITE", "cr_ho_forest_suite");
}

void CH28_ForestSuite::updateVovirIdleStates() {
    loop("CHAR_VOVIR", {{after("INHALER_NEW@USED"), "idle_4"}, {after("INHALER_NEW@TAKEN"), "idle_3"}, {after("EMPTY_INHALER@TAKEN"), "idle_2"}, {true, "idle_1"}});
}

void CH28_ForestSuite::updateZodIdleStates() {
    const bool isWatching = before("DLG_CH28_D06@END") || between("EMPTY_INHALER@TAKEN", "DLG_CH28_D07@END") || holds("INHALER_NEW");
    loop("CHAR_ZOD", isWatching ? "idle_2" : "idle_1");
}

void CH28_ForestSuite::updateSceneDynamicState() {
    if (logicStartCondition() && before("DLG_CH28_D06@END")) {
        lockScene("GARDEN");
        return runStoryDialog("DLG_CH28_D06");
    }
    if (between("EMPTY_INHALER@TAKEN", "DLG_CH28_D07@END")) return runStoryDialog("DLG_CH28_D07");
    if (between("INHALER_CANISTER@TAKEN", "BB_28_03@END")) {
        showStoryBBT("BB_28_03");
        return holdInventoryBar(true);
    }
    if (holds("INHALER_NEW")) return enable("cr_inhaler_consumer");
    if (between("INHALER_NEW@USED", "DLG_CH28_D08@END")) return runStoryDialog("DLG_CH28_D08");
    if (between("DLG_CH28_D08@END", "DLG_CH28_D08_1@END")) return runStoryDialog("DLG_CH28_D08_1");
}

// --- Characters, taps and items

void CH28_ForestSuite::zodMoves(Name action) {
    play("CHAR_ZOD", action).then([this] { updateZodIdleStates(); });
}

void CH28_ForestSuite::vovirMoves(Name action) {
    play("CHAR_VOVIR", action).then([this] { updateVovirIdleStates(); });
}

void CH28_ForestSuite::vovirInhales() {
    lockMainGui();
    lockTouches();
    runCasualSoundAction("CH_28_FOREST", "VOVIR_COUGH", FadeSoundTo::create(0.35f, 0, FadeSoundTo::LINEAR).get());
    const auto breatheOut = [this] {
        play("CHAR_VOVIR", "action_ingal").then([this] {
            unlockMainGui();
            unlockTouches();
            updateVovirIdleStates();
            continueStory();
        });
    };
    play("CHAR_VOVIR", "action_3").thenLoop("idle_ingal").then([this, breatheOut] {
        runAfter(getSessionParam("delay_between_ingal_anims").getFloat(), breatheOut);
    });
}

void CH28_ForestSuite::onQVCharSATouched(Name character, Name) {
    if (character == "CHAR_VOVIR") chat({{after("DLG_CH28_D08_1@END"), "DLG_CH28_IDLE_VOVIR_01"}});
    if (character == "CHAR_ZOD")
        chat({{after("INHALER_NEW@TAKEN"), "DLG_CH28_IDLE_ZOD_04"},
              {after("DLG_CH28_D07@END"), "DLG_CH28_IDLE_ZOD_05"},
              {after("DLG_CH28_D06@END"), "DLG_CH28_IDLE_ZOD_02"}});
}

void CH28_ForestSuite::onCatcherClickUp(Name catcher) {
    if (catcher == "cr_hand" && handState_ == eHandState::Waiting) showIdleBBT("BB_28_09");
}

void CH28_ForestSuite::onSceneTeleportDisabledClick(QVSceneTeleport* teleport) {
    if (teleport && teleport->checkTeleportSceneID("GARDEN")) showIdleBBT("BB_28_10");
}

void CH28_ForestSuite::onIBItemAdded(Name item) {
    LC_ForestSuite::onIBItemAdded(item);
    if (item == "EMPTY_INHALER") {
        zodMoves("action_1");
        vovirMoves("action_1");
    } else if (item == "INHALER_NEW") {
        runAfter(0.55f, [this] {
            if (!holds("INHALER_NEW")) return; // it must not cut the inhaling short
            zodMoves("action_1");
            vovirMoves("action_2");
        });
    }
    continueStory();
}

void CH28_ForestSuite::onInvItemConsumed(Name item) {
    if (item == "INHALER_CANISTER") switchHandState(eHandState::Refilling);
    if (item != "INHALER_NEW") return;
    disable("cr_inhaler_consumer");
    zodMoves("action_2");
    vovirInhales();
}

// --- The hand that holds the inhaler, and the HUD

void CH28_ForestSuite::switchHandState(eHandState state) {
    using enum eHandState;
    handState_ = state;
    setEnabled("cr_canister_consumer", state == Waiting);
    setEnabled("cr_hand", state != Away);
    if (state != Refilling) setUIVisible(state == Away);
    switch (state) {
    case Away: return loop("anim_hand", "idle_1", 0);
    case Waiting: return loop("anim_hand", "idle_2", 0);
    case Rising:
        play("anim_hand", "action_1", 0).then([this] { switchHandState(Waiting); });
        return;
    case Refilling:
        receive("INHALER_NEW");
        play("anim_hand", "action_2", 1).then([this] {
            switchHandState(Away);
            checkReceivedItems();
        });
        return;
    }
}

void CH28_ForestSuite::setUIVisible(bool visible) {
    hideUIPending_ = !visible && GuiManager::getInstance().isWindowOpen("WND_PAUSE");
    if (hideUIPending_ || !hud()) return;
    if (visible) hud()->switchGuiViewFromCustomState();
    else hud()->switchGuiViewToCustomState({MGE_BAR_INVENTORY, MGE_BTN_ENERGY, MGE_BTN_HINT, MGE_BTN_MENU});
}

void CH28_ForestSuite::holdInventoryBar(bool held) {
    if (!hud() || std::exchange(holdsInventoryBar_, held) == held) return;
    held ? hud()->lockGuiElement(MGE_BAR_INVENTORY) : hud()->unlockGuiElement(MGE_BAR_INVENTORY);
}

void CH28_ForestSuite::onWindowStartClose(Name window) {
    if (window == "WND_PAUSE" && hideUIPending_) runAfter(0, [this] { setUIVisible(handState_ == eHandState::Away); });
}

void CH28_ForestSuite::onWindowOpened(Name window) {
    if (MemoriesManager::isMemoryStoryPopupName(window)) unlockTouches();
}

void CH28_ForestSuite::generateHintComponents(Name hint, HintComponents& components) {
    if (hint == "CH28_IN_FOREST_28_FOREST_CU_OP_TAKE" && getCU()) components.push_back(zoneHint(*getCU(), upBox.isOpen() ? "hint_upper_close" : "hint_open_take"));
    if (hint != "CH28_IN_FOREST_HAND_28_FOREST_HAND") return;
    components.push_back(heldZoneHint(*getContainer(), "anim_hand", "hint_hand"));
    components.push_back(HighlightInvItemComp::create("INHALER_CANISTER"));
}

// --- Dialogs, the text and the curtain

void CH28_ForestSuite::onDialogCompleted(Name dialog) {
    if (dialog == "DLG_CH28_D06") enable("cr_cu_cupboard");
    if (dialog == "DLG_CH28_D07") openErrand("HO_FOREST_SUITE", "cr_ho_forest_suite");
    if (isOneOf(dialog, {"DLG_CH28_D06", "DLG_CH28_D07"})) zodMoves("action_2");
    if (dialog == "DLG_CH28_D08") runCurtain("ZOD_GONE", 0.25f, 0.25f, 0.25f);
    if (dialog != "DLG_CH28_D08_1") return;
    unlockScene("GARDEN");
    // The HUD opens the popup of Zod's memory. Until then nothing can be touched.
    const std::string memory = MemoriesManager::getInstance().getMemoryPopupIdToShow("DLG_CH28_D08_1@END");
    if (memory.empty()) return;
    lockTouches();
    insistOnPopupOf(memory);
}

void CH28_ForestSuite::onBlackBarFinish(Name text) {
    if (text != "BB_28_03") return;
    removeItemFromInventory("EMPTY_INHALER");
    holdInventoryBar(false);
    switchHandState(eHandState::Rising);
}

void CH28_ForestSuite::onSceneCurtainFadeInFinish(Name curtain) {
    LC_ForestSuite::onSceneCurtainFadeInFinish(curtain);
    if (curtain == "ZOD_GONE") removeCharFromCurrentScene("CHAR_ZOD");
}

void CH28_ForestSuite::onSceneCurtainFadeOutFinish(Name curtain) {
    LC_ForestSuite::onSceneCurtainFadeOutFinish(curtain);
    continueStory();
}

const SceneLogic<CH28_ForestSuite> ch28ForestSuite{"FOREST", {"CH28"}};
