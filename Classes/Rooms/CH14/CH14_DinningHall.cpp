#include "Classes/Rooms/CH14/CH14_DinningHall.h"

#include "Classes/Sessions/Scripts/Room.h"

void CH14_DinningHall::onLCLogicOpened() {
    setCUStateFunc("cu_bandages", [this] { updateCUBandagesState(); });
    setCUStateFunc("cu_qs_leg", [this] { updateCUQsLegState(); });
    sideScenesDependencies();
    updateSceneStaticState();
    updateCharIdleStates();
    continueStory();
}

void CH14_DinningHall::sideScenesDependencies() {
    if (hasArrived() && once(sideDoorsShut)) {
        setExitsLocked({"cr_garden", "cr_basement_hall", "cr_club_room"}, true);
        placeHere({"CHAR_KAT", "CHAR_Q"});
    }
    if (after("PEROXIDE@TAKEN") && once(allDoorsShut)) {
        setExitsLocked({"cr_prev_scene"}, true);
        for (const char* character : {"CHAR_KAT", "CHAR_Q"}) setCharState(character, "State2");
    }
    if (after("DLG_CH14_D05@END") && once(menPlaced)) placeHere({"CHAR_ZIVUZ", "CHAR_ADMIRAL"});
    if (after("CH14_FRIDGE_CU_FIRST_OPEN") && once(menGone))
        for (const char* character : {"CHAR_ZIVUZ", "CHAR_ADMIRAL", "CHAR_Q"}) removeCharFromCurrentScene(character);
}

// A locked exit gives way to a catcher that says why.
void CH14_DinningHall::setExitsLocked(Names exits, bool locked) {
    for (const std::string exit : exits) {
        setEnabled(exit, !locked);
        setEnabled(exit + "_locked", locked);
    }
}

void CH14_DinningHall::updateSceneStaticState() {
    setShown("bandages", between("BANDAGES@USED", "DLG_CH14_D03@END"));
    setShown("peroxide", after("PEROXIDE@USED") && !woundCleaned);
}

void CH14_DinningHall::updateSceneDynamicState() {
    if (hasArrived() && before("DLG_CH14_D01@END")) return runStoryDialog("DLG_CH14_D01");
    if (between("PEROXIDE@TAKEN", "DLG_CH14_D02@END")) return runStoryDialog("DLG_CH14_D02");
    if (lidOpen && before("BB_14_08@END")) return showStoryBBT("BB_14_08");
    if (boxPacked && before("BB_14_10@END")) return showStoryBBT("BB_14_10");
    if (boxTaken && before("BANDAGES@TAKEN")) return checkReceivedItems();
    if (between("BANDAGES@TAKEN", "BB_14_40@END")) return showStoryBBT("BB_14_40");
    if (legDressed && before("DLG_CH14_D03@END")) return runStoryDialog("DLG_CH14_D03");
    if (between("DLG_CH14_D05@END", "DLG_CH14_D06@END")) return runStoryDialog("DLG_CH14_D06");
    if (between("SMELLING_SALT@TAKEN", "DLG_CH14_D07@END")) return runStoryDialog("DLG_CH14_D07");
    if (between("SMELLING_SALT@USED", "CS_Q_AWAKE@END")) return runCutscene("CS_Q_AWAKE");
    if (before("CS_Q_AWAKE@END")) return;
    if (between("SECOND_KEEP_GUN@CHOICE", "DLG_CH14_D08_1@END")) return runStoryDialog("DLG_CH14_D08_1");
    if ((after("GIVE_GUN@CHOICE") || after("SECOND_GIVE_GUN@CHOICE")) && before("DLG_CH14_D09@END")) return runStoryDialog("DLG_CH14_D09");
    if (after("DLG_CH14_D08_1@END") && between("HANDGUN@USED", "DLG_CH14_D08_2@END")) return runStoryDialog("DLG_CH14_D08_2");
}

// --- Characters

