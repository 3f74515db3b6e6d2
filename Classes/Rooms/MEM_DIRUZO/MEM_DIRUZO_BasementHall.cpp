#include "Classes/Locations/House/LC_BasementHall.h"
#include "Classes/Rooms/Keypad.h"
#include "Classes/Rooms/MEM_DIRUZO/DiruzoDeeds.h"
#include "Classes/Rooms/MemoryScene.h"
#include "engine/text/Label.h"

// The security office's door wants the copied card, and a code that Diruzo's phone reads out of it.
class MEM_DIRUZO_BasementHall : public MemoryScene<LC_BasementHall> {
    static constexpr std::string_view doorCode = "3086";
    static constexpr const char* door = "cu_security_door_diruzo";
    static constexpr ActFlag cardInReader{"CU_SECURITY_CARD_USED_COMPLETED"}, phoneGiven{"DIRUZO_PHONE_CONSUMED"},
        phoneAtWork{"CU_DIRUZO_PHONE_USED_COMPLETED"}, wrongOnce{"FIRST_WRONG_CODE_ENTER"};
    static constexpr Keypad keypad{ActText{"RESTORED_CODE"}, ActSaved<int>{"RESTORED_ORDER"}};

    static Thing phone() { return cu("anim_clip/anim_phone"); }
    static bool isCodeRead() { return after("BB_M_05_50@END"); }

    void setUpScene() override {
        // Whoever left before the view had turned back never got to its end.
        for (const sSceneAttentionPoint& point : getSceneModeInfo()->attentionPoints)
            if (profile().getSessionBool(point.id + "@SHOWED", false)) reportOnce("MEM_M_OPEN_KITCHEN");
        if (!isAct(1)) return;
        profile().setSceneUnlock("SECURITY", diruzo::securityUnlocked);
        if (diruzo::securityUnlocked) reportOnce("MEM_SEC_DOOR_COMPLETE");
    }

    void updateSceneDynamicState() override {
        if (!isAct(1)) return;
        const bool isBirdGone = after("DLG_MEM5_D5@END"), isErased = after("BB_M_05_13@END");
        setEnabled("cr_security_door", isBirdGone && !(cardInReader && phoneAtWork));
        setShown("door_card", cardInReader && !isErased);
        if (phoneGiven && between("DIRUZO_PHONE@USED", "BB_M_05_50@END")) showStoryBBT("BB_M_05_50");
        if (!isBirdGone) return;
        setEnabled("cr_cu_security_door_diruzo", !diruzo::securityUnlocked);
        if (diruzo::securityUnlocked) loop("anim_door_right_1_cp", isErased ? "idle_1" : "idle_2");
        showLamp(diruzo::securityUnlocked && !isErased);
    }

    void showLamp(bool isOpen) {
        setShown("anim_flicker", isOpen);
        setShown("anim_flicker_2", !isOpen);
    }

    void onAttentionPointerEnded() override {
        MemoryScene::onAttentionPointerEnded();
        runSceneCustomScroll(0, "MEM_Diruzo_BasementHall_Scroll");
    }

    void onSceneCustomScrollFinished(Name scroll) override {
        if (scroll != "MEM_Diruzo_BasementHall_Scroll") return;
        report("MEM_M_OPEN_KITCHEN");
        continueStory();
    }

    // --- The card and the phone

    void onInvItemConsumed(Name item) override {
        if (!isOneOf(item, {"KEY_CARD_REPLICA", "DIRUZO_PHONE"})) return;
        openCloseupFrom(door);
        onCloseupInvItemConsumed(door, item);
    }

    void onCloseupInvItemConsumed(Name closeup, Name item) override {
        if (closeup == door && item == "KEY_CARD_REPLICA") insertCard();
        if (closeup == door && item == "DIRUZO_PHONE") connectPhone();
    }

    void insertCard() {
        cardInReader.set();
        completeHint("MEM5_ACT1_BASEMENT_CU", "BASEMENT_IN_CU_CARD");
        play(cu("anim_clip/anim_card"), "action_1").hudLocked().then([this] {
            showStoryBBT("BB_M_05_49");
            act(cu("card_red"), "hide").hudLocked().then([this] { act(cu("card_green"), "show").hudLocked().then([this] { switchDoorCUState(); }); });
        });
    }

    void connectPhone() {
        phoneGiven.set();
        completeHint("MEM5_ACT1_BASEMENT_CU", "BASEMENT_IN_CU_PHONE");
        show(phone());
        play(phone(), "action_1").hudLocked().then([this] { play(phone(), "idle_2").hudLocked().then([this] { sendPhoneAway(); }); });
    }

    void sendPhoneAway() {
        act(phone(), "action_left").hudLocked().then([this] {
            if (!isCodeRead()) return showStoryBBT("BB_M_05_50");
            phoneAtWork.set(false);
            switchDoorCUState();
        });
    }

