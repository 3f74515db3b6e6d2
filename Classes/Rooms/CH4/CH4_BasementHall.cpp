/*
 * Runs the basement hall while the Admiral and Bird wait at the security door. Opening the scene
 * first brings the two in if the story calls for them, then sets the lamp, door and poses, and
 * last lets the story go on. Dialogs come one at a time; their marks and endings move the two from
 * pose to pose and lead into the door's close-up. Progress is read from flags and story points, so
 * the same poses can be rebuilt whenever the scene is opened again.
 */
#include "Classes/Rooms/CH4/CH4_BasementHall.h"

#include "Classes/Sessions/Scripts/Room.h"

void CH4_BasementHall::onLCLogicOpened() {
    setCUStateFunc("cu_security_door", [this] { updateCUSecurityDoorState(); });
    sideScenesDependences();
    // Must be set before updateSceneStaticState reads it for the open door's loop. In the same way
    // the characters are placed before updateCharsIdleStates, which does nothing until
    // placedAtFirst is set.
    if (isDoorCompleted()) doorSwung.set();
    updateSceneStaticState();
    updateCharsIdleStates();
    continueStory();
}

// The two come back for each find.
void CH4_BasementHall::sideScenesDependences() {
    const auto gather = [this](bool isDue, const Flag& placed) {
        // isDue has to stand first: once() spends the flag, and a flag spent too early would keep
        // the two from coming back later.
        if (isDue && once(placed)) placeHere({"CHAR_BIRD", "CHAR_ADMIRAL"});
    };
    gather(after("DLG_CH4_D2@END"), placedAtFirst);
    gather(hasFoundCard(), placedForCard);
    gather(hasFoundCode(), placedForCode);
    gather(hasFoundCard() && hasFoundCode(), placedForBoth);
}

void CH4_BasementHall::updateSceneStaticState() {
    // The open look ends with CU_FOOTAGE_END, although isDoorCompleted() stays true: the lamp is
    // red again, the door takes idle_1 and both lock pieces are hidden.
    const bool isOpen = between("CU_SECURITY_DOOR_COMPLETED", "CU_FOOTAGE_END");
    switchLamp(isOpen ? "change_green" : "change_red");
    loop("anim_door_right", {{!isOpen, "idle_1"}, {doorSwung, "idle_2"}});
    setShown("door_lock_card", between("KEY_CARD@USED", "CU_FOOTAGE_END"));
    setShown("door_lock_code", between("SECURITY_CODE@USED", "CU_FOOTAGE_END"));
}

void CH4_BasementHall::switchLamp(Name track) {
    act("anim_flicker", track).then([this] { act("anim_flicker", "light"); });
}

void CH4_BasementHall::updateCharsIdleStates() {
    if (!placedAtFirst) return;
    const bool triesLock = before("DLG_CH4_D3@END");
    // With a find that hasn't been tried yet they look at Radoz; else they ponder.
    const bool expects = hasFoundCard() ? hasFoundCode() || before("DLG_CH4_D3_01@END") : hasFoundCode() && before("DLG_CH4_D3_02@END");
    // With only the card found, Bird has idle_1 and the Admiral idle_2 until DLG_CH4_D3_01 ends,
    // then idle_2 and idle_3. Finding the code as well brings the first pair back.
    loop("CHAR_BIRD", triesLock || expects ? "idle_1" : "idle_2");
    loop("CHAR_ADMIRAL", {{triesLock, "idle_1"}, {expects, "idle_2"}, {true, "idle_3"}});
    if (isDoorCompleted()) setSlotShown("CHAR_ADMIRAL", "door_m18", false);
    setShown("right_door_patch_1", triesLock);
    if (triesLock) playSound("ADMIRAL_TRIES_THE_LOCK");
}

void CH4_BasementHall::onAnimateSceneAppearanceEnded() {
    LC_BasementHall::onAnimateSceneAppearanceEnded();
    if (after("CS_FOOTAGE_REVEAL@END")) reportOnce("CS_FOOTAGE_REVEAL_END");
}

// At most one step is taken per call, and the order is the priority. With both finds made and
// neither discussed, DLG_CH4_D6 runs first and DLG_CH4_D4 is left for a later call.
void CH4_BasementHall::updateSceneDynamicState() {
    if (between("DLG_CH4_D2@END", "DLG_CH4_D3@END")) return runStoryDialog("DLG_CH4_D3");
    if (hasFoundCard() && before("DLG_CH4_D6@END")) return runStoryDialog("DLG_CH4_D6");
    if (hasFoundCode() && before("DLG_CH4_D4@END")) return runStoryDialog("DLG_CH4_D4");
    if (!isDoorCompleted() && between("KEY_CARD@USED", "DLG_CH4_D3_01@END")) return runStoryDialog("DLG_CH4_D3_01");
    if (!isDoorCompleted() && between("CODE_ENTERED_SUCCESSFUL", "DLG_CH4_D3_02@END")) return runStoryDialog("DLG_CH4_D3_02");
    if (isDoorCompleted() && once(lampSwitched)) return switchLamp("change_green");
}

