#include "Classes/Rooms/MEM_DIRUZO/MEM_DIRUZO_GothicSuite.h"

void MEM_DIRUZO_GothicSuite::setUpScene() {
    sideScenesDependences();
    updateSceneStaticState();
}

void MEM_DIRUZO_GothicSuite::sideScenesDependences() {
    if (!isAct(3)) return;
    if (after("CS_MEM_CALLING_OVERSEERS@END")) removeCharFromCurrentScene("CHAR_FREDDIE");
    else if (after("DLG_MEM5_D10@END") && !isHere("CHAR_FREDDIE")) placeHere("CHAR_FREDDIE");
}

// What was taken counts as fetched, even if the player didn't wait for the drawer or the bag.
void MEM_DIRUZO_GothicSuite::updateSceneStaticState() {
    if (isAct(1) && before("DLG_MEM5_D2@END")) disable("cr_cu_nightstand");
    if (isAct(2) && after("ELECTRONIC_CASE_M@TAKEN")) reportOnce("ELECTRONIC_CASE_M@TAKEN_ANIM");
    if (isAct(4)) {
        diruzo::flashlightFetched.set(flashlightTaken);
        setEnabled("cr_cu_nightstand", after("TT_MEM_M_05_END") && !flashlightTaken);
        if (after("FLASHLIGHT@TAKEN")) reportOnce("FLASHLIGHT@TAKEN_ANIM");
    }
    if (isAct(5)) {
        blackKeyFetched.set(blackKeyTaken);
        setEnabled("cr_cu_handbag", !blackKeyTaken);
        glovesFetched.set(glovesTaken);
        setEnabled("cr_cu_nightstand", !glovesTaken);
    }
}

// An item that never landed must not keep its point waiting.
bool MEM_DIRUZO_GothicSuite::isStoryPointDelayed(Name point) {
    if (between("ELECTRONIC_CASE_M@TAKEN", "ELECTRONIC_CASE_M@TAKEN_ANIM") || between("FLASHLIGHT@TAKEN", "FLASHLIGHT@TAKEN_ANIM")) return false;
    return MemoryScene::isStoryPointDelayed(point);
}

// --- The acts

void MEM_DIRUZO_GothicSuite::updateSceneDynamicState() {
    if (isAct(1) && after("DLG_MEM5_D2@END")) return firstActLogicUpdate();
    if (isAct(2)) return secondActLogicUpdate();
    if (isAct(3)) return thirdActLogicUpdate();
    if (isAct(4)) return fourthActLogicUpdate();
    if (isAct(5)) return fifthActLogicUpdate();
}

void MEM_DIRUZO_GothicSuite::firstActLogicUpdate() {
    const bool isReady = after("BB_M_05_07@END"), searches = isReady && before("HO_GOTHIC_SUITE@MEM_DIRUZO@COMPLETE");
    if (!isReady) showStoryBBT("BB_M_05_07");
    setEnabled("cr_cu_nightstand", isReady && !diruzo::phoneTaken);
    setEnabled("cr_cu_handbag", isReady && !diruzo::greenKeyTaken);
    profile().setSceneUnlock("HO_GOTHIC_SUITE", searches);
    profile().setSceneMode("HO_GOTHIC_SUITE", "MEM_DIRUZO");
    setEnabled("cr_ho_gothic_suite", searches);
    showDrawers();
    setShown("cu_phone", !diruzo::phoneTaken);
    show("cu_bag");
    showOpenOrClosed("cu_bag", bagOpen);
}

void MEM_DIRUZO_GothicSuite::secondActLogicUpdate() {
    setShown("electronic_case_hide", !caseOpened);
    if (caseOpened) setShown("electronic_case_show", !diruzo::caseTaken);
    setEnabled("cr_cu_electronic_case", after("BB_M_05_14@END") && !diruzo::caseTaken);
}

void MEM_DIRUZO_GothicSuite::thirdActLogicUpdate() {
    hide("electronic_case_hide");
    // She may have gone out and met him before she had asked herself who it was.
    if (before("BB_M_05_15@END") && before("DLG_MEM5_D10@END")) return knock();
    if (between("DLG_MEM5_D10@END", "DLG_MEM5_D11@END")) return runStoryDialog("DLG_MEM5_D11");
    if (isTitleCardRunning() || getCSPlayer()) return;
    if (between("DLG_MEM5_D11@END", "CS_MEM_CALLING_OVERSEERS@END")) return runCSPlayer("CS_MEM_CALLING_OVERSEERS", false);
    // The game was closed before she got there.
    if (between("CS_MEM_CALLING_OVERSEERS@END", "DLG_MEM5_D12@START")) return leaveForDocks();
}

