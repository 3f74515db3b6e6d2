#include "Classes/Rooms/CH3/CH3_DinningHall.h"

#include "Classes/Sessions/Scripts/Room.h"

void CH3_DinningHall::onLCLogicOpened() {
    setCUStateFunc("cu_food_collection", [this] { updateCUFoodCollectionState(); });
    sideScenesDependences();
    restoreNoneFinishStates();
    updateSceneStaticState();
    updateCharIdleStates();
    continueStory();
}

void CH3_DinningHall::sideScenesDependences() {
    if (after("STARSHIP_KEY@TAKEN") && once(regrouped)) regroup();
    if (after("DLG_CH3_D5@END") && once(menBack)) {
        placeHere("CHAR_ZOD", "State2");
        placeHere("CHAR_ADMIRAL", "State3");
    }
    if (after("FOOD_CONTAINER@TAKEN") && once(containerAwaited)) enable("cr_consumer_fb");
    if (after("CS_CLUB_ROOM_BLAMING@END") && once(birdGone)) dismiss("CHAR_BIRD", "State3");
}

void CH3_DinningHall::regroup() {
    placeHere({"CHAR_DIRUZO", "CHAR_VOVIR", "CHAR_BIRD"}, "State2");
    dismiss("CHAR_FREDDIE", "State1");
}

void CH3_DinningHall::restoreNoneFinishStates() {
    if (between("DLG_CH3_D6@START", "DLG_CH3_D6@END")) placeHere("CHAR_ZOD", "State2");
    if (after("DLG_CH3_D6@END") && once(hallCleared)) {
        placeHere("CHAR_BIRD", "State3");
        sendAway({"CHAR_ZOD", "CHAR_DIRUZO", "CHAR_ADMIRAL", "CHAR_VOVIR"});
    }
    restoreFoodCollection();
}

void CH3_DinningHall::updateSceneStaticState() {
    setShown("c_zivuz_state1_leg", isHere("CHAR_ZIVUZ", "State1"));
    loop("anim_door_left", {{after("DLG_CH3_D8@END"), "idle_2"}, {after("CS_ZIVUZ_POISONED@END"), "idle_1"}});
    if (after("MG_CARDS_PUZZLE@END")) return hide("closed_fb", "open_fb_1", "open_fb_2", "table_setting_night");
    show("table_setting_night");
    if (after("CS_CLUB_ROOM_BLAMING@END")) return hide("closed_fb", "open_fb_2");
    if (!containerPlaced || after("DINNING_HALL_FOOD_COLLECTED")) return;
    show("closed_fb");
    if (containerOpened) show("open_fb_2");
}

void CH3_DinningHall::updateCharIdleStates() {
    if (after("CS_ZIVUZ_POISONED@END") && once(guestsPlaced))
        placeHere({"CHAR_VOVIR", "CHAR_DIRUZO", "CHAR_FREDDIE", "CHAR_BIRD", "CHAR_ZIVUZ", "CHAR_RAZORE", "CHAR_ADMIRAL", "CHAR_ZOD", "CHAR_KAT"});
    if (isHere("CHAR_ADMIRAL", "State1")) loop("CHAR_ADMIRAL", after("DLG_CH3_D1@END") ? "idle_2" : "idle_1");
    if (isHere("CHAR_BIRD", "State2") || isHere("CHAR_BIRD", "State3")) {
        loop("CHAR_BIRD", "idle");
        playSound("BIRD_SNIFF_CRY");
    }
}

