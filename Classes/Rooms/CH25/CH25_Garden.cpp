// Zod is kicking his own door: somebody has glued the lock. Radoz frees it with solvent. Later Zivuz sends for her.

#include "Classes/Locations/Island/LC_Garden.h"
#include "Classes/SceneTools/SessionParallaxerNode.h"
#include "Classes/Sessions/GameSession.h"
#include "Classes/Sessions/Scripts/Room.h"

#include <utility>

class CH25_Garden : public LC_Garden {
    enum class Lock { Stuck = 0, Sprayed = 1, Free = 3 };
    static constexpr Saved<Lock> doorLock{"DOOR_STATE"};
    static constexpr Flag zodPlaced{"LOGIC_START_A"}, zodWaiting{"LOGIC_START_B"}, zodGone{"ZOD_TO_VOID"}, zodWatched{"FADE_OUT"};
    static constexpr const char *curtain = "FADE_OUT", *keyhole = "anim_clipper/anim_door";

    bool isWatching_ = false;
    bool sprayedOnScene_ = false; // it waits for the close-up

    void onLCLogicOpened() override {
        setCUStateFunc("cu_zod_door", [this] { updateCUZodDoor(); });
        if (after("BB_25_05@END") && once(zodPlaced)) placeHere("CHAR_ZOD");
        else if (after("HO_SECURITY@TPL_3@COMPLETE") && once(zodWaiting)) placeHere("CHAR_ZOD", "State2");
        else if (after("DLG_CH25_05@END") && once(zodGone)) removeCharFromCurrentScene("CHAR_ZOD");
        updateCharsIdleStates();
        updateSceneStaticState();
        continueStory();
    }

    void updateCharsIdleStates() {
        if (!isHere("CHAR_ZOD")) return;
        setCharState("CHAR_ZOD", zodWatched ? "State2" : "State1");
        loop("CHAR_ZOD", "idle_1");
    }

    void updateSceneStaticState() {
        const bool isOpen = after("SAFARI_DOOR_OPENED");
        if (before("HO_SECURITY@TPL_3@COMPLETE")) setShown("c_zod_umb", !zodWatched);
        isOpen ? openErrand("SAFARI", "cr_safary_gr") : closeErrand("SAFARI", "cr_safary_gr");
        loop("anim_door_l", isOpen ? "idle_2" : "idle_1");
        setShown("anim_door_l", before("DLG_CH25_04@END"));
        setShown("anim_door_l2", after("DLG_CH25_04@END"));
    }

    void updateSceneDynamicState() override {
        if (zodPlaced && before("BB_25_12@END")) return showStoryBBT("BB_25_12");
        if (after("BB_25_12@END") && !zodWatched) return zoomIn();
        if (zodWatched && before("DLG_CH25_02@END")) return runStoryDialog("DLG_CH25_02");
        if (zodWaiting && before("DLG_CH25_03@END")) return runStoryDialog("DLG_CH25_03");
        if (doorLock == Lock::Free && before("SAFARI_DOOR_OPENED")) return openDoor();
        if (between("SAFARI_DOOR_OPENED", "DLG_CH25_04@END")) return runStoryDialog("DLG_CH25_04");
        if (between("DLG_CH25_06@END", "BB_25_11@END")) return announceMessage("BB_25_11");
        if (between("BB_25_11@END", "ZIVUZ@BLOCK_ID12@END")) return runAbonentPlayableBlock("ZIVUZ", "BLOCK_ID12");
    }

    // --- Radoz watches Zod from afar. All is locked until the curtain has lifted.

    void zoomIn() {
        if (std::exchange(isWatching_, true)) return;
        lockMainGui();
        lockTouches();
        act(getContainer()->getContainerNode(), "zoom_in").then([this] { zodKicks(); });
    }

    void zodKicks() {
        play("CHAR_ZOD", "action_1").thenLoop("idle_2").then([this] { act("CHAR_ZOD", "delay").then([this] { zoomOut(); }); });
    }

