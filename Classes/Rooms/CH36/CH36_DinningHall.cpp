/*
 * Carries the dinner from its first dialog to the comic that leads into CH37.
 * updateSceneDynamicState holds the order of steps as windows between story points, and the
 * handlers call continueStory as dialogs, comics, the title card and the drink's animation finish.
 * In two stretches it waits for the player: for the drink, and for the two notes with their
 * puzzle. What was placed, posed or laid down is restored on opening before the story goes on.
 */
#include "Classes/Rooms/CH36/CH36_DinningHall.h"

#include "Classes/Data/DataHelper.h"
#include "Classes/Data/DataManager.h"
#include "Classes/Sessions/Scripts/Room.h"
#include "corvel/game/BGameManager.h"
#include "corvel/text/BStringManager.h"

void CH36_DinningHall::onLCLogicOpened() {
    initMGLanguageMode();
    // Characters are placed before they are posed, and both are done before a dialog or comic can
    // start.
    sideScenesDependencies();
    updateCharsIdleStates();
    updateSceneStaticState();
    continueStory();
}

// The notes are compared in the player's language, where the puzzle has a mode of that name.
void CH36_DinningHall::initMGLanguageMode() {
    const BStringManager* strings = BGameManager::getInstance()->getStringManager();
    if (!strings) return;
    const std::string code = dataHelper::upperCase(BStringManager::getLanguageCodeFromLanguageType(strings->getLanguageType()));
    const sSceneInfo* puzzle = DataManager::getInstance().getSceneInfo(handwriting);
    // The first true row wins. "KR" without a mode of its own becomes "KO", and other codes
    // without one, or a puzzle with no scene info, get "DEFAULT".
    profile().setSceneMode(handwriting, firstOf({{puzzle && puzzle->modes.contains(code), code.c_str()}, {code == "KR", "KO"}, {true, "DEFAULT"}}));
}

void CH36_DinningHall::updateSceneStaticState() {
    const bool isComparing = between("DLG_CH36_D11@END", "MG_COMPARE_HANDWRITING@END");
    for (const auto& [note, point] : {std::pair{"threat_note", "THREAT_NOTE@USED"}, {"diruzo_note", "DIRUZO_NOTE@USED"}}) {
        // Shows a note that was already laid down; layNoteDown plays "show" at the moment itself.
        // Outside the comparison both notes are hidden.
        if (isComparing && after(point)) act(note, "shown");
        else hide(note);
    }
}

void CH36_DinningHall::updateSceneDynamicState() {
    if (between("BB_35_10@END", "DLG_CH36_D01@END")) return runStoryDialog("DLG_CH36_D01");
    if (between("ELECTROLYTE_DRINK@USED", "CS_BOTTOMS_UP@END")) return runCutscene("CS_BOTTOMS_UP", false);
    if (between("CS_BOTTOMS_UP@END", "TT_CH36_01@END")) return showTitleCard(timeSkip);
    if (between("TT_CH36_01@END", "DLG_CH36_D02@END")) return runStoryDialog("DLG_CH36_D02");
    // Nothing matches between the end of DLG_CH36_D02 and that of DLG_CH36_D06, so the hall is
    // idle for that stretch.
    if (between("DLG_CH36_D06@END", "DLG_CH36_D07@END")) return runStoryDialog("DLG_CH36_D07");
    if (between("DLG_CH36_D07@END", "CS_BLACKMAIL_AND_FOOTAGE@END")) return runCutscene("CS_BLACKMAIL_AND_FOOTAGE");
    if (between("CS_BLACKMAIL_AND_FOOTAGE@END", "DLG_CH36_D08@END")) return runStoryDialog("DLG_CH36_D08");
    if (between("DLG_CH36_D08@END", "CS_RING_OF_POISON_36@END")) return runCutscene("CS_RING_OF_POISON_36");
    if (between("CS_RING_OF_POISON_36@END", "DLG_CH36_D09@END")) return runStoryDialog("DLG_CH36_D09");
    if (between("DLG_CH36_D09@END", "CS_RAZORES_DEATH@END")) return runCutscene("CS_RAZORES_DEATH");
    if (between("CS_RAZORES_DEATH@END", "DLG_CH36_D10@END")) return runStoryDialog("DLG_CH36_D10");
    // The choice decides which comic gives the thanks. The return holds the story here even when
    // neither choice is recorded, so DLG_CH36_D11 cannot start early.
    if (after("DLG_CH36_D10@END") && !isZodThanked()) {
        if (after("BIRD_CHOICE@CHOICE")) runCutscene("CS_THANK_YOU_ZOD_A");
        else if (after("DIRUZO_CHOICE@CHOICE")) runCutscene("CS_THANK_YOU_ZOD_B");
        return;
    }
    if (isZodThanked() && before("DLG_CH36_D11@END")) return runStoryDialog("DLG_CH36_D11");
    if (between("MG_COMPARE_HANDWRITING@END", "CS_THE_REVEAL@END")) return reveal();
}

