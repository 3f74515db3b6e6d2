// Radoz won't go to dinner without her necklace. It is in the purse, and broken; the pliers are on the manicure table.

#include "Classes/Gui/GuiManagerListener.h"
#include "Classes/Locations/House/LC_AquariumRoom.h"
#include "Classes/Sessions/Scripts/Room.h"
#include "corvel/files/BProfileManager.h"

#include <utility>

class CH2_AquaRoomNight : public LC_AquariumRoom, private GuiManagerListener {
public:
    CH2_AquaRoomNight() { GuiManager::getInstance().addGuiManagerListener(this); }

private:
    static constexpr Flag nightFallen{"TT_CH2_02_END"}, notificationsOffered{.name = "en_s_showed", .tag = "PLAYER"};
    static constexpr const char *purseHints = "CH02_BACKTO_AQUA_ROOM", *mendingHints = "CH02_AQUA_FIX_NECKLACE";
    static constexpr Deed openingPurse{Mark::point("PURSE_OPEN_ANIM_STARTED"), Mark::point("PURSE_OPEN_ANIM_FINISHED"), purseHints, {"OPEN_PURSE"}},
        pullingOut{Mark::point("JEWELRY_OUT_ANIM_STARTED"), Mark::point("JEWELRY_OUT_ANIM_FINISHED"), purseHints, {"OPEN_PURSE_CU", "MOVE_NECKLACE"}},
        takingPliers{Mark::point("PLIERS_TAKE_ANIM_STARTED"), Mark::point("PLIERS_TAKE_ANIM_FINISHED")},
        mending{Mark::point("PURSE_FIX_ANIM_STARTED"), Mark::point("PURSE_FIX_ANIM_FINISHED"), mendingHints, {"FIX_NECKLACE"}},
        takingNecklace{Mark::point("NECKLACE_TAKE_ANIM_STARTED"), Mark::point("NECKLACE_TAKE_ANIM_FINISHED"), mendingHints,
                       {"TAKE_NECKLACE", "OPEN_PURSE_CU_FIX"}},
        puttingOn{"RADOZ_PUT_ANIM_STARTED", "RADOZ_PUT_ANIM_FINISHED"};
    // Three idle texts that are shown once.
    static constexpr Deed arrivalText{"BB_2_52_START", "BB_2_52_END"}, mirrorText{"BB_2_27_START", "BB_2_27_END"},
        mendedText{"BB_2_28_START", "BB_2_28_END"};

    // Used on the scene, and waiting for their close-up.
    bool pliersPending_ = false, necklacePending_ = false;

    void onLCLogicOpened() override {
        setCUStateFunc("cu_manicure_table", [this] { updateCUManicureTableState(); });
        setCUStateFunc("cu_mirror_necklace", [this] { updateCUMirrorNecklaceState(); });
        setCUStateFunc("cu_jewelry_purse", [this] { updateCUJewelryPurseState(); });
        restoreNoneFinishStates();
        sideScenesDependences();
        updateSceneStaticState();
        continueStory();
    }

    void restoreNoneFinishStates() {
        if (after("DLG_CH2_D3@END") && after("DLG_CH2_D5@END") && hud() && hud()->getCurrentlyRunningTransitionID() != "TT_CH2_02") nightFallen.set();
        if (after("NECKLACE@USED")) {
            disable("cr_consumer_necklace", "cr_cu_mirror_necklace");
            finish(puttingOn);
        }
        repair(puttingOn, pullingOut, takingPliers, mending, openingPurse, takingNecklace, arrivalText, mirrorText, mendedText);
    }

    void sideScenesDependences() {
        if (before("DLG_CH2_D5@END") || !reportOnce("AQUA_VISIT_AFTER_DLG_CH2_D5")) return;
        enable("cr_cu_manicure_table", "cr_cu_jewelry_purse", "cr_exit_block");
        disable("cr_prev_scene");
        if (after("DLG_CH2_D3@END")) lockScene("POOL_PATIO");
    }

    void updateSceneStaticState() {
        if (before("AQUA_VISIT_AFTER_DLG_CH2_D5")) return;
        setShown("lamp/purse_closed", !openingPurse.started);
        setShown("lamp/purse_opened", openingPurse.started);
        if (!pullingOut.started) return;
        setShown("lamp/necklace", !mending.started);
        setShown("lamp/necklace_repaired", mending.started && !takingNecklace.started);
    }