// --- Characters

void CH4_BasementHall::moveAdmiral(Name action, Name rest, Name sound) {
    hide("right_door_patch_1");
    play("CHAR_ADMIRAL", action).thenLoop(rest);
    playSound(sound);
}

void CH4_BasementHall::onQVCharSATouched(Name character, Name) {
    const auto answer = [&](Name admiral, Name bird) {
        if (character == "CHAR_ADMIRAL") runIdleDialog(admiral);
        if (character == "CHAR_BIRD") runIdleDialog(bird);
    };
    // The first matching stage answers, so later stages stand above earlier ones. With the card
    // used and no code found, the checks fall through to the last line; before any stage applies,
    // a touch starts no dialog.
    if (isDoorCompleted()) return answer("DLG_CH4_IDLE_ADMIRAL_04", "DLG_CH4_IDLE_BIRD_06");
    if (hasFoundCard() && hasFoundCode()) return answer("DLG_CH4_IDLE_ADMIRAL_11", "DLG_CH4_IDLE_BIRD_02");
    if (hasFoundCard() && before("KEY_CARD@USED")) return answer("DLG_CH4_IDLE_ADMIRAL_10", "DLG_CH4_IDLE_BIRD_10");
    if (hasFoundCode() && before("CODE_ENTERED_SUCCESSFUL")) return answer("DLG_CH4_IDLE_ADMIRAL_09", "DLG_CH4_IDLE_BIRD_12");
    if (between("NEED_KEY_CARD@CHOICE", "CS_FRIDGE_REVEAL@END")) return answer("DLG_CH4_IDLE_ADMIRAL_03", "DLG_CH4_IDLE_BIRD_05");
    if (hasFoundCard() || after("NEED_CODE@CHOICE")) return answer("DLG_CH4_IDLE_ADMIRAL_02", "DLG_CH4_IDLE_BIRD_04");
}

void CH4_BasementHall::onSpineAnimTrackComplete(Name node, Name track) {
    LC_BasementHall::onSpineAnimTrackComplete(node, track);
    // The sound is started again whenever idle_1 completes, which keeps it in step with the
    // Admiral's loop until another track takes over.
    if (node == "c_admiral" && track == "idle_1") playSound("ADMIRAL_TRIES_THE_LOCK");
}

void CH4_BasementHall::onSceneTeleportDisabledClick(QVSceneTeleport* teleport) {
    LC_BasementHall::onSceneTeleportDisabledClick(teleport);
    if (teleport && teleport->checkTeleportSceneID("SECURITY") && between("DLG_CH4_D3@END", "CU_FOOTAGE_END")) showIdleBBT("BB_4_11");
}

// --- Dialogs

void CH4_BasementHall::onDialogSpeechMarkTriggered(Name dialog, Name mark) {
    if (dialog != "DLG_CH4_D3" || mark != "CHANGE_POSE") return;
    // During DLG_CH4_D3 he goes from idle_1 through action_1 to idle_2; the dialog's end takes him
    // on through action_2 to idle_3, the pose updateCharsIdleStates gives him when no find is
    // waiting.
    moveAdmiral("action_1", "idle_2", "ADMIRAL_MOVES_FROM_THE_DOOR");
    stopSound("ADMIRAL_TRIES_THE_LOCK");
}

void CH4_BasementHall::onDialogCompleted(Name dialog) {
    if (isOneOf(dialog, {"DLG_CH4_D3", "DLG_CH4_D3_01", "DLG_CH4_D3_02"})) {
        play("CHAR_BIRD", "action_1").thenLoop("idle_2");
        moveAdmiral("action_2", "idle_3", "ADMIRAL_TO_THINKING_POSITION");
    }
    if (isOneOf(dialog, {"DLG_CH4_D4", "DLG_CH4_D6"})) {
        enable("cr_cu_security_door");
        openCloseupFrom("cu_security_door");
    }
}

void CH4_BasementHall::onLeaveCurrentScene(Name) {
    // once() comes last so that leaving too early doesn't spend the flag. Bird goes ahead by this
    // line a single time, even if a later find has brought him back.
    if (after("DLG_CH4_D3@END") && after("NEED_KEY_CARD@CHOICE") && once(birdWentAhead)) dismiss("CHAR_BIRD", "State1");
    if (!isDoorCompleted() || !once(bothGone)) return;
    for (const char* character : {"CHAR_BIRD", "CHAR_ADMIRAL"}) dismiss(character, "State1");
}

const SceneLogic<CH4_BasementHall> ch4BasementHall{"BASEMENT_HALL", {"CH4"}};