void CH3_DinningHall::updateSceneDynamicState() {
    if (before("CS_ZIVUZ_POISONED@END")) return runCSPlayer("CS_ZIVUZ_POISONED", false, false);
    if (before("DLG_CH3_D1@END")) return runStoryDialog("DLG_CH3_D1");
    if (before("CS_ZIVUZ_CARRIED_OUT@END")) return runCutscene("CS_ZIVUZ_CARRIED_OUT");
    if (before("DLG_CH3_D5@END") && between("STARSHIP_KEY@TAKEN", "BB_3_63@END")) return keyTextSeen ? showStoryBBT("BB_3_63") : showIdleBBT("BB_3_01");
    if (between("DLG_CH3_D5@END", "DLG_CH3_D6@END")) return runStoryDialog("DLG_CH3_D6");
    if (hallCleared && before("DHALL_EVIDENCES_SENT_JOURNAL")) {
        if (!tableTextSeen) return showIdleBBT("BB_3_09");
        return before("BB_3_10@END") ? showStoryBBT("BB_3_10") : runCameraWithTemplate("DINNING_HALL_EVIDENCES");
    }
    if (between("DHALL_EVIDENCES_SENT_JOURNAL", "DLG_CH3_D7@END")) {
        if (!hud()) return;
        hud()->unlockGuiElements();
        return runStoryDialog("DLG_CH3_D7");
    }
    if (between("DINNING_HALL_FOOD_COLLECTED", "DLG_CH3_D8@END")) return runStoryDialog("DLG_CH3_D8");

    const bool zodWent = after("ZOD_SHOULD@CHOICE");
    const bool vovirWaits = after("ILL_GO@CHOICE") || (zodWent && after("DLG_CH3_D13@END") && after("DLG_CH3_D15@END"));
    if (vovirWaits && once(parlorTextShown)) return showIdleBBT("BB_3_13");
    if (zodWent && before("DLG_CH3_D13@END") && before("DLG_CH3_D15@END") && once(clubTextShown)) return showIdleBBT("BB_3_14");
}

void CH3_DinningHall::onStoryPointReached(Name point) {
    if (isOneOf(point, {"BB_3_10@END", "DLG_CH3_D7@END", "CS_ZIVUZ_POISONED@END", "DHALL_EVIDENCES_SENT_JOURNAL"})) continueStory();
}

// --- Characters, the key and the photo

void CH3_DinningHall::onQVCharSATouched(Name character, Name) {
    if (character != "CHAR_BIRD")
        return chat({{character == "CHAR_VOVIR", "DLG_CH3_IDLE_VOVIR_03"},
                     {character == "CHAR_DIRUZO", "DLG_CH3_IDLE_DIRUZO_03"},
                     {character == "CHAR_FREDDIE", "DLG_CH3_IDLE_FREDDIE_01"}});
    chat({{between("DLG_CH3_D8@END", "CS_CLUB_ROOM_BLAMING@END"), "DLG_CH3_IDLE_BIRD_04"},
          {between("FOOD_CONTAINER@TAKEN", "DLG_CH3_D8@END"), "DLG_CH3_IDLE_BIRD_03"},
          {between("DLG_CH3_D7@END", "HO_KITCHEN_ISLAND_START"), "DLG_CH3_IDLE_BIRD_02"},
          {between("DIAGNOSTIC_KIT@TAKEN", "DLG_CH3_D7@END"), "DLG_CH3_IDLE_BIRD_01"},
          {before("DIAGNOSTIC_KIT@TAKEN"), "DLG_CH3_IDLE_BIRD_05"}});
}

void CH3_DinningHall::onSpineAnimTrackComplete(Name node, Name track) {
    LC_DinningHall::onSpineAnimTrackComplete(node, track);
    if ((node == "c_bird_state2" || node == "c_bird_state3") && track == "idle") playSound("BIRD_SNIFF_CRY");
}

void CH3_DinningHall::onIBItemAdded(Name item) {
    LC_DinningHall::onIBItemAdded(item);
    if (item != "STARSHIP_KEY") return;
    unlockTouches();
    showIdleBBT("BB_3_01");
}

void CH3_DinningHall::onCameraTemplateFinish(Name photo) {
    if (photo != "DINNING_HALL_EVIDENCES") return;
    report("DHALL_EVIDENCES_SENT_JOURNAL");
    if (hud()) hud()->lockGuiElements(); // the HUD's next change of view frees them
}

// --- Dialogs, texts and comics

