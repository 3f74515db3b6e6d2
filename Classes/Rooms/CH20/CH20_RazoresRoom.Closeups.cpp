// Three marks on the body, a hole in the pillow, a stick behind the lamp, and another that only a cane can reach.

#include "Classes/Rooms/CH20/CH20_RazoresRoom.h"

#include "Classes/Sessions/Scripts/Room.h"

void CH20_RazoresRoom::completeHints() {
    if (lampMoved) completeHint("CH20_CU_LAPTOP", "HT_TO_LAMP");
    if (blackKeyTaken) completeHint("CH20_CU_LAPTOP", "HT_TO_USB");
    if (caneUsed) completeHint("CH20_BACK_TO_RAZORE", "HT_USB_CANE");
}

void CH20_RazoresRoom::onCloseupBeforeOpened(Name closeup) {
    if (closeup == "cu_ripped_pillow") updateCURippedPillow();
    if (closeup == "cu_brocken_laptop") updateCUBrokenLaptop();
    if (closeup == "cu_table_corner") updateCUTableCorner();
}

void CH20_RazoresRoom::onCloseupOpened(Name closeup) {
    if (closeup == "cu_ripped_pillow" && feathersShifted && before("BB_20_02@END")) showStoryBBT("BB_20_02");
    if (closeup == "cu_brocken_laptop" && lampMoved && before("BB_20_05@END")) showStoryBBT("BB_20_05");
    if (closeup != "cu_table_corner") return;
    if (folderMoved && before("BB_20_07@END")) return zoomIn("anim_clipper_corner", "zoom_in", "BB_20_07");
    if (after("CANE@USED") && !caneUsed) useCUCane();
}

void CH20_RazoresRoom::onCloseupClosed(Name closeup) {
    if (closeup == "cu_table_corner" && between("BB_20_07@END", "BB_20_42@START")) continueStory();
}

void CH20_RazoresRoom::onCloseupCatcherClickUp(Name closeup, Name catcher) {
    if (closeup == "cu_razore_body") touchBody(catcher);
    if (closeup == "cu_ripped_pillow" && catcher == "cr_pillow") shiftFeathers();
    if (closeup == "cu_brocken_laptop") touchLaptop(catcher);
    if (closeup == "cu_table_corner") touchCorner(catcher);
}

// The text's end zooms out again.
void CH20_RazoresRoom::zoomIn(Name clipper, Name track, Name text) {
    act(cu(clipper), track).locked().then([this, text] { showStoryBBT(text); });
}

// --- The body

void CH20_RazoresRoom::updateCURazoreBody() {
    enable(cu("cr_all"), cu("cr_feathers"), cu("cr_hand_bruise"));
    setSwipeable(cu("cr_hand_stomach"), !handMoved);
    setEnabled(cu("cr_holes"), handMoved);
    setSwipeable(cu("cr_forehead_swipe"), !hairMoved);
    setEnabled(cu("cr_forehead"), hairMoved);
    loop(body(), handMoved ? "hand_idle_2" : "hand_idle_1", HandIdle);
    loop(body(), hairMoved ? "hair_idle_2" : "hair_idle_1", HairIdle);
    lookAtWounds();
}

void CH20_RazoresRoom::lookAtWounds() {
    if (handMoved && before("BB_20_25@END")) return zoomIn("anim_clipper", "zoom_in_stomach", "BB_20_25");
    if (hairMoved && before("BB_20_21@END")) return zoomIn("anim_clipper", "zoom_in_forehead", "BB_20_21");
    checkCURazoreBodyLogicFinished();
}

void CH20_RazoresRoom::checkCURazoreBodyLogicFinished() {
    if (before("BB_20_01@END") || before("BB_20_25@END") || before("BB_20_21@END")) return;
    if (before("BB_20_23@END")) return showStoryBBT("BB_20_23");
    if (before("CAMERA@THREE_WOUNDS@END")) continueStory();
}

void CH20_RazoresRoom::touchBody(Name catcher) {
    if (catcher == "cr_all") showIdleBBT("BB_20_18");
    if (catcher == "cr_feathers") showIdleBBT("BB_20_24");
    if (catcher == "cr_hand_bruise") before("BB_20_01@END") ? showStoryBBT("BB_20_01") : showIdleBBT("BB_20_19");
    if (catcher == "cr_hand_stomach") uncover(handMoved, "hand_action", HandAction);
    if (catcher == "cr_forehead_swipe") uncover(hairMoved, "hair_action", HairAction);
    // A wound whose text was cut short is looked at again.
    if (catcher == "cr_holes") after("BB_20_25@END") ? showIdleBBT("BB_20_20") : lookAtWounds();
    if (catcher == "cr_forehead") after("BB_20_21@END") ? showIdleBBT("BB_20_22") : lookAtWounds();
}

