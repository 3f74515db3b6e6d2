// The ice machine needs its pipe put back, and then a bag. Night has fallen when the bag is full.

#include "Classes/Hints/InterestPointsManager.h"
#include "Classes/Locations/House/LC_Fridge.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH7_Fridge : public LC_Fridge {
    static constexpr Flag searchOffered{"HO_FRIDGE_ENABLED"}, bagAwaited{"CU_ICE_MACHINE_INITED_AFTER_BAG_TAKEN"};
    static constexpr Deed pullingInVain{"HANDLE_PULL_FIRST_STARTED", "HANDLE_PULL_FIRST_ENDED"}, openingCap{"CAP_OPEN_STARTED", "CAP_OPEN_ENDED"},
        connectingPipe{"PIPE_CONNECT_STARTED", "PIPE_CONNECT_ENDED"}, spillingIce{"HANDLE_PULL_SECOND_STARTED", "HANDLE_PULL_SECOND_ENDED"},
        hangingBag{"ICE_BAG_USE_STARTED", "ICE_BAG_USE_ENDED"}, fillingBag{"HANDLE_PULL_DOWN_STARTED", "HANDLE_PULL_DOWN_ENDED"};

    void onLCLogicOpened() override {
        setCUStateFunc("cu_ice_machine", [this] { updateCUIceMachineState(); });
        if (after("DLG_CH7_D01@END") && reportOnce("CH7_FRIDGE_ENTER")) enable("cr_cu_ice_machine");
        enableHOFridge();
        updateSceneStaticState();
        continueStory();
    }

    void enableHOFridge() {
        if (spillingIce.finished && once(searchOffered)) openErrand("HO_FRIDGE", "cr_ho_fridge");
        if (after("ICE_BAG@TAKEN")) disable("cr_ho_fridge");
    }

    void updateSceneStaticState() {
        if (openingCap.started && !connectingPipe.started) hide("ice_door_close");
        if (connectingPipe.finished) show("ice_door_close");
        if (hangingBag.started && !fillingBag.started) show("ice_bag_empty");
        if (!fillingBag.started) return;
        hide("ice_bag_empty");
        setShown("ice_bag_full", before("ICE_MACHINE_COMPLETED"));
    }

    void updateSceneDynamicState() override {
        if (between("ICE_BAG@TAKEN", "BB_7_04@END")) return showStoryBBT("BB_7_04");
        if (between("ICE_BAG_WITH_ICE@TAKEN", "BB_7_05@END")) return showStoryBBT("BB_7_05");
    }

    // --- The bag

    void onIBItemAdded(Name item) override {
        LC_Fridge::onIBItemAdded(item);
        if (item == "ICE_BAG") {
            enable("cr_ice_bag_consumer");
            disable("cr_ho_fridge");
        }
        if (isOneOf(item, {"ICE_BAG", "ICE_BAG_WITH_ICE"})) continueStory();
    }

    void onInvItemConsumed(Name item) override {
        if (item == "ICE_BAG") openCloseupFrom("cu_ice_machine");
    }

    void onCloseupInvItemConsumed(Name, Name item) override {
        if (item == "ICE_BAG") runIceBagUseAnim();
    }

    // --- The close-up

    static Thing machine() { return cu("anim_clipper/anim_ice_machine"); }

    void updateCUIceMachineState() {
        for (const char* catcher : {"cr_handle", "cr_cap", "cr_pipe"}) enableGestures(cu(catcher));
        if (after("DLG_CH7_D01@END") && reportOnce("CLOSEUP_ICE_OPEN")) enable(cu("cr_handle"), cu("cr_bbt"));
        if (after("ICE_BAG@TAKEN") && once(bagAwaited)) enable(cu("cr_cu_ice_bag_consumer"));
        if (isUnfinished(openingCap)) onCapOpenAnimEnded();
        if (isUnfinished(hangingBag)) onIceBagUseAnimEnded();
        if (isUnfinished(fillingBag)) onHandlePullDownAnimEnded();
        if (hangingBag.started || (openingCap.finished && !connectingPipe.finished)) restMachine();
    }

    void restMachine() {
        const bool isCapOpen = openingCap.finished && !connectingPipe.started;
        loop(machine(), {{fillingBag.started, "idle_4"}, {hangingBag.started, "idle_3"}, {isCapOpen, "idle_2"}, {true, "ilde_1"}});
    }

    void onCloseupOpened(Name closeup) override {
        if (closeup != "cu_ice_machine") return;
        if (after("ICE_BAG@USED") && !hangingBag.started) runIceBagUseAnim();
        if (isUnfinished(connectingPipe)) onPipeConnectAnimEnded();
    }

    void onCloseupClosed(Name) override { enableHOFridge(); }

    void onCloseupCatcherClickUp(Name closeup, Name catcher) override {
        if (closeup != "cu_ice_machine") return;
        if (catcher == "cr_bbt") remarkOnMachine();
        if (catcher == "cr_handle") pullHandle();
        if (catcher == "cr_bag") runTakeBagAnim();
        if (catcher == "cr_cap") {
            disable(cu("cr_cap"), cu("cr_handle"), cu("cr_bbt"));
            work(openingCap, "CU_ICE_MACHINE_DOOR_OPEN", "action_2", &CH7_Fridge::onCapOpenAnimEnded);
            updateSceneStaticState();
        }
        if (catcher == "cr_pipe") {
            disable(cu("cr_pipe"));
            work(connectingPipe, "CU_ICE_MACHINE_FIX", "action_3", &CH7_Fridge::onPipeConnectAnimEnded);
        }
    }

    void remarkOnMachine() {
        const std::string text = firstOf({{!pullingInVain.finished, "BB_7_09"},
                                          {!openingCap.finished, "BB_7_15"},
                                          {connectingPipe.finished && !spillingIce.finished, "BB_7_09"},
                                          {spillingIce.finished && before("ICE_BAG@TAKEN"), "BB_7_03_REPEAT"},
                                          {holds("ICE_BAG"), "BB_7_10"},
                                          {after("ICE_BAG@USED") && !fillingBag.finished, "BB_7_11"},
                                          {fillingBag.finished && before("ICE_MACHINE_COMPLETED"), "BB_7_23"}});
        if (!text.empty()) showIdleBBT(text);
    }

    // --- The steps, and how each of them ends

    void work(const Deed& deed, Name sound, Name track, void (CH7_Fridge::*onEnded)()) {
        begin(deed);
        if (!sound.empty()) playSound(sound);
        play(machine(), track).locked().then([this, onEnded] {
            if (!nodeOf(machine())) return; // its next opening sees to the rest
            (this->*onEnded)();
            restMachine();
        });
    }

    static void completeActiveHint(Name interestPoint, Name hint) {
        if (InterestPointsManager::getInstance().checkIsHintActive(interestPoint, hint)) completeHint(interestPoint, hint);
    }

    void pullHandle() {
        if (!connectingPipe.finished) return work(pullingInVain, "CU_ICE_DOESNT_WORK", "action_1", &CH7_Fridge::onHandlePullFirstAnimEnded);
        if (before("ICE_BAG@USED")) return work(spillingIce, "CU_ICE_MACHINE_DISPENS_ICE_NO_BAG", "ice", &CH7_Fridge::onHandlePullSecondAnimEnded);
        if (fillingBag.finished) return;
        disable(cu("cr_handle"), cu("cr_bbt"));
        work(fillingBag, "CU_ICE_MACHINE_DISPENS_ICE", "ice2", &CH7_Fridge::onHandlePullDownAnimEnded);
    }

    void runIceBagUseAnim() {
        disable(cu("cr_cu_ice_bag_consumer"), "cr_ice_bag_consumer");
        work(hangingBag, {}, "ice_bag", &CH7_Fridge::onIceBagUseAnimEnded);
        updateSceneStaticState();
        continueStory();
    }

    void onHandlePullFirstAnimEnded() {
        finish(pullingInVain);
        completeActiveHint("CH07_FIND_ICE", "ICE_MACHINE_HANDLE_1");
        if (!openingCap.finished) setSwipeable(cu("cr_cap"), true);
        enableGestures(cu("cr_handle"));
        showIdleBBT("BB_7_15");
    }

    void onCapOpenAnimEnded() {
        finish(openingCap);
        setSwipeable(cu("cr_pipe"), true);
    }

    void onPipeConnectAnimEnded() {
        finish(connectingPipe);
        completeActiveHint("CH07_FIND_ICE", "ICE_MACHINE_DOOR");
        enable(cu("cr_bbt"));
        setSwipeable(cu("cr_handle"), true);
        showIdleBBT("BB_7_21");
        updateSceneStaticState();
    }

    void onHandlePullSecondAnimEnded() {
        finish(spillingIce);
        showStoryBBT(after("BB_7_03@END") ? "BB_7_03_REPEAT" : "BB_7_03");
    }

    void onIceBagUseAnimEnded() {
        finish(hangingBag);
        completeActiveHint("CH07_FILL_ICE_BAG", "PUT_ICE_BAG");
        setSwipeable(cu("cr_handle"), true);
    }

    void onHandlePullDownAnimEnded() {
        finish(fillingBag);
        completeActiveHint("CH07_FILL_ICE_BAG", "ICE_MACHINE_HANDLE_3");
        enable(cu("cr_bag"), cu("cr_bbt"));
        updateSceneStaticState();
        continueStory();
    }

    void runTakeBagAnim() {
        disable("cr_cu_ice_machine", cu("cr_bbt"), cu("cr_bag"));
        receive("ICE_BAG_WITH_ICE");
        report("ICE_MACHINE_COMPLETED");
        profile().applyMidChapterSwitchByName("TO_NIGHT");
        playSound("CU_ICE_BAG_TAKEN");
        play(machine(), "action_4").locked().hudLocked().then([this] {
            updateSceneStaticState();
            closeCU();
        });
    }
};

const SceneLogic<CH7_Fridge> ch7Fridge{"FRIDGE", {"CH7"}};
