// The nightstand with her phone and two drawers, the handbag with two memory sticks, and the case.

#include "Classes/Rooms/MEM_DIRUZO/MEM_DIRUZO_GothicSuite.h"

#include "Classes/Locations/Exploration/ZoneHint.h"
#include "Classes/Sessions/GameCloseup.h"

void MEM_DIRUZO_GothicSuite::onCloseupBeforeOpened(Name closeup) {
    if (closeup == "cu_nightstand") switchPhoneCUState();
    if (closeup == "cu_handbag") switchHandbagCUState();
    if (closeup == "cu_electronic_case") switchCaseCUState();
}

void MEM_DIRUZO_GothicSuite::onCloseupCatcherClickUp(Name closeup, Name catcher) {
    if (closeup == "cu_nightstand") tapNightstand(catcher);
    if (closeup == "cu_handbag") tapHandbag(catcher);
    if (closeup == "cu_electronic_case") tapCase(catcher);
}

void MEM_DIRUZO_GothicSuite::onCloseupClosed(Name closeup) {
    const bool isDone = closeup == "cu_nightstand" ? bool(diruzo::phoneTaken)
                      : closeup == "cu_handbag"    ? bool(isAct(5) ? bagOpenAgain : diruzo::greenKeyTaken)
                                                   : closeup == "cu_electronic_case" && diruzo::caseTaken;
    if (!isDone) return;
    checkReceivedItems();
    continueStory();
}

// --- The nightstand. The lower drawer is out of reach while the upper one is open.

void MEM_DIRUZO_GothicSuite::switchPhoneCUState() {
    loop(cu("clipping/anim_phone"), phoneUnplugged ? "idle_2" : "idle_1");
    loop(cu("clipping/anim_box_up"), {{!upperOpen, "idle_1"}, {isAct(5) && glovesFetched, "idle_3"}, {true, "idle_2"}});
    loop(cu("clipping/anim_box_down"), {{!lowerOpen, "idle_1"}, {isAct(4) && diruzo::flashlightFetched, "idle_3"}, {true, "idle_2"}});

    const bool isActive = isAct(4) || isAct(5) || after("BB_M_05_52@END"), inUpper = isActive && upperOpen, inLower = isActive && lowerOpen && !upperOpen;
    setEnabled(cu("all_cu"), !isActive);
    setEnabled(cu("cr_take_phone"), isActive && !diruzo::phoneTaken);
    setEnabled(cu("cr_box_up_cl"), isActive && !upperOpen);
    setEnabled(cu("cr_box_down_cl"), isActive && !upperOpen && !lowerOpen);
    for (const char* catcher : {"cr_box_up_op", "cr_box_up_bbt"}) setEnabled(cu(catcher), inUpper);
    for (const char* catcher : {"cr_box_down_op", "cr_box_down_bbt"}) setEnabled(cu(catcher), inLower);
    setEnabled(cu("cr_flashlight"), isAct(4) && inLower && !flashlightTaken);
    setEnabled(cu("cr_emptybox"), isAct(4) && inUpper);
    setEnabled(cu("cr_gloves"), isAct(5) && inUpper && !glovesTaken);
    setEnabled(cu("cr_emptybox2"), isAct(5) && inLower);
    updateSceneDynamicState();
}

void MEM_DIRUZO_GothicSuite::tapNightstand(Name catcher) {
    if (catcher == "all_cu") return showStoryBBT("BB_M_05_52");
    if (isOneOf(catcher, {"cr_box_up_bbt", "cr_box_down_bbt"})) return showIdleBBT("BB_M_05_160");
    if (isOneOf(catcher, {"cr_box_up_cl", "cr_box_up_op"})) return moveDrawer("clipping/anim_box_up", upperOpen, catcher.ends_with("_cl"));
    if (isOneOf(catcher, {"cr_box_down_cl", "cr_box_down_op"})) return moveDrawer("clipping/anim_box_down", lowerOpen, catcher.ends_with("_cl"));
    if (catcher == "cr_flashlight") return emptyDrawer("clipping/anim_box_down", "FLASHLIGHT", flashlightTaken, diruzo::flashlightFetched);
    if (catcher == "cr_gloves") return emptyDrawer("clipping/anim_box_up", "GLOVES_M", glovesTaken, glovesFetched);
    if (catcher != "cr_take_phone" || !once(diruzo::phoneTaken)) return;
    receive("DIRUZO_PHONE");
    phoneUnplugged.set();
    play(cu("clipping/anim_phone"), "action_1").hudLocked().then([this] {
        switchPhoneCUState();
        closeCU();
    });
}

void MEM_DIRUZO_GothicSuite::moveDrawer(Name drawer, const Flag& isOpen, bool opens) {
    play(cu(drawer), opens ? "action_1" : "action_2").hudLocked().then([this, isOpen, opens] {
        isOpen.set(opens);
        switchPhoneCUState();
    });
}