    void bringPhoneBack() {
        act(phone(), "action_right").hudLocked().then([this] {
            phoneAtWork.set();
            switchDoorCUState();
        });
    }

    // --- The door from close by

    void onCloseupBeforeOpened(Name closeup) override {
        if (closeup != door) return;
        phoneAtWork.set(isCodeRead());
        restoreDisplay();
        switchDoorCUState();
    }

    void switchDoorCUState() {
        loop(cu("anim_clip/anim_card"), cardInReader ? "idle_2" : "idle_1");
        loop(cu("anim_clip/anim_door"), "idle_1");
        loop(phone(), isCodeRead() ? "idle_2" : "idle_1");
        setShown(cu("card_green"), cardInReader);
        setShown(cu("card_red"), !cardInReader);
        setEnabled(cu("cr_phone"), phoneAtWork);
        setEnabled(cu("cr_security_door_bbt"), !(cardInReader && phoneAtWork));
        setEnabled(cu("cr_security_door_use_item"), !(cardInReader && isCodeRead()));
        Keypad::setEnabled(*this, cardInReader && phoneAtWork);
        continueStory();
    }

    void onCloseupCatcherClickUp(Name, Name catcher) override {
        if (catcher == "cr_phone") return sendPhoneAway();
        if (Keypad::isKey(catcher)) return onButtonCatcherClickUp(catcher.back());
        if (catcher != "cr_security_door_bbt") return;
        if (isCodeRead() && !phoneAtWork) return bringPhoneBack();
        if (!cardInReader) return showIdleBBT("BB_M_05_48");
        if (!phoneAtWork) return showIdleBBT("BB_M_05_49");
    }

    void onCloseupClosed(Name closeup) override {
        if (closeup != door || !diruzo::securityUnlocked) return;
        report("MEM_SEC_DOOR_COMPLETE");
        disable("cr_cu_security_door_diruzo");
        showLamp(true);
    }

    void onBlackBarFinish(Name text) override {
        if (text == "BB_M_05_191") {
            wrongOnce.set();
            if (!diruzo::securityUnlocked) sendPhoneAway();
        }
        if (text == "BB_M_05_50" && getCU()) bringPhoneBack();
        if (isOneOf(text, {"BB_M_05_48", "BB_M_05_49"}) && !(cardInReader && phoneAtWork)) enable(cu("cr_security_door_bbt"));
    }

    // --- The keypad

    static bool checkNumpad() { return keypad.text() == doorCode; }
    engine::Label* display() const { return nodeOf<engine::Label>(cu("display")); }

    void restoreDisplay() {
        if (!display()) return;
        display()->setString(keypad.text());
        if (checkNumpad()) display()->setColor({0, 255, 0});
    }

    void moveKey(const char* movement, char key) { act(cu("buttons"), std::string(movement) + key); }

    void onCloseupCatcherClickDown(Name closeup, Name catcher) override {
        if (closeup == door && Keypad::isKey(catcher)) moveKey("press_", catcher.back());
    }

    void onCloseupCatcherClickCanceled(Name closeup, GameCloseup*, QVCatcherNode* catcher, Touch*, Event*) override {
        if (closeup == door && Keypad::isKey(catcher->getName())) moveKey("unpress_", catcher->getName().back());
    }

    void onButtonCatcherClickUp(char key) {
        moveKey("unpress_", key);
        playCasualSound("CH_4_BASEMENT", "CU_SECUR_DOOR_NUMBER_BUTTON");
        if (!display()) return;
        const bool isComplete = keypad.press(key);
        display()->setString(keypad.text());
        if (isComplete) checkNumpad() ? onEnterSuccess() : onEnterWrong();
    }

    void onEnterSuccess() {
        disable("cr_cu_security_door_diruzo");
        unlockScene("SECURITY");
        diruzo::securityUnlocked.set();
        Keypad::setEnabled(*this, false);
        act(cu("display"), "success");
        act(cu("lock"), "hide");
        act(cu("unlock"), "show");
        act(phone(), "action_end").hudLocked().then([this] { openDoor(); });
    }

    void openDoor() {
        play(cu("anim_clip/anim_door"), "action").hudLocked().then([this] {
            hide(cu("anim_clip/anim_door"));
            closeCU();
        });
        play("anim_door_right_1_cp", "action").hudLocked().then([this] { continueStory(); });
    }

    void onEnterWrong() {
        keypad.clear();
        restoreDisplay();
        act(cu("display"), "wrong");
        act(cu("lock"), "attention");
        playCasualSound("CH_4_BASEMENT", "CU_SECUR_DOOR_CODE_WRONG");
        showIdleBBT(wrongOnce ? "BB_M_05_192" : "BB_M_05_191");
    }
};

const SceneLogic<MEM_DIRUZO_BasementHall> memDiruzoBasementHall{"BASEMENT_HALL", {"MEM_DIRUZO"}};
