#include "Classes/Rooms/CH19/CH19_Workshop.h"

#include "Classes/Metrics/MetricEventsManager.h"
#include "Classes/Sessions/Scripts/Room.h"

void CH19_Workshop::onLCLogicOpened() {
    setCUStateFunc("cu_rash_tissue_sample", [this] { updateCURashSampleState(); });
    setCUStateFunc("cu_cell_accelerator", [this] { updateCUCellAcceleratorState(); });
    sideScenesDependencies();
    updateSceneStaticState();
    updateCharIdleStates();
    completeHints();
    continueStory();
}

void CH19_Workshop::sideScenesDependencies() {
    if (isSampleWanted() && before("HO_WORKSHOP@TPL_4@COMPLETE")) {
        openErrand("HO_WORKSHOP", "cr_workshop_ho");
        reportOnce("CH19_WORKSHOP_ENTER");
        setWayOutBarred(true);
    }
    if (after("HO_WORKSHOP@TPL_4@COMPLETE") && once(bothPlaced)) {
        disable("cr_workshop_ho");
        placeHere({"CHAR_KAT", "CHAR_ZIVUZ"});
    }
    if (staysThroughout || goesMeanwhile) return;
    if (after("KAT_LATER@CHOICE") || (after("KAT_NOW@CHOICE") && after("DLG_CH19_05@END"))) return staysThroughout.set();
    if (after("KAT_NOW@CHOICE")) return goesMeanwhile.set();
}

void CH19_Workshop::setWayOutBarred(bool barred) {
    setEnabled("cr_basement_hall", !barred);
    setEnabled("cr_basement_hall_lock", barred);
    MetricEventsManager::getInstance().reportEvent(barred ? eMetricType::LOCATION_LOCKED : eMetricType::LOCATION_UNLOCKED, {{"scene_id", "BASEMENT_HALL"}});
}

void CH19_Workshop::updateSceneStaticState() {
    if (!isSampleWanted()) return;
    const bool isLaidOut = between("HO_WORKSHOP@TPL_4@COMPLETE", "CS_ONE_PUNCH@END");
    setShown("pipette_stuff", isLaidOut);
    setShown("petri_jar", isLaidOut && !dishFilled);
    setShown("petri_jar/petri_jar_head", isLaidOut && !vialOpen);

    const bool isDishThere = between("PETRI_DISH@USED", "DLG_CH19_09@END") && before("DLG_CH19_10@END"), isCovered = !lidOpen || sampleTaken;
    setShown("petri_dish_free", isDishThere);
    setShown("petri_dish_filled", isDishThere && dishFilled);
    setShown("petri_cover_1", isDishThere && !isCovered);
    setShown("petri_cover_2", isDishThere && isCovered);

    const bool hasGrown = after("CS_ONE_PUNCH@END");
    setShown("blue_light", after("TT_CH19_01@END") && accelerator != eCellAccState::Emptied);
    setShown("glow", !hasGrown);
    setShown("growth_accelerator_closed", hasGrown && accelerator == eCellAccState::Shut);
    setShown("growth_accelerator_opened", hasGrown && accelerator != eCellAccState::Shut);
    setShown("petri_micro", after("CULTIVATED_CELLS@USED") && !bothGone);
}

void CH19_Workshop::updateCharIdleStates() {
    if (between("CS_ONE_PUNCH@END", "DLG_CH19_11@END"))
        for (const char* character : {"CHAR_KAT", "CHAR_ZIVUZ"}) setCharState(character, "State2");
    const bool isAtWork = between("DLG_CH19_08@END", "TT_CH19_01@START"), hasResult = between("MG_CHECK_INFECTION@END", "DLG_CH19_13@END");
    loop("CHAR_KAT", {{hasResult, "idle_1"}, {after("CULTIVATED_CELLS@USED"), "idle_3"}, {isAtWork || after("DLG_CH19_11@END"), "idle_2"}, {true, "idle_1"}});
    loop("CHAR_ZIVUZ", hasResult || (isAtWork && before("DLG_CH19_10@END")) ? "idle_2" : "idle_1");
    showDishInHand(isAtWork && dishFilled && before("DLG_CH19_09@END") && before("DLG_CH19_10@END"));
}