    void updateSceneDynamicState() override {
        if (after("BB_2_30@END")) offerNotifications();
        if (nightFallen && !arrivalText.finished) return showIdleBBT("BB_2_52");
        if (arrivalText.finished && before("BB_2_20@END")) return showStoryBBT("BB_2_20");
        if (pullingOut.finished && before("BB_2_21@END")) return showStoryBBT("BB_2_21");
        if (between("NECKLACE@TAKEN", "BB_2_23@END")) return showStoryBBT("BB_2_23");
        if (puttingOn.finished && before("BB_2_30@END")) return showStoryBBT("BB_2_30");
        if (mending.finished && !mendedText.finished) return showIdleBBT("BB_2_28");
    }

    static void offerNotifications() {
        const bool isWanted = BGameManager::getInstance()->getProfileManager()->getBool("push_new", false);
        if (isWanted && !notificationsOffered && inventory().canShowSystemNotificationWindow()) GuiManager::getInstance().showSmallNotification();
    }

    void onWindowClosed(Name window) override {
        if (window == "WND_NOTIFICATIONS_ON_SMALL") updateSceneDynamicState();
    }

    // --- Items

    void onInvItemConsumed(Name item) override {
        if (item == "NECKLACE") {
            necklacePending_ = true;
            openCloseupFrom("cu_mirror_necklace", "cr_consumer_necklace");
        }
        if (item == "PLIERS") {
            pliersPending_ = true;
            openCloseupFrom("cu_jewelry_purse", "cr_consumer_pliers");
            begin(mending);
        }
    }

    void onCloseupOpened(Name) override {
        if (std::exchange(pliersPending_, false)) runJewelryFixAnim();
        else if (std::exchange(necklacePending_, false)) runRadozPutNecklace();
    }

    void onCloseupInvItemConsumed(Name closeup, Name item) override {
        if (closeup == "cu_mirror_necklace" && item == "NECKLACE") runRadozPutNecklace();
        if (closeup == "cu_jewelry_purse" && item == "PLIERS") runJewelryFixAnim();
    }

    void onIBItemAdded(Name item) override {
        LC_AquariumRoom::onIBItemAdded(item);
        if (item != "PLIERS" && item != "NECKLACE") return;
        enable(item == "PLIERS" ? "cr_consumer_pliers" : "cr_consumer_necklace");
        updateSceneStaticState();
        continueStory();
        if (item == "PLIERS") unlockAfterPliers();
    }

    void onCloseupCatcherClickUp(Name closeup, Name catcher) override {
        if (closeup == "cu_manicure_table") onTableTapped(catcher);
        if (closeup == "cu_jewelry_purse" && nodeOf(purse())) onPurseTapped(catcher);
        if (closeup == "cu_mirror_necklace" && !puttingOn.finished) showIdleBBT("BB_2_26");
    }

    // --- The purse

    static Thing purse() { return cu("anim_clipper/anim_purse"); }

    void updateCUJewelryPurseState() {
        show(cu("anim_clipper"));
        if (!nodeOf(purse())) return;
        const bool isTaken = mending.finished && takingNecklace.started;
        loop(purse(), {{!openingPurse.finished, "idle_1"}, {!pullingOut.finished, "idle_2"}, {!mending.started, "idle_3"}, {!isTaken, "idle_4"},
                       {true, "idle_5"}});
        setSwipeable(cu("cr_open_purse"), !openingPurse.finished);
        setSwipeable(cu("cr_take_necklace_out"), openingPurse.finished && !pullingOut.finished);
        setEnabled(cu("cr_bb_fix"), pullingOut.finished && !isTaken);
        setEnabled(cu("cr_pliers_consumer"), pullingOut.finished && !mending.started);
        setEnabled(cu("cr_take_necklace"), mending.finished && !isTaken);
        if (mending.finished) updateSceneStaticState();
    }

    void onPurseTapped(Name catcher) {
        if (catcher == "cr_open_purse") workOnPurse(openingPurse, "CU_AQUA_NECKLACE_OPEN", "open");
        if (catcher == "cr_take_necklace_out") workOnPurse(pullingOut, "CU_AQUA_NECKLACE_OUT", "get_chain");
        if (catcher == "cr_take_necklace") runJewelryTakeAnim();
        if (catcher == "cr_bb_fix" || catcher == "cr_pliers_consumer")
            showIdleBBT(firstOf({{before("PLIERS@TAKEN"), "BB_2_22"}, {after("PLIERS@USED"), "BB_2_33"}, {true, "BB_2_24"}}));
    }