void CH14_DinningHall::updateCharIdleStates() {
    const std::pair<const char*, const char*> onceAwake[]{{"CHAR_KAT", "State3"}, {"CHAR_Q", "State3"}, {"CHAR_ZIVUZ", "State2"}, {"CHAR_ADMIRAL", "State2"}};
    for (const auto& [character, state] : onceAwake)
        if (after("CS_Q_AWAKE@END") && isHere(character) && !isHere(character, state)) setCharState(character, state);
    updateKatIdleState();
    updateQIdleState();
    loop("CHAR_ZIVUZ", "idle");
    updateAdmiralIdleState();
}

void CH14_DinningHall::updateKatIdleState() {
    if (isHere("CHAR_KAT", "State1")) {
        loop("CHAR_KAT", after("DLG_CH14_D01@END") ? "idle_2" : "idle_1", 0);
        if (after("DLG_CH14_D01@END")) replaySound("KAT_TURNS_HEAD_IDLE");
    }
    if (isHere("CHAR_KAT", "State2")) {
        loop("CHAR_KAT", "idle_1");
        replaySound("KAT_SIT_TURN_HEAD");
    }
    if (isHere("CHAR_KAT", "State3")) loop("CHAR_KAT", "idle");
}

void CH14_DinningHall::updateQIdleState() {
    // While Kat holds Q up, her skeleton draws both, and Q's own only takes the taps.
    if (isHere("CHAR_KAT", "State1")) loop("CHAR_KAT", "q_idle", 1);
    if (Node* q = nodeOf("CHAR_Q"); q && before("PEROXIDE@TAKEN")) q->setOpacity(0);
    if (isHere("CHAR_Q", "State2")) loop("CHAR_Q", "idle", 1);
    if (isHere("CHAR_Q", "State3")) loop("CHAR_Q", hasQSpoken() ? "idle_2" : "idle_1");
    updateQsLegs();
}

void CH14_DinningHall::updateQsLegs() {
    if (!legDressed) return;
    show("c_q_s2/q_legs_1");
    setShown("c_q_s2/q_legs_2", after("DLG_CH14_D05@END"));
}

void CH14_DinningHall::updateAdmiralIdleState() {
    loop("CHAR_ADMIRAL", {{before("CS_Q_AWAKE@END"), after("DLG_CH14_D07@END") ? "idle_2" : "idle_1"},
                          {!hasQSpoken() || after("DLG_CH14_D08_2@END"), "idle_1"},
                          {after("DLG_CH14_D09@END") || after("HANDGUN@USED"), "idle_2"},
                          {true, "idle_3"}});
}

void CH14_DinningHall::admiralMoves(Name track, Name sound) {
    playSound(sound);
    play("CHAR_ADMIRAL", track).locked().then([this] { updateAdmiralIdleState(); });
}

void CH14_DinningHall::onQVCharSATouched(Name character, Name) {
    const bool gunIsWanted = between("DLG_CH14_D08_1@END", "DLG_CH14_D08_2@END");
    if (character == "CHAR_Q") {
        if (after("PEROXIDE@TAKEN") && !boxTaken) return showIdleBBT("BB_14_51");
        if (after("DLG_CH14_D05@END") && !hasQSpoken()) return showIdleBBT("BB_14_46");
        chat({{between("DLG_CH14_D01@END", "PEROXIDE@TAKEN"), "DLG_CH14_IDLE_Q_01"}, {hasQSpoken(), "DLG_CH14_IDLE_Q_02"}});
    }
    if (character == "CHAR_KAT")
        chat({{between("DLG_CH14_D01@END", "PEROXIDE@TAKEN"), "DLG_CH14_IDLE_KAT_01"},
              {between("DLG_CH14_D02@END", "BB_14_40@END"), "DLG_CH14_IDLE_KAT_02"},
              {between("BB_14_40@END", "DLG_CH14_D03@END"), "DLG_CH14_IDLE_KAT_03"},
              {between("DLG_CH14_D03@END", "DLG_CH14_D06@END"), "DLG_CH14_IDLE_KAT_04"},
              {after("DLG_CH14_D06@END") && !hasQSpoken(), "DLG_CH14_IDLE_KAT_11"},
              {gunIsWanted, "DLG_CH14_IDLE_KAT_05"},
              {hasQSpoken(), "DLG_CH14_IDLE_KAT_06"}});
    if (character == "CHAR_ZIVUZ")
        chat({{after("DLG_CH14_D06@END") && !hasQSpoken(), "DLG_CH14_IDLE_ZIVUZ_02"},
              {gunIsWanted, "DLG_CH14_IDLE_ZIVUZ_03"},
              {isAllSaid(), "DLG_CH14_IDLE_ZIVUZ_04"}});
    if (character == "CHAR_ADMIRAL")
        chat({{between("DLG_CH14_D06@END", "SMELLING_SALT@TAKEN"), "DLG_CH14_IDLE_ADMIRAL_02"},
              {after("DLG_CH14_D07@END") && !hasQSpoken(), "DLG_CH14_IDLE_ADMIRAL_03"},
              {gunIsWanted, "DLG_CH14_IDLE_ADMIRAL_04"},
              {isAllSaid(), "DLG_CH14_IDLE_ADMIRAL_05"}});
}

