// Two tablecloths are in the washer. A sapphire falls out of the one that Radoz takes, and she won't leave without it.

#include "Classes/Locations/House/LC_BasementHall.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH9_BasementHall : public LC_BasementHall {
    static constexpr Flag washerOffered{"STATE_A_INITED"}, washerSeen{"CU_TABLECLOTH_INITED"}, switchedOff{"BUTTON_OFF"}, doorOpened{"DOOR_OPENED"},
        sapphireSeen{"CR_TAKE_INITED"};
    static constexpr SavedText colourTaken{"TABLECLOTH_COLOR"};
    static constexpr const char* hints = "CH09_TABLECLOTH_CU";
    static constexpr const char* neighbours[]{"DINNING_HALL", "SECURITY", "KITCHEN", "WORKSHOP"};

    static bool hasCloth() { return after("RED_TABLECLOTH@TAKEN") || after("YELLOW_TABLECLOTH@TAKEN"); }

    void onLCLogicOpened() override {
        if (!hasCloth()) setCUStateFunc("cu_tablecloth", [this] { updateCUTableclothState(); });
        if ((after("DLG_CH9_D08_01@END") || after("DLG_CH9_D08_02@END")) && once(washerOffered)) enable("cr_cu_tablecloth");
        // The game may have stopped while the sapphire flew to the bar.
        if (after("SAPPHIRE@TAKEN") && isEnabled("cr_locker_bbt")) setExitsBarred(false);
        updateSceneStaticState();
        continueStory();
    }

    void updateSceneStaticState() {
        const bool sapphireLies = hasCloth() && before("SAPPHIRE@TAKEN") && !isLastReceived("SAPPHIRE");
        setShown("sapphire", sapphireLies);
        if (sapphireLies) act("sapphire", "shine");
        else stop("sapphire", "shine");

        const bool runs = washerOffered && !switchedOff && nodeOf("anim_drayer");
        runs ? loop("anim_drayer", "idle_1") : hide("anim_drayer");
        if (switchedOff) stopSound("CU_WASHER_LOOP");
        setShown("washing_machine_closed", !runs && !doorOpened);
        setShown("opened", doorOpened);
        setShown("opened/red_cloth", colourTaken.get() != "RED");
        setShown("opened/yellow_cloth", colourTaken.get() != "YELLOW");
    }

    void updateSceneDynamicState() override {
        if (hasCloth() && before("BB_9_09@END")) return showStoryBBT("BB_9_09");
        if (between("SAPPHIRE@TAKEN", "BB_9_12@END")) return showStoryBBT("BB_9_12");
    }

    // --- Items and exits

    void onIBItemAdded(Name item) override {
        LC_BasementHall::onIBItemAdded(item);
        if (item == "SAPPHIRE") {
            setExitsBarred(false);
            showIdleBBT("BB_9_08");
        }
        if (item != "RED_TABLECLOTH" && item != "YELLOW_TABLECLOTH") return;
        profile().addNewSignificantForStoryChoiceVariant(item == "RED_TABLECLOTH" ? "A" : "B");
        setExitsBarred(true);
        playSound("CRYSTAL_DROP");
        act("sapphire", "shine");
        act("sapphire", "drop").locked().then([this] { continueStory(); });
    }

    void setExitsBarred(bool barred) {
        for (const char* scene : neighbours) profile().setSceneUnlock(scene, !barred);
        setEnabled("cr_locker_bbt", barred);
        for (const char* name : {"cr_prev_scene", "cr_prev_scene_2"})
            if (auto* exit = nodeOf<QVSceneTeleport>(name)) exit->setIsTeleportEnabled(!barred);
    }

    void onSceneTeleportDisabledClick(QVSceneTeleport* teleport) override {
        for (const char* scene : neighbours)
            if (teleport && teleport->checkTeleportSceneID(scene)) return showIdleBBT("BB_9_15");
        LC_BasementHall::onSceneTeleportDisabledClick(teleport);
    }

    // --- The close-ups

    void updateCUTableclothState() { loop(cu("anim_tablecloth"), {{doorOpened, "idle_3"}, {switchedOff, "idle_2"}, {true, "idle_1"}}); }

    void onCloseupOpened(Name closeup) override {
        if (closeup == "cu_sapphire" && once(sapphireSeen)) enable(cu("cr_take"));
        if (closeup != "cu_tablecloth") return;
        if (!switchedOff) playSound("CU_WASHER_LOOP");
        if (once(washerSeen)) enable(cu("cr_button"), cu("cr_bbt"));
        if (!doorOpened) return enableGestures(cu("cr_door"));
        // The text may have ended while the close-up was shut.
        before("BB_9_14@END") ? showStoryBBT("BB_9_14") : offerCloths();
    }

    void offerCloths() {
        if (colourTaken.get().empty()) enable(cu("cr_red"), cu("cr_yellow"));
    }

    void onCloseupClosed(Name closeup) override {
        if (closeup == "cu_tablecloth") stopSound("CU_WASHER_LOOP");
    }

    void onCloseupCatcherClickUp(Name closeup, Name catcher) override {
        if (closeup == "cu_sapphire" && catcher == "cr_take") takeSapphire();
        if (closeup != "cu_tablecloth") return;
        if (catcher == "cr_button") {
            disable(cu("cr_button"), cu("cr_bbt"));
            enable(cu("cr_door"));
            workOnWasher(switchedOff, "TURN_OFF_DRYER", "CU_TURN_OFF_WASHER", "action_1");
        }
        if (catcher == "cr_door") {
            disable(cu("cr_door"));
            workOnWasher(doorOpened, "OPEN_DRYER", "CU_OPEN_WASHER", "action_2");
            showStoryBBT("BB_9_14");
        }
        if (catcher == "cr_red") takeCloth("RED", "red");
        if (catcher == "cr_yellow") takeCloth("YELLOW", "beige");
    }

    void workOnWasher(const Flag& done, Name hint, Name sound, Name track) {
        done.set();
        completeHint(hints, hint);
        updateSceneStaticState();
        playSound(sound);
        play(cu("anim_tablecloth"), track).locked().then([this] { updateCUTableclothState(); });
    }

    void takeCloth(Name colour, Name node) {
        disable(cu("cr_red"), cu("cr_yellow"), "cr_cu_tablecloth");
        colourTaken.set(colour);
        receive(colour + "_TABLECLOTH");
        updateSceneStaticState();
        playSound("CU_TAKE_TABLECLOTH_FROM_WASHER");
        act(cu(node), "take").locked().then([this] { closeCU(); });
    }

    void takeSapphire() {
        disable("cr_cu_sapphire");
        receive("SAPPHIRE");
        playSound("CU_CRYSTAL_TAKE");
        act(cu("saphire"), "take").locked().then([this] {
            updateSceneStaticState();
            closeCU();
        });
    }

    void onBlackBarFinish(Name text) override {
        if (text == "BB_9_14") offerCloths();
        if (text == "BB_9_09") enable("cr_cu_sapphire");
        if (text == "BB_9_08") continueStory();
    }
};

const SceneLogic<CH9_BasementHall> ch9BasementHall{"BASEMENT_HALL", {"CH9"}};