void CH20_RazoresRoom::uncover(const Flag& moved, Name track, eRazoreBodyAnim layer) {
    moved.set();
    updateSceneStaticState();
    play(body(), track, layer).locked().then([this] { updateCURazoreBody(); });
}

// --- The pillow

void CH20_RazoresRoom::updateCURippedPillow() {
    setEnabled(cu("cr_floor_bb"), !feathersShifted);
    setSwipeable(cu("cr_pillow"), !feathersShifted);
    loop(pillow(), feathersShifted ? "idle_2" : "idle_1");
}

void CH20_RazoresRoom::shiftFeathers() {
    feathersShifted.set();
    play(pillow(), "action_1").locked().then([this] {
        updateCURippedPillow();
        updateSceneStaticState();
        showStoryBBT("BB_20_02");
    });
}

// --- The laptop

void CH20_RazoresRoom::updateCUBrokenLaptop() {
    enable(cu("cr_all_bbt"), cu("cr_laptop_bbt"));
    setSwipeable(cu("cr_lamp"), !lampMoved);
    setSwipeable(cu("cr_usb"), lampMoved && !blackKeyTaken);
    loop(lamp(), lampMoved ? "idle_2" : "idle_1");
}

void CH20_RazoresRoom::touchLaptop(Name catcher) {
    if (catcher == "cr_all_bbt") showIdleBBT(lampMoved ? "BB_20_32" : "BB_20_30");
    if (catcher == "cr_lamp") {
        lampMoved.set();
        play(lamp(), "action_1").locked().then([this] {
            showStoryBBT("BB_20_05");
            updateCUBrokenLaptop();
            updateSceneStaticState();
            completeHints();
        });
    }
    if (catcher != "cr_usb" || !once(blackKeyTaken)) return;
    receive("BLACK_USB");
    updateSceneStaticState();
    act(cu("usb_key"), "pickup").locked().then([this] {
        completeHints();
        closeCU();
    });
}

// --- The table's corner

void CH20_RazoresRoom::updateCUTableCorner() {
    const bool wantsCane = folderMoved && holds("CANE");
    setSwipeable(cu("cr_folder"), !folderMoved);
    setSwipeable(cu("cr_usb_grey"), folderMoved && !caneUsed);
    for (const Thing& catcher : {cu("cr_cane_consumer"), cu("cr_cane_bbt"), Thing("cr_cu_cane_consumer")}) setEnabled(catcher, wantsCane);
    setEnabled(cu("cr_usb_pick"), caneUsed && !lostKeyTaken);
    loop(corner(), {{!folderMoved, "idle_1"}, {!caneUsed, "idle_2"}, {!lostKeyTaken, "idle_3"}, {true, "idle_4"}});
}

void CH20_RazoresRoom::touchCorner(Name catcher) {
    if (catcher == "cr_cane_bbt") showIdleBBT("BB_20_43");
    if (catcher == "cr_usb_grey" && before("CANE@USED")) showIdleBBT(holds("CANE") ? "BB_20_16" : "BB_20_08");
    if (catcher == "cr_folder") {
        folderMoved.set();
        play(corner(), "action_1").locked().then([this] {
            zoomIn("anim_clipper_corner", "zoom_in", "BB_20_07");
            updateCUTableCorner();
        });
    }
    if (catcher != "cr_usb_pick" || !once(lostKeyTaken)) return;
    receive("LOST_SECURITY_KEY");
    play(corner(), "action_3").locked().then([this] {
        updateCUTableCorner();
        showIdleBBT("BB_20_10");
    });
}

void CH20_RazoresRoom::onCloseupInvItemConsumed(Name, Name item) {
    if (item == "CANE") useCUCane();
}

void CH20_RazoresRoom::useCUCane() {
    caneUsed.set();
    disable(cu("cr_cane_consumer"), "cr_cu_cane_consumer");
    play(corner(), "action_2").locked().then([this] {
        completeHints();
        updateCUTableCorner();
    });
}
