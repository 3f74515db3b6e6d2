/*
 * Runs a series of hearings in one room, with the story flags deciding who is present and what
 * happens next. Each opening brings in those who are due, restores their poses and continues the
 * story. Dialogs enable catchers, used items set off movements and further dialogs, and leaving
 * clears the room for the next group. Suspects go through a common sequence of opening dialog,
 * photo and closing dialog, while the Admiral and Q have steps of their own.
 */
#include "Classes/Rooms/CH21/CH21_MasterSuite.h"

#include "Classes/Sessions/Scripts/Room.h"

void CH21_MasterSuite::onLCLogicOpened() {
    // Placing comes first, because posing passes over whoever is absent. In the other order,
    // newcomers would stand without their restored pose.
    sideScenesDependencies();
    updateCharIdleStates();
    continueStory();
}

// One group comes in at each opening.
void CH21_MasterSuite::sideScenesDependencies() {
    // The Admiral comes twice, with a flag for each visit. At the second, admiralIn is already
    // set, so the left side fails and DLG_CH21_D12 with admiralRecalled lets him in.
    if ((after("DLG_CH21_D07@END") && once(admiralIn)) || (after("DLG_CH21_D12@END") && once(admiralRecalled))) {
        placeHere("CHAR_ZIVUZ", "State2");
        return placeHere("CHAR_ADMIRAL");
    }
    // Diruzo also comes twice: first for the talk that yields the key, under diruzoIn, and after
    // DLG_CH21_D18 for her hearing proper, under diruzos.begun.
    if (suspects::diruzo.isCalled() && once(diruzoIn)) return bringIn(suspects::diruzo);
    if (after("DLG_CH21_D18@END") && once(diruzos.begun)) return bringIn(suspects::diruzo);
    for (const Hearing* hearing : {&zods, &birds})
        if (hearing->suspect.isCalled() && once(hearing->begun)) return bringIn(hearing->suspect);
    if (after("DLG_CH21_D22@END") && once(qIn)) return placeHere({"CHAR_ZIVUZ", "CHAR_KAT", "CHAR_Q"});
    if (after("DLG_CH21_D35@END") && once(qRecalled)) {
        placeHere({"CHAR_ZIVUZ", "CHAR_KAT", "CHAR_Q"});
        return placeHere("CHAR_ADMIRAL", "State2");
    }
}

void CH21_MasterSuite::bringIn(const Suspect& suspect) {
    placeHere(suspect.character());
    // Kat joins Zivuz just for the last hearing when this helper is used; otherwise he comes
    // alone, in State2.
    isLastHearing() ? placeHere({"CHAR_KAT", "CHAR_ZIVUZ"}) : placeHere("CHAR_ZIVUZ", "State2");
}

// The steps stand in story order, and the first that is due starts and ends the call, so two
// dialogs don't start together. When none is due, the scene waits for the player.
void CH21_MasterSuite::updateSceneDynamicState() {
    if (admiralIn && before("DLG_CH21_D08@END")) return runStoryDialog("DLG_CH21_D08");
    if (between("HANDGUN_NEW@USED", "DLG_CH21_D09@END")) return runStoryDialog("DLG_CH21_D09");
    if (between("ADMIRALS_KNIFE@USED", "DLG_CH21_D10@END")) return runStoryDialog("DLG_CH21_D10");
    if (admiralRecalled && before("DLG_CH21_D13@END")) return runStoryDialog("DLG_CH21_D13");
    if (diruzoIn && before("DLG_CH21_D15@END")) return runStoryDialog("DLG_CH21_D15");
    if (between("GOTHIC_SUITE_KEY@TAKEN", "DLG_CH21_D15_01@END")) return runStoryDialog("DLG_CH21_D15_01");
    for (const Hearing* hearing : hearings)
        if (goOnWith(*hearing)) return;
    if (qIn && before("DLG_CH21_D23@END")) return runStoryDialog("DLG_CH21_D23");
    // The wrench must be in hand, not merely found at some time. Without it nothing starts here,
    // and Q and the others go on waiting.
    if (qRecalled && holds("BROKEN_WRENCH") && before("DLG_CH21_D25@END")) return runStoryDialog("DLG_CH21_D25");
    if (between("BROKEN_WRENCH@USED", "DLG_CH21_D26_1@END")) return runStoryDialog("DLG_CH21_D26_1");
    if (between("DLG_CH21_D26_1@END", "CAMERA@Q_QUESTIONED@END")) return runCameraWithTemplate("Q_QUESTIONED");
    if (between("CAMERA@Q_QUESTIONED@END", "DLG_CH21_D26@END")) return runStoryDialog("DLG_CH21_D26");
}

// Starts the next step of one hearing and returns true, or returns false if it hasn't begun or is
// done, so that the caller tries the next. A seated suspect without a photo gets the camera; once
// photographed, the same call picks the closing dialog. isLastHearing changes both the photo and
// that dialog.
bool CH21_MasterSuite::goOnWith(const Hearing& hearing) {
    const Suspect& suspect = hearing.suspect;
    if (!hearing.begun || suspect.isDone()) return false;
    if (!suspect.isSeated()) runStoryDialog(suspect.opening);
    else if (!suspect.isPhotographed()) runCameraWithTemplate(suspect.photo(isLastHearing()));
    else runStoryDialog(isLastHearing() ? suspect.lastWords : suspect.questions);
    return true;
}

