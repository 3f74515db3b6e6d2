// The security door from close by: a slot for the key card, and a keypad that wakes when the paper with the code is clipped beside it.

#include "Classes/Rooms/CH4/CH4_BasementHall.h"
#include "Classes/Sessions/Scripts/Room.h"
#include "engine/text/Label.h"

void CH4_BasementHall::updateCUSecurityDoorState() {
    if (after("DLG_CH4_D6@END") && once(cardAsked)) enable("cr_card_consumer", cu("cr_cu_card_consumer"));
    else if (after("DLG_CH4_D4@END") && once(codeAsked)) enable("cr_code_consumer", cu("cr_cu_code_consumer"));
    if (once(doorSeen)) enable(cu("cr_closeup"), cu("cr_numpad"));

    if (!isDoorCompleted()) loop(cu("anim_clipper/anim_door"), "idle");
    setShown(cu("card_red"), !cardInSlot);
    setShown(cu("card_green"), cardInSlot);
    loop(cu("anim_clipper/anim_card"), cardInSlot ? "idle" : "idle_0");
    loop(cu("anim_clipper/anim_code"), paperInLock ? "idle" : "idle_0");
    setShown(cu("lock"), before("CODE_ENTERED_SUCCESSFUL"));
    setShown(cu("unlock"), after("CODE_ENTERED_SUCCESSFUL"));
}

void CH4_BasementHall::onCloseupBeforeOpened(Name closeup) {
    if (closeup != "cu_security_door") return;
    showOnDisplay(keypad.text());
    if (display() && keypad.text() == doorCode) display()->setColor({0, 255, 0});
    if (paperInLock && before("CODE_ENTERED_SUCCESSFUL")) Keypad::setEnabled(*this, true);
}

// What was used on the door from afar goes in now.
void CH4_BasementHall::onCloseupOpened(Name closeup) {
    if (closeup != "cu_security_door") return;
    if (after("KEY_CARD@USED") && once(cardInSlot)) runUseKeyCardAnim();
    if (after("SECURITY_CODE@USED") && once(paperInLock)) runUseSecurityCodeAnim();
}

void CH4_BasementHall::onCloseupClosed(Name closeup) {
    if (closeup != "cu_security_door") return;
    if (isDoorCompleted()) {
        setSlotShown("CHAR_ADMIRAL", "door_m18", false);
        play("anim_door_right", "action").thenLoop("idle_2").then([] { doorSwung.set(); });
    }
    const bool switchesLamp = isDoorCompleted() && !lampSwitched;
    if (switchesLamp) updateSceneStaticState();
    if (switchesLamp || between("KEY_CARD@USED", "DLG_CH4_D3_01@END") || between("CODE_ENTERED_SUCCESSFUL", "DLG_CH4_D3_02@END")) continueStory();
}

// --- The card and the paper

void CH4_BasementHall::onInvItemConsumed(Name item) {
    if (item == "KEY_CARD" && after("SECURITY_CODE@USED")) completeDoor();
    if (isOneOf(item, {"KEY_CARD", "SECURITY_CODE"})) openCloseupFrom("cu_security_door");
}

void CH4_BasementHall::onCloseupInvItemConsumed(Name closeup, Name item) {
    if (item == "KEY_CARD" && after("SECURITY_CODE@USED")) completeDoor();
    onCloseupOpened(closeup);
}

void CH4_BasementHall::completeDoor() {
    disable("cr_cu_security_door");
    unlockScene("SECURITY");
    report("CU_SECURITY_DOOR_COMPLETED");
}

void CH4_BasementHall::runUseKeyCardAnim() {
    const bool hasCode = after("CODE_ENTERED_SUCCESSFUL");
    reportOnce("NEED_CODE@CHOICE");
    disable("cr_card_consumer", cu("cr_cu_card_consumer"));
    playSound(hasCode ? "CU_SECUR_DOOR_CARD_INSERT_OPEN" : "CU_SECUR_DOOR_CARD_INSERT");
    play(cu("anim_clipper/anim_card"), "action").locked().hudLocked().then([this, hasCode] {
        updateCUSecurityDoorState();
        updateSceneStaticState();
        releaseLock("uncarding", hasCode, "attention_lock", "BB_4_31");
    });
}