void MEM_DIRUZO_GothicSuite::emptyDrawer(Name drawer, Name item, const Flag& taken, const Flag& fetched) {
    if (!once(taken)) return;
    receive(item);
    play(cu(drawer), "action_3").hudLocked().then([this, fetched] {
        fetched.set();
        switchPhoneCUState();
        act(cu("clipping"), "action").hudLocked().then([this] { closeCU(); });
    });
}

void MEM_DIRUZO_GothicSuite::generateHintComponents(Name hint, HintComponents& components) {
    if (const std::string zone = getHintedNodeID(hint); getCU() && !zone.empty()) components.push_back(zoneHint(*getCU(), zone));
}

std::string MEM_DIRUZO_GothicSuite::getHintedNodeID(Name hint) {
    if (hint == "M_ACT_4_OBJECTIVE_1_ACT_4_OBJ_1_PART_1") return upperOpen ? "hint_close_top_cu" : lowerOpen ? "hint_flashlight_cu" : "hint_open_bottom_cu";
    if (hint == "M_ACT_5_OBJECTIVE_2_ACT_5_OBJ_2_PART_1") return upperOpen ? "hint_gloves_cu" : "hint_open_top_cu";
    return {};
}

// --- The handbag. The green stick is behind its zip; the black one lies loose, and is for the last act.

void MEM_DIRUZO_GothicSuite::switchHandbagCUState() {
    const bool isLastAct = isAct(5), isOpen = isLastAct ? bagOpenAgain : bagOpen;
    if (isLastAct ? blackKeyFetched : diruzo::greenKeyTaken)
        play(cu("clipping/anim"), isLastAct ? "idle_b" : "idle_g").then([this] {
            if (checkCUName("cu_handbag")) closeCU();
        });
    else loop(cu("clipping/anim"), {{!isOpen, "idle_1"}, {isLastAct, "idle_4"}, {zipOpen, "idle_3"}, {true, "idle_2"}});

    setEnabled(cu("cr_open_bag"), !isOpen);
    setEnabled(cu("cr_black_usb"), isOpen && !blackKeyTaken);
    setEnabled(cu("cr_open_zip"), !isLastAct && isOpen && !zipOpen);
    setEnabled(cu("cr_take_usb"), !isLastAct && zipOpen && !diruzo::greenKeyTaken);
    setEnabled(cu("cr_all_cu"), isLastAct);
    if (!isLastAct) enable(cu("cr_all_scene_bbt"));
    updateSceneDynamicState();
}

void MEM_DIRUZO_GothicSuite::tapHandbag(Name catcher) {
    if (catcher == "cr_all_cu") return showIdleBBT("BB_M_05_194");
    if (catcher == "cr_all_scene_bbt") return showIdleBBT("BB_M_05_161");
    if (catcher == "cr_open_zip") return moveBag("action_2", zipOpen);
    if (catcher == "cr_black_usb" && !isAct(5)) return showStoryBBT("BB_M_05_55");

    if (catcher == "cr_open_bag" && isAct(5)) {
        moveBag("action_5", bagOpenAgain);
        completeHint("M_ACT_5_OBJECTIVE_1", "ACT_5_OBJ_1_PART_1");
    } else if (catcher == "cr_open_bag") {
        moveBag("action_1", bagOpen);
        completeHint("MEM5_ACT1_GOTHIC_USB", "GOTHIC_ROOM_IN_CU1");
    } else if (catcher == "cr_take_usb" && once(diruzo::greenKeyTaken)) {
        receive("GREEN_USB_M");
        moveBag("action_3", diruzo::greenKeyTaken);
    } else if (catcher == "cr_black_usb" && once(blackKeyTaken)) {
        receive("BLACK_USB_KEY_M");
        moveBag("action_4", blackKeyFetched);
    }
}

void MEM_DIRUZO_GothicSuite::moveBag(Name track, const Flag& done) {
    play(cu("clipping/anim"), track).hudLocked().then([this, done] {
        done.set();
        switchHandbagCUState();
    });
}

// --- The case

void MEM_DIRUZO_GothicSuite::switchCaseCUState() {
    loop(cu("clipping/anim_case"), caseOpened ? "idle_2" : "idle_1");
    for (const char* catcher : {"cr_case_1", "cr_all"}) setEnabled(cu(catcher), !caseOpened);
    continueStory();
}

void MEM_DIRUZO_GothicSuite::tapCase(Name catcher) {
    if (catcher == "cr_all") return showIdleBBT("BB_M_05_186");
    if (catcher != "cr_case_1" || !once(caseOpened)) return;
    diruzo::caseTaken.set();
    receive("ELECTRONIC_CASE_M");
    play(cu("clipping/anim_case"), "action_1").hudLocked().then([this] { switchCaseCUState(); });
    act(cu("clipping/anim_case"), "delay").hudLocked().then([this] { closeCU(); });
}

void MEM_DIRUZO_GothicSuite::onBeforeTeleportToScene(std::string&, std::string&) {
    loop(cu("clipping/anim_case"), {{!caseOpened, "idle_1"}, {diruzo::caseTaken, "idle_3"}, {true, "idle_2"}});
    for (const char* catcher : {"cr_case_1", "cr_all"}) setEnabled(cu(catcher), !caseOpened);
}