void CH3_DinningHall::onDialogSpeechMarkTriggered(Name, Name mark) {
    if (mark == "CHANGE_POSE_ZOD") act("CHAR_ZOD", "action");
    if (mark != "CHANGE_POSE") return;
    play("CHAR_ADMIRAL", "action_1").then([this] { play("CHAR_ADMIRAL", "idle_2"); });
    playSound("ADMIRAL_MOVES_FROM_ZIVUZ");
}

void CH3_DinningHall::onDialogCompleted(Name dialog) {
    if (dialog == "DLG_CH3_D6") runCurtain(curtain);
    if (dialog == "DLG_CH3_D7") {
        unlockScene("BASEMENT_HALL");
        enable("cr_cu_food_collection");
    }
    if (dialog == "DLG_CH3_D8") {
        addTransitionCS("CLUB_ROOM", "CH3", "CS_CLUB_ROOM_BLAMING", OnTheWay::Optional);
        unlockScene("CLUB_ROOM");
        play("anim_door_left", "action_1").thenLoop("idle_2");
    }
    const bool birdHasSpoken = isOneOf(dialog, {"DLG_CH3_IDLE_BIRD_05", "DLG_CH3_IDLE_BIRD_01"}) && isHere("CHAR_BIRD", "State3");
    if (birdHasSpoken || isOneOf(dialog, {"DLG_CH3_D1", "DLG_CH3_D6", "DLG_CH3_D8"})) continueStory();
}

void CH3_DinningHall::onSceneCurtainFadeInFinish(Name id) {
    if (id != curtain) return;
    placeHere("CHAR_BIRD", "State3");
    for (const char* guest : {"CHAR_ZOD", "CHAR_DIRUZO", "CHAR_VOVIR"}) dismiss(guest, "State2");
    for (const char* guest : {"CHAR_ZOD", "CHAR_ADMIRAL"}) dismiss(guest, "State3");
    stopSound("BIRD_SNIFF_CRY");
    updateCharIdleStates();
}

void CH3_DinningHall::onSceneCurtainFadeOutFinish(Name id) {
    if (id != curtain) return;
    hallCleared.set();
    continueStory();
}

void CH3_DinningHall::onBlackBarFinish(Name text) {
    if (text != "BB_3_01" && text != "BB_3_09") return;
    (text == "BB_3_01" ? keyTextSeen : tableTextSeen).set();
    continueStory();
}

void CH3_DinningHall::onCSStartShowFirstPage(Name cutscene) {
    if (cutscene != "CS_ZIVUZ_CARRIED_OUT") return;
    if (dismiss("CHAR_ZIVUZ", "State1")) updateSceneStaticState();
    for (const char* helper : {"CHAR_RAZORE", "CHAR_ADMIRAL", "CHAR_ZOD", "CHAR_KAT"}) dismiss(helper, "State1");
}

void CH3_DinningHall::onCSFinishShowLastPage(Name cutscene) {
    LC_DinningHall::onCSFinishShowLastPage(cutscene);
    if (cutscene == "CS_ZIVUZ_POISONED") updateCharIdleStates();
    if (cutscene == "CS_ZIVUZ_CARRIED_OUT") receive("STARSHIP_KEY");
}

void CH3_DinningHall::onCSEnded(Name cutscene) {
    LC_DinningHall::onCSEnded(cutscene);
    if (cutscene != "CS_ZIVUZ_CARRIED_OUT") return;
    lockTouches(); // until the key has landed
    checkReceivedItems();
}

// --- Leaving

bool CH3_DinningHall::isTeleportToSceneAllowed(Name scene, Name) {
    if (scene != "CLUB_ROOM" || !between("DLG_CH3_D8@END", "CS_CLUB_ROOM_BLAMING@START")) return true;
    return inventory().payForCutSceneBeforeLeavingScene("CS_CLUB_ROOM_BLAMING");
}

void CH3_DinningHall::onLeaveCurrentScene(Name) {
    if (after("CS_ZIVUZ_CARRIED_OUT@END") && once(regrouped)) regroup();
}

const SceneLogic<CH3_DinningHall> ch3DinningHall{"DINNING_HALL", {"CH3"}};
