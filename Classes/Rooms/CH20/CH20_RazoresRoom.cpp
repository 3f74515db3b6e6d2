#include "Classes/Rooms/CH20/CH20_RazoresRoom.h"

#include "Classes/Phone/PhoneTypes.h"
#include "Classes/Sessions/Scripts/Room.h"
#include "corvel/view/BGDHelper.h"
#include "corvel/view/NModulePolygons.h"

void CH20_RazoresRoom::onLCLogicOpened() {
    setCUStateFunc("cu_razore_body", [this] { updateCURazoreBody(); });
    sideScenesDependencies();
    updateSceneStaticState();
    updateCharIdleStates();
    updateKatPoly();
    completeHints();
    continueStory();
}

void CH20_RazoresRoom::sideScenesDependencies() {
    if (after("CS_RED_SHEETS@END") && once(allPlaced)) return placeHere({"CHAR_KAT", "CHAR_ZIVUZ", "CHAR_RAZORE", "CHAR_VOVIR"});
    if (before("CANE@TAKEN") || !once(backWithCane)) return;
    enable("cr_cu_cane_consumer", "cr_cu_table_corner");
    setCharState("CHAR_KAT", "State2");
    sendAway("CHAR_VOVIR");
}

void CH20_RazoresRoom::updateSceneStaticState() {
    show("pillow");
    setShown("pillow_patch", !feathersShifted);
    setShown("razore_hand", !handMoved);
    setShown("razore_hand_m", handMoved);
    setShown("razore_hair", !hairMoved);
    setShown("razore_hair_m", hairMoved);
    setShown("table_patch", !blackKeyTaken);
    setShown("table_lamp", !lampMoved);
    setShown("table_lamp_moved", lampMoved);
    if (after("BLACK_USB@TAKEN")) disable("cr_cu_brocken_laptop");
    if (after("BB_20_02@END")) disable("cr_cu_ripped_pillow");
    if (after("BB_20_23@END")) disable("cr_cu_razore_body");
}

void CH20_RazoresRoom::updateCharIdleStates() {
    const bool isKatTurned = between("BB_20_39@END", "DLG_CH20_05@END") || (after("DLG_CH20_08@END") && !zivuzGone) || (after("DLG_CH20_11@END") && !roomDone);
    loop("CHAR_KAT", isKatTurned ? "idle_2" : "idle_1");
    const bool wantsKeys = after("DLG_CH20_07@END") && !keysGiven;
    const bool isZivuzTurned = between("CAMERA@RIPPED_PILLOW@END", "DLG_CH20_05@END") || after("DLG_CH20_06@END");
    loop("CHAR_ZIVUZ", {{wantsKeys, "idle_3"}, {isZivuzTurned, "idle_2"}, {true, "idle_1"}});
    loop("CHAR_VOVIR", "idle_1");
    updateKeysInHand();
}

// She can be tapped where she is in her present pose.
void CH20_RazoresRoom::updateKatPoly() {
    BSpineAnimation* kat = isHere("CHAR_KAT", "State2") ? nodeOf<BSpineAnimation>("CHAR_KAT") : nullptr;
    NModulePolygons* polygons = kat ? BGDHelper::getModulePolygons(kat, false) : nullptr;
    if (!polygons) return;
    const std::string pose = kat->getCurTrackName(), outline = firstOf({{pose == "idle_1", "POLY1"}, {pose == "idle_2", "POLY2"}});
    if (polygons->isPolyExists(outline)) polygons->addPoly("POLY", polygons->getPoly(outline));
}

void CH20_RazoresRoom::updateKeysInHand() {
    setSlotShown("CHAR_ZIVUZ", "blue_idle", after("LOST_SECURITY_KEY@USED"));
    setSlotShown("CHAR_ZIVUZ", "black_idle", after("BLACK_USB@USED"));
}