void CH19_Workshop::showDishInHand(bool shown) {
    if (!isHere("CHAR_ZIVUZ", "State1")) return;
    for (const char* slot : {"petri", "petri_shadow"}) setSlotShown("CHAR_ZIVUZ", slot, shown);
}

void CH19_Workshop::updateSceneDynamicState() {
    if (between("PETRI_DISH@TAKEN", "DLG_CH19_08@END")) return runStoryDialog("DLG_CH19_08");
    if (sample == eSampleState::Finished && before("TT_CH19_01@END")) return waitForCells();
    if (between("TT_CH19_01@END", "CS_ONE_PUNCH@END")) return runCSPlayer("CS_ONE_PUNCH", false);
    if (between("CS_ONE_PUNCH@END", "DLG_CH19_11@END")) {
        enable("cr_cu_cufflink");
        initCollectiblesCloseups(); // which shuts it again while its collection is yet to come
        return runStoryDialog("DLG_CH19_11");
    }
    if (between("CULTIVATED_CELLS@USED", "DLG_CH19_12@END")) return runStoryDialog("DLG_CH19_12");
    if (between("MG_CHECK_INFECTION@END", "DLG_CH19_13@END")) {
        disable("cr_mg_check_infection");
        return runStoryDialog("DLG_CH19_13");
    }
}

void CH19_Workshop::waitForCells() {
    if (staysThroughout && before("DLG_CH19_09@END")) return runStoryDialog("DLG_CH19_09");
    if (goesMeanwhile && before("DLG_CH19_10@END")) return runStoryDialog("DLG_CH19_10");
    if (goesMeanwhile && before("BB_19_14@END")) return showStoryBBT("BB_19_14");
    const bool isTime = staysThroughout || (goesMeanwhile && after("DLG_CH19_05@END"));
    if (isTime && payFor("CS_ONE_PUNCH")) showTitleCard("TT_CH19_01");
}

// --- Characters and items

void CH19_Workshop::zivuzMoves(Name action, Name idle) {
    play("CHAR_ZIVUZ", action).thenLoop(idle).then([this] { showDishInHand(false); });
}

void CH19_Workshop::onQVCharSATouched(Name character, Name) {
    if (character == "CHAR_KAT")
        chat({{after("DLG_CH19_13@END"), "DLG_CH19_IDLE_KAT_07"},
              {after("DLG_CH19_12@END"), "DLG_CH19_IDLE_KAT_06"},
              {after("CULTIVATED_CELLS@TAKEN"), "DLG_CH19_IDLE_KAT_05"},
              {after("DLG_CH19_11@END"), "DLG_CH19_IDLE_KAT_04"},
              {after("DLG_CH19_10@END"), "DLG_CH19_IDLE_KAT_03"},
              {after("DLG_CH19_08@END"), "DLG_CH19_IDLE_KAT_02"}});
    if (character == "CHAR_ZIVUZ")
        chat({{after("DLG_CH19_13@END"), "DLG_CH19_IDLE_ZIVUZ_08"},
              {after("DLG_CH19_11@END"), "DLG_CH19_IDLE_ZIVUZ_07"},
              {after("DLG_CH19_10@END"), "DLG_CH19_IDLE_ZIVUZ_06"},
              {after("DLG_CH19_08@END"), "DLG_CH19_IDLE_ZIVUZ_05"}});
}

void CH19_Workshop::onIBItemAdded(Name item) {
    LC_Workshop::onIBItemAdded(item);
    if (item == "CULTIVATED_CELLS") enable("cr_cells_consumer");
    if (item != "PETRI_DISH") return;
    continueStory();
    offerSample();
}

void CH19_Workshop::offerSample() {
    if (holds("PETRI_DISH") && after("DLG_CH19_08@END")) enable("cr_cu_rash_tissue_sample", "cr_petri_dish_consume");
}