// The puzzle ends the chapter itself, unless the energy for this comic was lacking.
void CH36_DinningHall::reveal() {
    // Once the scene has finished appearing, one call handles payment and chapter. Before that the
    // comic runs only if payFor succeeds, and onCSFinishShowLastPage opens CH37.
    if (isAnimatedSceneAppearanceEnded()) payAndOpenChapter("CS_THE_REVEAL", "CH37");
    else if (payFor("CS_THE_REVEAL")) runCSPlayer("CS_THE_REVEAL", false, false);
}

// --- Items

void CH36_DinningHall::onInvItemConsumed(Name item) {
    if (item == "THREAT_NOTE") layNoteDown("threat_note", "DIRUZO_NOTE");
    if (item == "DIRUZO_NOTE") layNoteDown("diruzo_note", "THREAT_NOTE");
    if (item != "ELECTROLYTE_DRINK") return;
    disable("cr_electrolyte_consumer");
    // The story goes on only after the movement, so CS_BOTTOMS_UP does not cut it short.
    play("CHAR_ADMIRAL", "action_2").locked().hudLocked().thenLoop("idle_3").then([this] { continueStory(); });
}

// Works in either order, since each note asks about the other. If the threat note comes first,
// DIRUZO_NOTE@USED is missing and the note is merely shown; the second note then finds
// THREAT_NOTE@USED and opens the puzzle.
void CH36_DinningHall::layNoteDown(Name note, Name otherItem) {
    disable("cr_" + note + "_consumer");
    if (after(otherItem + "@USED")) {
        disable("cr_notes_bbt");
        openErrand(handwriting, "cr_mg_compare_handwriting");
    }
    act(note, "show");
}

// --- Dialogs, comics and leaving

void CH36_DinningHall::onDialogCompleted(Name dialog) {
    if (dialog == "DLG_CH36_D01") {
        play("CHAR_ADMIRAL", "action_1").thenLoop("idle_2");
        enable("cr_electrolyte_consumer");
    }
    // DLG_CH36_D01 and DLG_CH36_D11 are left out because the player has to bring items next.
    if (isOneOf(dialog, {"DLG_CH36_D06", "DLG_CH36_D07", "DLG_CH36_D08", "DLG_CH36_D09", "DLG_CH36_D10"})) continueStory();
    if (dialog == "DLG_CH36_D11") enable("cr_threat_note_consumer", "cr_diruzo_note_consumer", "cr_notes_bbt");
}

void CH36_DinningHall::onCSStartShowFirstPage(Name cutscene) {
    if (cutscene == "CS_RING_OF_POISON_36") inventory().removeItem("POISON_RING");
    if (cutscene != "CS_BOTTOMS_UP") return;
    stopCasualSound("CH_36_DINING", "ZIVUZ_TAP_PHONE");
    if (auto* zivuz = nodeOf<BSpineAnimation>("CHAR_ZIVUZ")) zivuz->pauseAnimation();
}

void CH36_DinningHall::onCSFinishShowLastPage(Name cutscene) {
    LC_DinningHall::onCSFinishShowLastPage(cutscene);
    // Changes the pose as the last page finishes, to the one updateGatheringIdleStates gives
    // between this comic and DLG_CH36_D09.
    if (cutscene == "CS_RING_OF_POISON_36") loop("CHAR_ADMIRAL", "idle_1");
    if (cutscene == "CS_THE_REVEAL") openChapter("CH37");
}

void CH36_DinningHall::onCSEnded(Name cutscene) {
    LC_DinningHall::onCSEnded(cutscene);
    // The last page of CS_THE_REVEAL has already opened CH37, so this scene's story must not be
    // resumed.
    if (cutscene != "CS_THE_REVEAL") continueStory();
}

void CH36_DinningHall::onTransitionEffectHideBegin(Name effect) {
    LC_DinningHall::onTransitionEffectHideBegin(effect);
    if (effect != timeSkip) return;
    // The guests come in as the title card starts to hide and are posed right after, while the
    // next dialog waits for onTransitionEffectFinish.
    initCharsAfterTimeskip();
    updateCharsIdleStates();
}

void CH36_DinningHall::onTransitionEffectFinish(Name effect) {
    if (effect == timeSkip) continueStory();
}

void CH36_DinningHall::onLeaveCurrentScene(Name nextScene) {
    // Returns early, so during this stretch only Zivuz goes, whichever scene is next.
    if (between("DLG_CH36_D02@END", "DLG_CH36_D06@END")) return removeCharFromCurrentScene("CHAR_ZIVUZ");
    // The whole company is cleared only after the puzzle and only on the way to ENTRANCE_HALL;
    // other exits leave everyone in place.
    if (before("MG_COMPARE_HANDWRITING@END") || nextScene != "ENTRANCE_HALL") return;
    for (const char* character : {"CHAR_ZIVUZ", "CHAR_ADMIRAL", "CHAR_ZOD", "CHAR_KAT", "CHAR_DIRUZO", "CHAR_BIRD", "CHAR_Q", "CHAR_VOVIR"})
        removeCharFromCurrentScene(character);
}

const SceneLogic<CH36_DinningHall> ch36DinningHall{"DINNING_HALL", {"CH36"}};