// --- Items

void CH21_MasterSuite::onCatcherClickUp(Name catcher) {
    if (catcher != "cr_gothic_key") return;
    // The catcher is closed before the key is given, so another click can't hand out a second one.
    disable(catcher);
    keyGiven.set();
    move("CHAR_DIRUZO", "action_3");
    receive("GOTHIC_SUITE_KEY");
    checkReceivedItems();
}

void CH21_MasterSuite::onIBItemAdded(Name item) {
    LC_MasterSuite::onIBItemAdded(item);
    // Of the items added here, just the key moves the story on at once, to DLG_CH21_D15_01.
    if (item == "GOTHIC_SUITE_KEY") continueStory();
}

void CH21_MasterSuite::onInvItemConsumed(Name item) {
    if (item == "HANDGUN_NEW") {
        disable("cr_handgun_consumer");
        move("CHAR_ZIVUZ", "action_take_gun");
    } else if (item == "ADMIRALS_KNIFE") {
        disable("cr_knife_consumer");
        move("CHAR_ZIVUZ", "action_take_knife");
    } else if (item == "BROKEN_WRENCH") {
        disable("cr_broken_wrench_consumer");
        move("CHAR_Q", "action_3");
        move("CHAR_KAT", "action_2");
    } else {
        // Leaving early for other items keeps them from reaching the shared ending, where the
        // Admiral moves and the story continues.
        return;
    }
    move("CHAR_ADMIRAL", "action_2");
    continueStory();
}

// --- Dialogs and leaving

void CH21_MasterSuite::onDialogStarts(Name dialog) {
    if (dialog == "DLG_CH21_D13") move("CHAR_ADMIRAL", "action_1");
    if (dialog == "DLG_CH21_D26_1") move("CHAR_ZIVUZ", "action_2");
}

// Dialogs followed by a player's action enable its catcher and stop there. Those followed by
// another automatic step call continueStory. A new dialog has to be added to the right branch, or
// the hearing would halt after it.
void CH21_MasterSuite::onDialogCompleted(Name dialog) {
    if (dialog == "DLG_CH21_D08") {
        move("CHAR_ZIVUZ", "action_3");
        move("CHAR_ADMIRAL", "action_1");
        enable("cr_handgun_consumer");
    } else if (dialog == "DLG_CH21_D09") {
        move("CHAR_ZIVUZ", "action_3");
        enable("cr_knife_consumer");
    } else if (dialog == "DLG_CH21_D13") {
        move("CHAR_ZIVUZ", "action_1");
    } else if (dialog == "DLG_CH21_D15") {
        move("CHAR_ZIVUZ", "action_1");
        move("CHAR_DIRUZO", "action_2");
        enable("cr_gothic_key");
    } else if (dialog == "DLG_CH21_D25") {
        move("CHAR_Q", "action_2");
        enable("cr_broken_wrench_consumer");
    } else if (isOneOf(dialog, {"DLG_CH21_D32", "DLG_CH21_D33", "DLG_CH21_D34", "DLG_CH21_D26_1"})) {
        move("CHAR_ZIVUZ", "action_1");
        move("CHAR_KAT", "action_1");
        continueStory();
    } else if (isOneOf(dialog, {"DLG_CH21_D19", "DLG_CH21_D21", "DLG_CH21_D28", "DLG_CH21_D29", "DLG_CH21_D30", "DLG_CH21_D31"})) {
        continueStory();
    }
}

void CH21_MasterSuite::onBeforeTeleportToScene(std::string& scene, std::string& mode) {
    // The test passes each suspect's lastWords to hasEnded. Once one of those dialogs is over, a
    // trip to the study is turned into the next chapter by changing mode through its reference.
    if (scene != "STUDY" || std::ranges::none_of(suspects::all, Suspect::hasEnded, &Suspect::lastWords)) return;
    mode = "CH22";
    enterChapter("CH22");
}

// One group goes out each time.
void CH21_MasterSuite::onLeaveCurrentScene(Name) {
    // In these tests once stands last, so a flag is spent just when its group is due. After
    // DLG_CH21_D13, leftForSecurity is already set from the earlier exit, so the first line fails
    // and the second takes out Zivuz and the Admiral.
    if (after("DLG_CH21_D10@END") && once(leftForSecurity)) return seeOut({"CHAR_ZIVUZ"});
    if (after("DLG_CH21_D13@END") && once(admiralOut)) return seeOut({"CHAR_ZIVUZ", "CHAR_ADMIRAL"});
    if (after("DLG_CH21_D15_01@END") && once(leftForGothicSuite)) return seeOut({"CHAR_ZIVUZ"});
    for (const Hearing* hearing : {&zods, &diruzos, &birds})
        if (hearing->suspect.isDone() && once(hearing->cleared)) return seeOut({"CHAR_ZIVUZ", hearing->suspect.character().c_str(), "CHAR_KAT"});
    if (after("DLG_CH21_D26@END") && once(qOut)) return seeOut({"CHAR_ZIVUZ", "CHAR_ADMIRAL", "CHAR_KAT", "CHAR_Q"});
}

void CH21_MasterSuite::seeOut(Names characters) {
    for (const char* character : characters) removeCharFromCurrentScene(character);
}

const SceneLogic<CH21_MasterSuite> ch21MasterSuite{"MASTER_SUITE", {"CH21"}};