void CH14_DinningHall::onSpineAnimTrackComplete(Name node, Name track) {
    LC_DinningHall::onSpineAnimTrackComplete(node, track);
    if (node == "c_kat_s1" && track == "idle_2") replaySound("KAT_TURNS_HEAD_IDLE");
    if (node == "c_kat_s2" && track == "idle_1" && before("CS_Q_AWAKE@START")) replaySound("KAT_SIT_TURN_HEAD");
}

// --- Taps and items

void CH14_DinningHall::onCatcherClickUp(Name catcher) {
    if (catcher.ends_with("_locked") && sideDoorsShut) showIdleBBT(allDoorsShut ? "BB_14_45" : "BB_14_44");
}

void CH14_DinningHall::onIBItemAdded(Name item) {
    LC_DinningHall::onIBItemAdded(item);
    if (item == "BANDAGES") continueStory();
}

void CH14_DinningHall::onInvItemConsumed(Name item) {
    if (item == "PEROXIDE" || item == "BANDAGES") {
        completeHint(legHints, item == "PEROXIDE" ? "QS_PLACE_PEROXIDE" : "QS_PLACE_BONDAGE");
        updateSceneStaticState();
        openCloseupFrom("cu_qs_leg");
    }
    if (item == "SMELLING_SALT") {
        disable("cr_smelling_salt_consumer");
        continueStory();
    }
    if (item == "HANDGUN") {
        disable("cr_handgun_consumer");
        admiralMoves("action_3", "ADMIRAL_GET_GUN");
        continueStory();
    }
}

// --- What the close-ups share

int CH14_DinningHall::numberIn(Name name) {
    const size_t digit = name.find_first_of("1234");
    return digit == std::string::npos ? 0 : name[digit] - '0';
}

void CH14_DinningHall::onCloseupOpened(Name closeup) {
    if (closeup != "cu_qs_leg") return;
    putThingsDown();
    checkCUQsLegPatchesState(); // the game may have stopped while the last patch went on
}

void CH14_DinningHall::onCloseupCatcherClickDown(Name closeup, GameCloseup*, QVCatcherNode* catcher, Touch* touch, Event*) {
    if (!isDraggerEmpty()) return;
    if (closeup == "cu_bandages") pickUpForBox(*catcher, touch->location);
    if (closeup == "cu_qs_leg") pickUpForLeg(*catcher, touch->location);
}

void CH14_DinningHall::onDraggerSuccessDragNodeToDest(Node* node) {
    if (node->getName() == "peroxide_drag") cleanWound();
    else if (checkCUName("cu_bandages")) packPatch(numberIn(node->getName()));
}

void CH14_DinningHall::onDraggerReturnDragNodeToOrigin(Node* node) {
    const int number = numberIn(node->getName());
    if (node->getName() == "peroxide_drag") {
        playSound("CU_LEG_PEROXIDE_BACK");
        updateCUQsLegVisualState();
    } else if (checkCUName("cu_bandages")) {
        playSound(numbered("CU_BAND_BACK_PATCH_", number));
        switchBoxPatchState(number, PATCH_AT_START);
    } else if (checkCUName("cu_qs_leg")) {
        playSound("CU_LEG_PATCH_BACK");
        switchLegPatchState(number, PATCH_AT_START);
    }
}

