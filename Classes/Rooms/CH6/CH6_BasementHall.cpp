// The workshop's lock yields to its electronic key, or to a pry bar and the loss of its battery.

#include "Classes/Locations/House/LC_BasementHall.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH6_BasementHall : public LC_BasementHall {
    static constexpr Flag katPlaced{"FIRST_INITED"}, toolAwaited{"COUSEMERS_INITED"}, toolAwaitedAtLock{"CU_COSUMERS_INITED"},
        handleOffered{"CR_HANDLE_INITED"}, capOffered{"CR_CAP_INITED"}, coverOpened{"COVER_OPENED"}, keyPending{"NEED_USE_KEY"},
        barPending{"NEED_USE_MOUNT"}, katGone{"EXIT_FROM_BASEMENT"};

    static bool isDoorOpen() { return after("CU_WORKSHOP_DOOR_COMPLETED"); }
    static bool isToolFound() { return after("PRY_BAR@TAKEN") || after("ELECTRONIC_KEY@TAKEN"); }

    void onLCLogicOpened() override {
        setCUStateFunc("cu_workshop_door", [this] { updateCUWorkshopDoorState(); });
        if (after("DLG_CH6_D07@END") && once(katPlaced)) {
            enable("cr_workshop");
            placeHere("CHAR_KAT");
        }
        if (isToolFound() && once(toolAwaited)) enable("cr_workshop_consumer_key", "cr_workshop_consumer_bar");
        if (between("DLG_CH6_D06_01@END", "DLG_CH6_D19@END")) loop("CHAR_KAT", "idle_2");
        if (isDoorOpen()) play("anim_door_left", "idle_2");
        continueStory();
    }

    void updateSceneDynamicState() override {
        if (between("DLG_CH6_D07@END", "DLG_CH6_D06_01@END")) return runStoryDialog("DLG_CH6_D06_01");
        if (isDoorOpen() && before("DLG_CH6_D19@END")) return runStoryDialog("DLG_CH6_D19");
    }

    void onQVCharSATouched(Name character, Name) override {
        if (character == "CHAR_KAT") chat({{after("DLG_CH6_D19@END"), "DLG_CH6_IDLE_KAT_12"}, {after("DLG_CH6_D06_01@END"), "DLG_CH6_IDLE_KAT_10"}});
    }

    // --- The tools

    void onInvItemConsumed(Name item) override {
        if (!isOneOf(item, {"PRY_BAR", "ELECTRONIC_KEY"})) return;
        (item == "PRY_BAR" ? barPending : keyPending).set();
        disableConsumers();
        openCloseupFrom("cu_workshop_door");
    }

    void onCloseupInvItemConsumed(Name, Name item) override {
        if (item == "PRY_BAR") usePryBar();
        if (item == "ELECTRONIC_KEY") useElectronicKey();
    }

    void disableConsumers() { disable("cr_workshop_consumer_key", "cr_workshop_consumer_bar", cu("cr_cap_key"), cu("cr_cap_bar")); }

    void useElectronicKey() {
        keyPending.set(false);
        disableConsumers();
        openDoor("key");
        playSound("CU_WORKSHOP_UNLOCK");
        playSound("CU_WORKSHOP_DOOR_OPEN");
    }

    void usePryBar() {
        barPending.set(false);
        coverOpened.set();
        completeHint("CH06_BACK_TO_BASEMENT_BAR", "USE_PRY_BAR");
        disableConsumers();
        disable(cu("cr_cap"));
        enable(cu("cr_bb_6_24"));
        setSwipeable(cu("cr_battery"), true);
        play(doorLock(), "action_pray_bar_1").locked().thenLoop("idle_pray_bar_1");
        playSound("CU_WORKSHOP_PANEL_BREAK");
    }

    void removeBattery() {
        disable(cu("cr_battery"));
        openDoor("pray_bar_2");
        playSound("CU_WORKSHOP_BATTERY_REMOVE");
    }

    // The lock and the handle each have an action and a rest of that name.
    void openDoor(Name way) {
        report("CU_WORKSHOP_DOOR_COMPLETED");
        openErrand("WORKSHOP", "cr_workshop");
        disable("cr_cu_workshop_door");
        play(doorLock(), "action_" + way).locked().thenLoop("idle_" + way).then([this] { closeCU(0.5f); });
        play(handle(), "action_" + way).thenLoop("idle_" + way);
    }

    // --- The close-up

    static Thing doorLock() { return cu("anim_clipper/anim_door"); }
    static Thing handle() { return cu("anim_clipper/anim_handle"); }

    void updateCUWorkshopDoorState() {
        if (once(handleOffered)) enable(cu("cr_handle"));
        if (once(capOffered)) enable(cu("cr_cap"));
        if (isToolFound() && once(toolAwaitedAtLock)) enable(cu("cr_cap_key"), cu("cr_cap_bar"));
        act(cu("light"), "flick");
        loop(handle(), "idle_1");
        loop(doorLock(), coverOpened ? "idle_pray_bar_1" : "idle_1");
        if (!coverOpened) return;
        hide(cu("close"));
        show(cu("cover_open"), cu("cover_open_light"));
    }

    void onCloseupOpened(Name closeup) override {
        if (closeup != "cu_workshop_door") return;
        if (keyPending) useElectronicKey();
        else if (barPending) usePryBar();
        if (coverOpened) enableGestures(cu("cr_battery"));
    }

    void onCloseupCatcherClickUp(Name closeup, Name catcher) override {
        if (closeup != "cu_workshop_door") return;
        if (catcher == "cr_battery") removeBattery();
        if (catcher == "cr_handle" && !isDoorOpen()) {
            play(handle(), "action_shake").locked().thenLoop("idle_1");
            playSound("CU_WORKSHOP_HANDLE_LOCKED");
            showIdleBBT("BB_6_29");
        }
        if (catcher != "cr_cap") return;
        const std::string text = firstOf({{!isToolFound(), "BB_6_10"}, {holds("ELECTRONIC_KEY"), "BB_6_25"}, {holds("PRY_BAR"), "BB_6_26"}});
        if (!text.empty()) showIdleBBT(text);
    }

    void onCloseupClosed(Name) override {
        if (!isDoorOpen()) return;
        play("anim_door_left", "action");
        playSound("DOOR_OPEN_AFTER_CU");
        continueStory();
    }

    // --- Dialogs and leaving

    void katShifts(Name track, Name idle) {
        play("CHAR_KAT", track).thenLoop(idle);
        playSound("KAT_HAND_TO_WAIST");
    }

    void onDialogStarts(Name dialog) override {
        if (dialog == "DLG_CH6_D19") katShifts("action_2", "idle_1");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog != "DLG_CH6_D06_01") return;
        enable("cr_cu_workshop_door");
        katShifts("action_1", "idle_2");
    }

    void onLeaveCurrentScene(Name) override {
        if (isDoorOpen() && once(katGone)) dismiss("CHAR_KAT", "State1");
    }
};

const SceneLogic<CH6_BasementHall> ch6BasementHall{"BASEMENT_HALL", {"CH6"}};