    void zoomOut() {
        act(getContainer()->getContainerNode(), "zoom_out").then([] { runCurtain(curtain); });
    }

    void onSceneCurtainFadeInFinish(Name id) override {
        if (id != curtain) return;
        setCharState("CHAR_ZOD", "State2");
        loop("CHAR_ZOD", "idle_1");
        hide("c_zod_umb");
        if (getSession() && getSession()->getSessionParallaxer()) getSession()->getSessionParallaxer()->alignSession(0.35f);
    }

    void onSceneCurtainFadeOutFinish(Name id) override {
        if (id != curtain) return;
        unlockMainGui();
        unlockTouches();
        zodWatched.set();
        updateCharsIdleStates();
        continueStory();
    }

    void onQVCharSATouched(Name character, Name) override {
        if (character != "CHAR_ZOD") return;
        chat({{between("DLG_CH25_02@END", "HO_SECURITY@TPL_3@COMPLETE"), "DLG_CH25_IDLE_ZOD_01"},
              {between("DLG_CH25_03@END", "SOLVENT_SPRAY@USED"), "DLG_CH25_IDLE_ZOD_02"},
              {between("DLG_CH25_04@END", "DLG_CH25_05@END"), "DLG_CH25_IDLE_ZOD_03"}});
    }

    // --- The door

    bool spray(Name item) {
        if (item != "SOLVENT_SPRAY") return false;
        disable("cr_spray_consumer");
        doorLock.set(Lock::Sprayed);
        return true;
    }

    void onInvItemConsumed(Name item) override {
        if (!spray(item)) return;
        sprayedOnScene_ = true;
        openCloseupFrom("cu_zod_door");
    }

    void onCloseupInvItemConsumed(Name, Name item) override {
        if (spray(item)) freeLock();
    }

    void onCloseupOpened(Name closeup) override {
        if (closeup == "cu_zod_door" && std::exchange(sprayedOnScene_, false)) freeLock();
    }

    void updateCUZodDoor() {
        if (doorLock == Lock::Sprayed && !sprayedOnScene_) return freeLock();
        if (doorLock == Lock::Stuck) enable(cu("cr_rotate_key"), cu("cr_spray_consumer"));
        loop(cu(keyhole), doorLock == Lock::Free ? "idle_2" : "idle_1");
        if (doorLock == Lock::Free) closeCU(0.5f);
    }

    void freeLock() {
        disable(cu("cr_rotate_key"), cu("cr_spray_consumer"), "cr_cu_zod_door");
        doorLock.set(Lock::Free);
        play(cu(keyhole), "action_2").locked().then([this] { updateCUZodDoor(); });
    }

    void onCloseupCatcherClickUp(Name, Name catcher) override {
        if (catcher == "cr_rotate_key") play(cu(keyhole), "action_1").locked().thenLoop("idle_1").then([this] { showIdleBBT("BB_25_06"); });
    }

    void onCloseupClosed(Name) override {
        if (doorLock == Lock::Free) continueStory();
    }

    void openDoor() {
        report("SAFARI_DOOR_OPENED");
        switchGardenDoorHint();
        play("anim_door_l", "action_1").locked().hudLocked().then([this] {
            updateSceneStaticState();
            continueStory();
        });
    }

    // From now on the hint to the suite lights up the open door.
    void switchGardenDoorHint() {
        Node *shut = nodeOf("hint_safary"), *open = nodeOf("hint_safary_open");
        if (!shut || !open) return;
        shut->setName("hint_safary_open");
        open->setName("hint_safary");
    }

    // --- Dialogs and texts

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH25_03") enable("cr_cu_zod_door", "cr_spray_consumer");
    }

    void onBlackBarFinish(Name text) override {
        if (text == "BB_25_11") unlockMainGui();
        if (text == "BB_25_11" || text == "BB_25_12") continueStory();
    }
};

const SceneLogic<CH25_Garden> ch25Garden{"GARDEN", {"CH25"}};