void CH19_Workshop::onInvItemConsumed(Name item) {
    if (item == "PETRI_DISH") {
        openCloseupFrom("cu_rash_tissue_sample");
        placeDish();
    }
    if (item != "CULTIVATED_CELLS") return;
    disable("cr_cells_consumer");
    act("microscope", "on");
    play("CHAR_KAT", "action_2").locked().thenLoop("idle_3").then([this] {
        updateSceneStaticState();
        continueStory();
    });
}

void CH19_Workshop::onCloseupInvItemConsumed(Name, Name item) {
    if (item == "PETRI_DISH") placeDish();
}

void CH19_Workshop::onCloseupClosed(Name closeup) {
    if (closeup == "cu_rash_tissue_sample" && sampleTaken) continueStory();
}

// --- Dialogs, texts, the comic and leaving

void CH19_Workshop::onDialogSpeechMarkTriggered(Name dialog, Name mark) {
    if (dialog == "DLG_CH19_08") {
        if (mark == "CHANGE_POSE_KAT") play("CHAR_KAT", "action_1").thenLoop("idle_2").then([this] { loop("CHAR_ZIVUZ", "idle_2"); });
        if (mark == "CHANGE_POSE_ZIVUZ") zivuzMoves("action_1", "idle_2");
    }
    if (dialog == "DLG_CH19_11") {
        if (mark == "POSE_CHANGE") zivuzMoves("action_1", "idle_2");
        if (mark == "POSE_CHANGE2") zivuzMoves("action_2", "idle_1");
    }
    if (!isOneOf(dialog, {"DLG_CH19_09", "DLG_CH19_10"}) || mark != "CHANGE_POSE") return;
    zivuzMoves("action_2", "idle_1");
    act("glow", "action");
    hide("petri_dish_free", "petri_dish_filled", "petri_cover_2");
}

void CH19_Workshop::onDialogCompleted(Name dialog) {
    if (dialog == "DLG_CH19_08") offerSample();
    if (dialog == "DLG_CH19_09" || dialog == "DLG_CH19_10") setWayOutBarred(false);
    if (isOneOf(dialog, {"DLG_CH19_08", "DLG_CH19_09", "DLG_CH19_10"})) continueStory();
    if (dialog == "DLG_CH19_11") {
        enable("cr_cu_cell_accelerator");
        play("CHAR_KAT", "action_1").thenLoop("idle_2");
    }
    if (dialog == "DLG_CH19_12") openErrand("MG_CHECK_INFECTION", "cr_mg_check_infection");
    if (dialog == "DLG_CH19_13") zivuzMoves("action_2", "idle_1");
}

void CH19_Workshop::onBlackBarFinish(Name text) {
    if (text != "BB_19_14") return;
    report("CH19_WORKSHOP_CLOSED");
    continueStory(); // one who only looked in early may have seen the Admiral since
}

void CH19_Workshop::onTransitionEffectStart(Name card) {
    LC_Workshop::onTransitionEffectHideBegin(card);
    if (card == "TT_CH19_01") stopSound("ZIVUZ_TUNES_BOOSTER");
}

void CH19_Workshop::onTransitionEffectFinish(Name card) {
    if (card != "TT_CH19_01") return;
    removeCharFromCurrentScene("CHAR_ZIVUZ");
    continueStory();
}

void CH19_Workshop::onCSFinishShowLastPage(Name cutscene) {
    LC_Workshop::onCSFinishShowLastPage(cutscene);
    if (cutscene != "CS_ONE_PUNCH") return;
    placeHere("CHAR_ZIVUZ", "State2");
    updateSceneStaticState();
    updateCharIdleStates();
}

void CH19_Workshop::onCSEnded(Name cutscene) {
    LC_Workshop::onCSEnded(cutscene);
    continueStory();
}

void CH19_Workshop::onLeaveCurrentScene(Name) {
    if (after("DLG_CH19_13@END") && once(bothGone)) sendAway({"CHAR_KAT", "CHAR_ZIVUZ"});
}

const SceneLogic<CH19_Workshop> ch19Workshop{"WORKSHOP", {"CH19"}};