void CH20_RazoresRoom::updateSceneDynamicState() {
    if (between("CS_RED_SHEETS@END", "DLG_CH20_02@END")) return runStoryDialog("DLG_CH20_02");
    if (between("DLG_CH20_02@END", "CAMERA@CRIME_SCENE@END")) return runCameraWithTemplate("CRIME_SCENE");
    if (between("CAMERA@CRIME_SCENE@END", "DLG_CH20_03@END")) return runStoryDialog("DLG_CH20_03");
    if (between("BB_20_23@END", "CAMERA@THREE_WOUNDS@END")) return runCameraWithTemplate("THREE_WOUNDS");
    if (between("CAMERA@THREE_WOUNDS@END", "DLG_CH20_04@END")) return runStoryDialog("DLG_CH20_04");
    if (between("DLG_CH20_04@END", "BB_20_39@END")) {
        enable("cr_cu_ripped_pillow");
        return showStoryBBT("BB_20_39");
    }
    if (between("BB_20_02@END", "CAMERA@RIPPED_PILLOW@END")) return runCameraWithTemplate("RIPPED_PILLOW");
    if (between("CAMERA@RIPPED_PILLOW@END", "DLG_CH20_05@END")) return runStoryDialog("DLG_CH20_05");
    if (between("BLACK_USB@TAKEN", "BB_20_15@END")) return showStoryBBT("BB_20_15");
    if (between("BB_20_15@END", "BB_20_06@END")) {
        enable("cr_cu_table_corner");
        return showStoryBBT("BB_20_06");
    }
    if (between("BB_20_07@END", "BB_20_42@END")) return showStoryBBT("BB_20_42");
    if (between("LOST_SECURITY_KEY@TAKEN", "BB_20_11@END")) return showStoryBBT("BB_20_11");
    if (keysGiven && before("DLG_CH20_08@END")) return runStoryDialog("DLG_CH20_08");
    if (between("BB_20_12@END", "DLG_CH20_11@END")) return runStoryDialog("DLG_CH20_11");
    if (between("CARTRIDGE@TAKEN", "DLG_CH20_12@END")) return runStoryDialog("DLG_CH20_12");
}

// --- Characters

void CH20_RazoresRoom::katMoves(Name action) {
    play("CHAR_KAT", action).thenLoop(action == "action_1" ? "idle_2" : "idle_1").then([this] { updateKatPoly(); });
}

void CH20_RazoresRoom::zivuzMoves(Name action, Name idle) {
    play("CHAR_ZIVUZ", action).thenLoop(idle).then([this] { updateKeysInHand(); });
}

void CH20_RazoresRoom::onQVCharSATouched(Name character, Name) {
    if (character == "CHAR_ZIVUZ") talkToZivuz();
    if (character == "CHAR_KAT")
        chat({{after("DLG_CH20_12@END"), "DLG_CH20_IDLE_KAT_07"},
              {after("DLG_CH20_11@END"), "DLG_CH20_IDLE_KAT_06"},
              {after("CANE@TAKEN"), "DLG_CH20_IDLE_KAT_05"},
              {after("DLG_CH20_05@END"), "DLG_CH20_IDLE_KAT_04"},
              {after("DLG_CH20_04@END"), "DLG_CH20_IDLE_KAT_03"},
              {after("DLG_CH20_03@END"), "DLG_CH20_IDLE_KAT_02"}});
}

void CH20_RazoresRoom::talkToZivuz() {
    if (between("BB_20_42@START", "DLG_CH20_06@END")) return runStoryDialog("DLG_CH20_06");
    if (between("BB_20_11@START", "DLG_CH20_07@END")) return runStoryDialog("DLG_CH20_07");
    chat({{between("DLG_CH20_03@END", "DLG_CH20_04@END"), "DLG_CH20_IDLE_ZIVUZ_01"},
          {between("DLG_CH20_04@END", "DLG_CH20_05@END"), "DLG_CH20_IDLE_ZIVUZ_02"},
          {between("DLG_CH20_05@END", "BB_20_07@END"), "DLG_CH20_IDLE_ZIVUZ_03"},
          {between("DLG_CH20_06@END", "BB_20_11@START"), "DLG_CH20_IDLE_ZIVUZ_04"},
          {between("DLG_CH20_07@END", "DLG_CH20_08@END"), "DLG_CH20_IDLE_ZIVUZ_05"},
          {after("DLG_CH20_08@END"), "DLG_CH20_IDLE_ZIVUZ_06"}});
}

// --- Items

void CH20_RazoresRoom::onIBItemAdded(Name item) {
    LC_RazoresRoom::onIBItemAdded(item);
    if (item == "LOST_SECURITY_KEY") disable("cr_cu_table_corner");
    if (item == "BLACK_USB") disable("cr_cu_brocken_laptop");
    if (isOneOf(item, {"LOST_SECURITY_KEY", "BLACK_USB", "CARTRIDGE"})) continueStory();
}