    void workOnPurse(const Deed& deed, Name sound, Name track) {
        if (!deed.started) begin(deed);
        updateSceneStaticState();
        playSound(sound);
        play(purse(), track).locked().then([this, &deed] {
            finish(deed);
            updateCUJewelryPurseState();
            continueStory();
        });
    }

    void runJewelryFixAnim() {
        disable("cr_consumer_pliers");
        workOnPurse(mending, "CU_AQUA_PLIERS_USE", "chain_fixes");
    }

    void runJewelryTakeAnim() {
        begin(takingNecklace);
        updateSceneStaticState();
        receive("NECKLACE");
        enable("cr_cu_mirror_necklace");
        disable("cr_cu_jewelry_purse");
        playSound("CU_AQUA_NECKLACE_TAKE");
        play(purse(), "pick_up_chain").locked().then([this] {
            finish(takingNecklace);
            updateCUJewelryPurseState();
            closeCU();
        });
    }

    // --- The manicure table

    void updateCUManicureTableState() {
        if (!takingPliers.started) show(cu("pliers"), cu("patch_pliers"));
        setEnabled(cu("cr_bbt"), before("BB_2_21@START"));
        for (const char* catcher : {"cr_item1", "cr_item2", "cr_pliers"}) setEnabled(cu(catcher), after("BB_2_21@START"));
    }

    void onTableTapped(Name catcher) {
        if (catcher != "cr_pliers") showIdleBBT(pullingOut.started ? "BB_2_25" : "BB_2_46");
        else if (pullingOut.started && !takingPliers.started) runPliersTakeAnim();
    }

    // Everything stays locked until the text that follows has ended.
    void runPliersTakeAnim() {
        begin(takingPliers);
        receive("PLIERS");
        disable("cr_cu_manicure_table");
        playSound("CU_AQUA_PLIERS_TAKE");
        lockTouches();
        lockMainGui();
        act(cu("pliers"), "take").then([this] {
            finish(takingPliers);
            showIdleBBT("BB_2_24");
        });
    }

    void unlockAfterPliers() {
        unlockTouches();
        unlockMainGui();
    }

    // --- The mirror

    static Thing radoz() { return cu("anim_clipper/anim_radoz"); }

    void updateCUMirrorNecklaceState() {
        show(cu("anim_clipper"));
        loop(radoz(), puttingOn.finished ? "idle_2" : "idle_1");
        for (const char* catcher : {"cr_mirror", "cr_necklace_consumer"}) setEnabled(cu(catcher), !puttingOn.finished);
    }

    void runRadozPutNecklace() {
        disable("cr_consumer_necklace", "cr_cu_mirror_necklace");
        begin(puttingOn);
        playSound("CU_AQUA_NECKLACE_PUTON");
        play(radoz(), "action_1").locked().then([this] {
            finish(puttingOn);
            updateCUMirrorNecklaceState();
            showIdleBBT("BB_2_27");
        });
    }

    void onCloseupClosed(Name closeup) override {
        if (closeup == "cu_mirror_necklace") continueStory();
    }

    // --- Texts

    static const Deed* onceOnly(Name text) {
        return text == "BB_2_52" ? &arrivalText : text == "BB_2_27" ? &mirrorText : text == "BB_2_28" ? &mendedText : nullptr;
    }

    void onBlackBarStart(Name text) override {
        if (const Deed* showing = onceOnly(text)) begin(*showing);
    }

    void onBlackBarFinish(Name text) override {
        if (const Deed* showing = onceOnly(text)) finish(*showing);
        if (isOneOf(text, {"BB_2_52", "BB_2_20", "BB_2_28"})) continueStory();
        if (text == "BB_2_27") closeCU();
        if (text == "BB_2_21" && checkCUName("cu_manicure_table")) updateCUManicureTableState();
        if (text == "BB_2_24" && checkCUName("cu_manicure_table")) {
            unlockAfterPliers();
            closeCU();
        }
        if (text == "BB_2_30") {
            offerNotifications();
            onSceneLogicCompleted();
        }
    }

    void onSceneLogicCompleted() {
        unlockScene("POOL_PATIO");
        unlockScene("DINNING_HALL");
        disable("cr_exit_block");
        enable("cr_prev_scene");
    }

    void onTransitionEffectFinish(Name effect) override {
        if (effect != "TT_CH2_02") return;
        nightFallen.set();
        continueStory();
    }
};

const SceneLogic<CH2_AquaRoomNight> ch2AquaRoomNight{"AQUA_ROOM", {"CH2_NIGHT"}};