void CH14_DinningHall::onCloseupClosed(Name closeup) {
    if (closeup == "cu_qs_leg") updateQsLegs();
    if ((closeup == "cu_bandages" && boxTaken) || (closeup == "cu_qs_leg" && legDressed)) continueStory();
}

// --- Dialogs, texts, the comic and leaving

void CH14_DinningHall::onDialogSpeechMarkTriggered(Name dialog, Name mark) {
    if (isOneOf(dialog, {"DLG_CH14_D08_1", "DLG_CH14_D09"}) && isOneOf(mark, {"Q_LOOKING", "ADMIRAL_LOOKING"})) {
        playSound(mark == "Q_LOOKING" ? "Q_TURN_HEAD" : "ADMIRAL_TURN_HEAD");
        play(mark == "Q_LOOKING" ? "CHAR_Q" : "CHAR_ADMIRAL", "action_1").locked().thenLoop("idle_2");
    }
    if (dialog == "DLG_CH14_D02" && mark == "KAT_POINTS") {
        stopSound("KAT_SIT_TURN_HEAD");
        playSound("KAT_SHOW_HAND");
        play("CHAR_KAT", "action_1").locked().thenLoop("idle_2");
    }
}

void CH14_DinningHall::onDialogCompleted(Name dialog) {
    if (dialog == "DLG_CH14_D01") {
        playSound("KAT_TURNS_HEAD");
        play("CHAR_KAT", "action_1", 0).locked().then([this] { updateKatIdleState(); });
    }
    if (dialog == "DLG_CH14_D02") {
        enable("cr_cu_bandages");
        playSound("KAT_LOWER_HAND");
        play("CHAR_KAT", "action_2").locked().then([this] { updateKatIdleState(); });
    }
    if (dialog == "DLG_CH14_D03") setExitsLocked({"cr_garden", "cr_basement_hall", "cr_club_room", "cr_prev_scene"}, false);
    if (dialog == "DLG_CH14_D07") {
        enable("cr_smelling_salt_consumer");
        admiralMoves("action_1", "ADMIRAL_RAISE_HAND");
    }
    if (dialog == "DLG_CH14_D08_1") {
        enable("cr_handgun_consumer");
        admiralMoves("action_2", "ADMIRAL_NEED_GUN");
        profile().addNewSignificantForStoryChoiceVariant("B");
    }
    if (dialog == "DLG_CH14_D08_2") admiralMoves("action_4", "ADMIRAL_TURN_HEAD_BACK");
    if (dialog == "DLG_CH14_D09") {
        updateAdmiralIdleState();
        profile().addNewSignificantForStoryChoiceVariant("A");
    }
}

void CH14_DinningHall::onBlackBarFinish(Name text) {
    if (text == "BB_14_40") enable("cr_cu_qs_leg", "cr_peroxide_consumer", "cr_bandages_consumer");
    if (text == "BB_14_15") closeCU();
    // A quick player is a step ahead of these two. Once the box is taken, its close-up's closing goes on.
    if ((text == "BB_14_08" || text == "BB_14_10") && !(boxTaken && getCU())) continueStory();
}

void CH14_DinningHall::onCSStarted(Name cutscene) {
    LC_DinningHall::onCSStarted(cutscene);
    if (cutscene == "CS_Q_AWAKE") stopSound("KAT_SIT_TURN_HEAD");
}

void CH14_DinningHall::onCSFinishShowLastPage(Name cutscene) {
    LC_DinningHall::onCSFinishShowLastPage(cutscene);
    if (cutscene != "CS_Q_AWAKE") return;
    updateSceneStaticState();
    updateCharIdleStates();
    continueStory();
}

void CH14_DinningHall::onLeaveCurrentScene(Name) {
    if (isAllSaid() && once(katGone)) sendAway("CHAR_KAT");
}

const SceneLogic<CH14_DinningHall> ch14DinningHall{"DINNING_HALL", {"CH14"}};