void CH20_RazoresRoom::onInvItemConsumed(Name item) {
    if (item == "LOST_SECURITY_KEY") giveKey("cr_lost_sec_key_consumer", "blue");
    if (item == "BLACK_USB") giveKey("cr_black_usb_consumer", "black");
    if (item == "CANE") {
        openCloseupFrom("cu_table_corner");
        disable("cr_cu_cane_consumer");
    }
    updateSceneStaticState();
    continueStory();
}

void CH20_RazoresRoom::giveKey(Name catcher, Name colour) {
    disable(catcher);
    if (before(colour == "blue" ? "BLACK_USB@USED" : "LOST_SECURITY_KEY@USED")) return zivuzMoves("action_" + colour, "idle_3");
    keysGiven.set();
    zivuzMoves("action_6_" + colour, "idle_2");
    updateKeysInHand();
}

// --- Photos, dialogs, texts and leaving

void CH20_RazoresRoom::onPhoneFinishOpen(ePhoneGuiScreenType screen, const BValue&) {
    if (screen == PGST_CAMERA && getCU()) closeCU();
}

void CH20_RazoresRoom::onCameraTemplateFinish(Name photo) {
    if (photo == "RIPPED_PILLOW") zivuzMoves("action_1", "idle_2");
    continueStory();
}

void CH20_RazoresRoom::onDialogStarts(Name dialog) {
    if (dialog == "DLG_CH20_06") zivuzMoves("action_1", "idle_2");
    if (dialog == "DLG_CH20_11") katMoves("action_1");
}

void CH20_RazoresRoom::onDialogSpeechMarkTriggered(Name dialog, Name mark) {
    if (dialog == "DLG_CH20_02" && mark == "POSE_1") katMoves("action_1");
    if (mark != "CHANGE_POSE") return;
    if (dialog == "DLG_CH20_02") zivuzMoves("action_1", "idle_2");
    if (dialog == "DLG_CH20_08") katMoves("action_1");
}

void CH20_RazoresRoom::onDialogCompleted(Name dialog) {
    if (dialog == "DLG_CH20_02" || dialog == "DLG_CH20_05") {
        katMoves("action_2");
        zivuzMoves("action_2", "idle_1");
    }
    if (dialog == "DLG_CH20_03") enable("cr_cu_razore_body");
    if (dialog == "DLG_CH20_05") enable("cr_cu_brocken_laptop");
    if (dialog == "DLG_CH20_07") {
        enable("cr_black_usb_consumer", "cr_lost_sec_key_consumer");
        zivuzMoves("action_3", "idle_3");
    }
    if (dialog == "DLG_CH20_11") openErrand("HO_RAZORES_ROOM", "cr_razores_room_ho");
    continueStory();
}

void CH20_RazoresRoom::onBlackBarFinish(Name text) {
    // The other wound may have been uncovered meanwhile.
    if (text == "BB_20_21" || text == "BB_20_25")
        act(cu("anim_clipper"), "zoom_out").locked().then([this] { checkCUName("cu_razore_body") ? lookAtWounds() : checkCURazoreBodyLogicFinished(); });
    if (text == "BB_20_01" || text == "BB_20_23") checkCURazoreBodyLogicFinished();
    if (text == "BB_20_02" || text == "BB_20_23") updateSceneStaticState();
    if (text == "BB_20_02" || text == "BB_20_15") continueStory();
    // The player may have shut the close-up while it was showing.
    if (text == "BB_20_07")
        act(cu("anim_clipper_corner"), "zoom_out").locked().then([this] {
            if (!getCU()) continueStory();
        });
    if (text == "BB_20_10") closeCU();
    if (text == "BB_20_39") katMoves("action_1");
}

void CH20_RazoresRoom::onCSEnded(Name cutscene) {
    LC_RazoresRoom::onCSEnded(cutscene);
    if (cutscene != "CS_RED_SHEETS") return;
    sideScenesDependencies();
    updateSceneStaticState();
    updateCharIdleStates();
    continueStory();
}

void CH20_RazoresRoom::onLeaveCurrentScene(Name) {
    if (after("DLG_CH20_08@END") && !zivuzGone) {
        if (dismiss("CHAR_ZIVUZ", "State1")) zivuzGone.set();
        report("CH20_RAZORE_SUITE_LEAVE");
    }
    if (after("DLG_CH20_12@END")) roomDone.set();
}

const SceneLogic<CH20_RazoresRoom> ch20RazoresRoom{"RAZORES_ROOM", {"CH20"}};