void MEM_DIRUZO_GothicSuite::fourthActLogicUpdate() {
    hide("electronic_case_hide");
    if (before("BB_M_05_16@END")) return;
    showDrawers();
    setEnabled("cr_cu_nightstand", after("TT_MEM_M_05_END") && !diruzo::flashlightFetched);
    if (before("BB_M_05_46@END")) return showStoryBBT("BB_M_05_46");
    if (before("BB_M_05_47@END")) return showStoryBBT("BB_M_05_47");
    if (before("TT_MEM_M_05_END") && !isTitleCardRunning()) return showTitleCard("TT_MEM_M_05");
    if (between("TT_MEM_M_05_END", "BB_M_05_17@END")) return showStoryBBT("BB_M_05_17");
}

void MEM_DIRUZO_GothicSuite::fifthActLogicUpdate() {
    hide("electronic_case_hide");
    const bool isReady = after("BB_M_05_19@END");
    setEnabled("cr_cu_handbag", isReady && !blackKeyFetched);
    setEnabled("cr_cu_nightstand", isReady && !glovesFetched);
    showDrawers();
    showOpenOrClosed("cu_bag", bagOpenAgain);
    if (!isReady) return;
    if (before("BB_M_05_21@END")) return showIdleBBT("BB_M_05_20");
    if (between("NAV_TO_GOTHIC", "BB_M_05_26@END")) return showStoryBBT("BB_M_05_26");
    if (between("BB_M_05_26@END", "TT_MEM_M_07_END") && !isTitleCardRunning()) return passTimeInSilence("TT_MEM_M_07");
}

void MEM_DIRUZO_GothicSuite::showOpenOrClosed(Name thing, bool isOpen) {
    setShown(thing + "_op", isOpen);
    setShown(thing + "_cl", !isOpen);
}

void MEM_DIRUZO_GothicSuite::showDrawers() {
    showOpenOrClosed("cu_box_up", upperOpen);
    showOpenOrClosed("cu_box_d", lowerOpen);
}

void MEM_DIRUZO_GothicSuite::knock() {
    if (std::exchange(hasKnocked_, true)) return showStoryBBT("BB_M_05_15");
    lockMainGui();
    playCasualSound("CS_MEM_ACT3_DOOR_KNOCK", "MEM_DIRUZO_3_P1");
    runAfter(getCasualSoundDuration("CS_MEM_ACT3_DOOR_KNOCK", "MEM_DIRUZO_3_P1"), [this] {
        showStoryBBT("BB_M_05_15");
        unlockMainGui();
    });
}

void MEM_DIRUZO_GothicSuite::passTimeInSilence(Name card) {
    if (isBeingLeft()) return;
    pauseAmbient();
    showTitleCard(card);
}

void MEM_DIRUZO_GothicSuite::leaveForDocks() {
    showTitleCard("TT_MEM_M_04");
    unlockScene("DOCKS");
    teleportToScene("DOCKS", "MEM_DIRUZO");
}

// --- Dialogs, texts and comics

void MEM_DIRUZO_GothicSuite::onDialogCompleted(Name dialog) {
    if (dialog == "DLG_MEM5_D11") passTimeInSilence("TT_MEM_M_03");
}

void MEM_DIRUZO_GothicSuite::onBlackBarFinish(Name text) {
    if (text == "BB_M_05_52") switchPhoneCUState();
    if (text == "BB_M_05_20") showStoryBBT("BB_M_05_21");
    if (text == "BB_M_05_26") passTimeInSilence("TT_MEM_M_07");
    if (isOneOf(text, {"BB_M_05_07", "BB_M_05_14", "BB_M_05_17", "BB_M_05_18", "BB_M_05_46", "BB_M_05_47", "BB_M_05_21"})) continueStory();
}

void MEM_DIRUZO_GothicSuite::onTransitionEffectHideBegin(Name effect) {
    MemoryScene::onTransitionEffectHideBegin(effect);
    if (effect == "TT_MEM_M_03") {
        resumeAmbient();
        if (before("CS_MEM_CALLING_OVERSEERS@END")) runCSPlayer("CS_MEM_CALLING_OVERSEERS", false, false);
    } else if (effect == "TT_MEM_M_05") {
        report("TT_MEM_M_05_END");
        continueStory();
    } else if (effect == "TT_MEM_M_07") {
        resumeAmbient();
        report("TT_MEM_M_07_END");
        report("NAV_TO_CLUB");
        continueStory();
    }
}

void MEM_DIRUZO_GothicSuite::onCSFinishShowLastPage(Name cutscene) {
    MemoryScene::onCSFinishShowLastPage(cutscene);
    if (cutscene == "CS_MEM_CALLING_OVERSEERS") leaveForDocks();
}

const SceneLogic<MEM_DIRUZO_GothicSuite> memDiruzoGothicSuite{"GOTHIC_ROOM", {"MEM_DIRUZO_D", "MEM_DIRUZO_N", "MEM_DIRUZO_S"}};