void CH4_BasementHall::runUseSecurityCodeAnim() {
    disable("cr_code_consumer", cu("cr_cu_code_consumer"));
    playSound("CU_SECUR_DOOR_CODE_PAPER_INSERT");
    play(cu("anim_clipper/anim_code"), "action").locked().hudLocked().then([this] {
        updateSceneStaticState();
        updateCUSecurityDoorState();
        Keypad::setEnabled(*this, true);
        showIdleBBT("BB_4_32");
    });
}

// Then the door opens, or the other lock draws attention to itself.
void CH4_BasementHall::releaseLock(Name track, bool isOtherOpen, Name otherTrack, Name otherText) {
    act(cu("background"), track).locked().hudLocked().then([this, isOtherOpen, otherTrack, otherText] {
        if (isOtherOpen) return runOpenDoorAnim();
        act(cu("background"), otherTrack).locked().hudLocked().then([this, otherText] {
            showIdleBBT(otherText);
            updateCUSecurityDoorState();
        });
    });
}

void CH4_BasementHall::runOpenDoorAnim() {
    playSound("CU_SECUR_DOOR_OPEN");
    play(cu("anim_clipper/anim_door"), "action").locked().hudLocked().then([this] {
        hide(cu("anim_clipper/anim_door"));
        updateSceneStaticState();
        closeCU(1);
    });
}

void CH4_BasementHall::remarkOnDoor(bool isOnNumpad) {
    const bool cardIsDue = after("DLG_CH4_D6@END"), codeIsDue = after("DLG_CH4_D4@END");
    if (cardIsDue && before("KEY_CARD@USED")) return showIdleBBT("BB_4_35");
    if (codeIsDue && before("SECURITY_CODE@USED")) return showIdleBBT("BB_4_34");
    if (cardIsDue && !codeIsDue) return showIdleBBT(isOnNumpad ? "BB_4_30" : "BB_4_31");
    if (codeIsDue && !cardIsDue && after("CODE_ENTERED_SUCCESSFUL")) return showIdleBBT("BB_4_33");
}

// --- The keypad

engine::Label* CH4_BasementHall::display() const { return nodeOf<engine::Label>(cu("display")); }

void CH4_BasementHall::showOnDisplay(Name text) {
    if (display()) display()->setString(text);
}

void CH4_BasementHall::onCloseupCatcherClickDown(Name closeup, Name catcher) {
    if (closeup == "cu_security_door" && Keypad::isKey(catcher)) act(cu("buttons"), std::string("press_") + catcher.back());
}

void CH4_BasementHall::onCloseupCatcherClickCanceled(Name name, GameCloseup*, QVCatcherNode* catcher, Touch*, Event*) {
    if (name == "cu_security_door" && Keypad::isKey(catcher->getName())) act(cu("buttons"), std::string("unpress_") + catcher->getName().back());
}

void CH4_BasementHall::onCloseupCatcherClickUp(Name closeup, Name catcher) {
    if (closeup != "cu_security_door") return;
    if (isOneOf(catcher, {"cr_numpad", "cr_closeup"})) return remarkOnDoor(catcher == "cr_numpad");
    if (!Keypad::isKey(catcher)) return;
    act(cu("buttons"), std::string("unpress_") + catcher.back());
    playSound("CU_SECUR_DOOR_NUMBER_BUTTON");
    const bool isComplete = keypad.press(catcher.back());
    showOnDisplay(keypad.text());
    if (!isComplete) return;
    keypad.text() == doorCode ? onEnterSuccess() : onEnterWrong();
    interruptHintSequance();
}

void CH4_BasementHall::onEnterSuccess() {
    report("CODE_ENTERED_SUCCESSFUL");
    if (!reportOnce("NEED_KEY_CARD@CHOICE")) completeDoor();
    Keypad::setEnabled(*this, false);
    act(cu("display"), "success").locked().hudLocked().then([this] {
        const bool hasCard = after("KEY_CARD@USED");
        playSound(hasCard ? "CU_SECUR_DOOR_CODE_CORRECT_FINISH" : "CU_SECUR_DOOR_CODE_CORRECT");
        releaseLock("unlocking", hasCard, "attention_card", "BB_4_33");
    });
}

void CH4_BasementHall::onEnterWrong() {
    keypad.clear();
    playSound("CU_SECUR_DOOR_CODE_WRONG");
    act(cu("display"), "wrong").locked().hudLocked().then([this] { showOnDisplay(keypad.text()); });
}

void CH4_BasementHall::interruptHintSequance() {
    stop(cu("hint_number"), "show");
    if (Node* digits = nodeOf(cu("hint_number"))) digits->removeAllChildren();
}
