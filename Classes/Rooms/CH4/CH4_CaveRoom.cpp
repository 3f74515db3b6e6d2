/*
 * Runs the scene around the wardrobe: the rug, the wardrobe door, and the texts and photo that
 * follow what is found inside. Every entry rebuilds the picture from saved flags in
 * updateSceneStaticState, while updateSceneDynamicState picks the next text or camera shot. Taps,
 * closed closeups and finished texts set flags or call continueStory to move things on.
 */
#include "Classes/Rooms/CH4/CH4_CaveRoom.h"

#include "Classes/Phone/PhoneTypes.h"
#include "Classes/Sessions/Scripts/Room.h"

void CH4_CaveRoom::onLCLogicOpened() {
    // The catchers are enabled on the first entry only, so a rug catcher disabled later stays off.
    if (reportOnce("CAVE_SUITE_CH4_FIRST_ENTER")) enable("cr_cu_cupboard", "cr_caveroom_ho", "cr_bear");
    enableGestures("cr_bear");
    // Does what the end of the animation in moveRug would have done, in case the player left
    // before its callback ran.
    if (repair(movingRug)) disable("cr_bear");
    repairWardrobe();
    updateSceneStaticState();
    if (after("HO_CAVE_ROOM@TPL_1@COMPLETE") && once(searchClosed)) closeErrand("HO_CAVE_ROOM", "cr_caveroom_ho");
    continueStory();
}

void CH4_CaveRoom::updateSceneStaticState() {
    // Exactly one of the two is visible for either value of isSwapped.
    const auto swap = [this](Name first, Name second, bool isSwapped) {
        setShown(first, !isSwapped);
        setShown(second, isSwapped);
    };
    swap("ho_closed", "ho_open", buttonPressed);
    swap("clothes1", "clothes2", movingJacket.started);
    swap("polo1", "polo2", tshirtMoved);
    setShown("towel_patch_1", !towelMoved);
    play("anim_bear", movingRug.started ? "idle_1" : "idle_0");
    play("anim_door", doorOpen ? "idle_open" : "idle_closed");
}

void CH4_CaveRoom::updateSceneDynamicState() {
    const bool gavePin = after("GIVE_PIN@CHOICE");
    // The first condition that holds wins, so the order of these lines is the order of priority.
    if (between("DLG_CH4_D1@END", "BB_4_1@END")) return showStoryBBT("BB_4_1");
    // With GIVE_PIN chosen, the jacket must have been checked. With LEAVE_PIN chosen, the glossy
    // pin must have been used.
    if (((gavePin && jacketChecked) || isPinSpent()) && before("BB_4_5@END")) return showStoryBBT("BB_4_5");
    if (after("BB_4_5@END") && !hasPhoto()) return runCameraWithTemplate(gavePin ? "CAVE_SUITE_EVIDENCES_GIVE_PIN" : "CAVE_SUITE_EVIDENCES_LEAVE_PIN");
    if (between("DISPLAY_BOX@TAKEN", "BB_4_47@END")) return showStoryBBT("BB_4_47");
    if (buttonPressed && before("BB_4_6@END")) return showStoryBBT("BB_4_6");
}

// --- Taps

void CH4_CaveRoom::onCatcherClickUp(Name catcher) {
    // The open door stands on the rug.
    if (catcher == "cr_bear" && !doorOpen) moveRug();
    if (catcher != "cr_cu_cupboard") return;
    // The first paid tap only opens the door; a later tap opens the closeup.
    if (doorOpen) return void(openCloseupFrom("cu_cupboard"));
    if (!inventory().payForLocationInteraction()) return;
    doorOpen.set();
    play("anim_door", "action_open").then([this] { play("anim_door", "idle_open"); });
    playSound("WARDROBE_OPEN");
}

void CH4_CaveRoom::moveRug() {
    // The started check comes before the payment, so tapping again during the animation costs
    // nothing.
    if (movingRug.started || !inventory().payForLocationInteraction()) return;
    begin(movingRug);
    playSound("BEAR_CARPET_MOVE");
    play("anim_bear", "action").then([this] {
        play("anim_bear", "idle_1");
        disable("cr_bear");
        finish(movingRug);
    });
    // Does not wait for the rug animation. The scene below unlocks only if the button was pressed
    // first.
    buttonPressed ? unlockScene("HO_CAVE_ROOM") : showIdleBBT("BB_4_2");
}

void CH4_CaveRoom::onSceneTeleportDisabledClick(QVSceneTeleport* teleport) {
    if (teleport && teleport->checkTeleportSceneID("HO_CAVE_ROOM")) showIdleBBT("BB_4_2");
}

void CH4_CaveRoom::onIBItemAdded(Name item) {
    LC_CaveRoom::onIBItemAdded(item);
    if (item == "DISPLAY_BOX") continueStory();
}

void CH4_CaveRoom::onCloseupClosed(Name closeup) {
    if (closeup != "cu_cupboard") return;
    // Without the button, the wardrobe stays open and only the clothes and towel are redrawn.
    if (!buttonPressed) return updateSceneStaticState();
    play("anim_door", "action_closed");
    playSound("WARDROBE_CLOSE");
    hide("ho_closed");
    show("ho_open", "button_press");
    continueStory();
}

// --- Texts and the photo

void CH4_CaveRoom::onBlackBarFinish(Name text) {
    if (isOneOf(text, {"BB_4_3", "BB_4_4", "BB_4_5"})) continueStory();
    if (text == "BB_4_9") closeCU();
    // The text may end after the closeup has gone, hence the check on its name.
    if (text == "BB_4_58" && !zoomedOut && checkCUName("cu_cupboard")) zoomOut();
}

void CH4_CaveRoom::onPhoneFinishOpen(ePhoneGuiScreenType screen, const BValue&) {
    if (screen != PGST_CAMERA) return;
    closeCU();
    if (after("BB_4_5@END") && after("GIVE_PIN@CHOICE")) saveVariant("B");
}

void CH4_CaveRoom::onCameraTemplateFinish(Name photo) {
    if (!isOneOf(photo, {"CAVE_SUITE_EVIDENCES_GIVE_PIN", "CAVE_SUITE_EVIDENCES_LEAVE_PIN"})) return;
    // onPhoneFinishOpen closed the closeup for the camera, so it is opened again before its
    // catcher is enabled.
    openCloseupFrom("cu_cupboard");
    enable(cu("cr_move_tshirt"));
}

const SceneLogic<CH4_CaveRoom> ch4CaveRoom{"CAVE_ROOM", {"CH4"}};
