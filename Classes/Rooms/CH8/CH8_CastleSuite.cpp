// The Admiral wakes with a headache. After a glass of aspirin he tells what he had found.

#include "Classes/Gui/MainGuiTypes.h"
#include "Classes/Locations/House/LC_CastleSuite.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH8_CastleSuite : public LC_CastleSuite {
    static constexpr Flag guestsPlaced{"STATE_A_INITED"}, diruzoGone{"STATE_B_INITED"}, admiralUp{"STATE_C_INITED"}, tableSeen{"CU_ASPIRIN_INITED"},
        pillPending{"NEED_USE_ASPIRIN"}, dissolved{"REACTED"}, glassTaken{"GLASS_TAKEN"}, fizzTextShown{"BB_8_29_SHOWED"};
    static constexpr const char* hints = "CH08_DISSOLVE_ASPIRIN_CU";
    static constexpr Deed droppingPill{"ASPIRIN_DROPED", "HINT_PUT_ASPIRIN_COMPLETED", hints, {"PUT_ASPIRIN"}},
        pouringWater{"WATER_DROPED", "HINT_USE_JAR_COMPLETED", hints, {"USE_JAR"}};

    static bool isAdmiralAwake() { return after("DLG_CH7_D14_J@END") || after("DLG_CH7_D14_F@END"); }

    void onLCLogicOpened() override {
        setCUStateFunc("cu_aspirin", [this] { updateCUAspirinTable(); });
        sideScenesDependencies();
        if (holds("DISSOLVED_ASPIRIN")) play("CHAR_ADMIRAL", "idle_2");
        if (after("ASPIRIN@USED")) begin(droppingPill);
        repair(pouringWater, droppingPill);
        updateSceneStaticState();
        continueStory();
    }

    void sideScenesDependencies() {
        if (once(guestsPlaced)) {
            placeHere("CHAR_ADMIRAL", isAdmiralAwake() ? "State1" : "State6");
            placeHere("CHAR_DIRUZO");
        }
        if (after("ASPIRIN@TAKEN") && once(diruzoGone)) {
            placeHere("CHAR_ADMIRAL", "State2");
            sendAway("CHAR_DIRUZO");
        }
        if (after("CS_RADOZ_VIP@END") && once(admiralUp)) placeHere("CHAR_ADMIRAL", "State4");
    }

    void updateSceneStaticState() {
        setShown("glass", !pouringWater.started);
        setShown("glass_water", pouringWater.started && !glassTaken);
    }

    void updateSceneDynamicState() override {
        if (between("DISSOLVED_ASPIRIN@USED", "DLG_CH8_D03@END")) return runStoryDialog("DLG_CH8_D03");
        if (between("DISSOLVED_ASPIRIN@TAKEN", "DLG_CH8_D02_1@END")) return runStoryDialog("DLG_CH8_D02_1");
        if (between("ASPIRIN@TAKEN", "DLG_CH8_D02@END")) return runStoryDialog("DLG_CH8_D02");
        if (isAdmiralAwake()) return before("DLG_CH8_D01@END") ? runStoryDialog("DLG_CH8_D01") : void();
        if (after("CHOSE_ZOD@CHOICE")) return runStoryDialog("DLG_CH7_D14_J");
        if (after("CHOSE_FREDDIE@CHOICE")) return runStoryDialog("DLG_CH7_D14_F");
    }

    // --- Characters and items

    void onQVCharSATouched(Name character, Name) override {
        if (character == "CHAR_DIRUZO" && after("DLG_CH8_D01@END")) runIdleDialog("DLG_CH8_IDLE_DIRUZO_01");
        if (character != "CHAR_ADMIRAL") return;
        if (between("CS_RADOZ_VIP@END", "DLG_CH8_D04@END")) return runStoryDialog("DLG_CH8_D04");
        chat({{after("DLG_CH8_D04@END"), "DLG_CH8_IDLE_ADMIRAL_06"},
              {after("DISSOLVED_ASPIRIN@USED"), "DLG_CH8_IDLE_ADMIRAL_04"},
              {after("DISSOLVED_ASPIRIN@TAKEN"), "DLG_CH8_IDLE_ADMIRAL_03"},
              {after("DLG_CH8_D02@END"), "DLG_CH8_IDLE_ADMIRAL_07"},
              {after("DLG_CH8_D01@END"), "DLG_CH8_IDLE_ADMIRAL_02"}});
    }

    void wakeAdmiral() {
        placeHere("CHAR_ADMIRAL");
        playSound("ADMIRAL_WAKE_UP");
        if (hud()) hud()->lockGuiElement(MGE_BAR_INVENTORY);
        act("CHAR_ADMIRAL", "turn_head").locked().hudLocked().then([this] {
            if (hud()) hud()->unlockGuiElement(MGE_BAR_INVENTORY);
            continueStory();
        });
    }

    void onInvItemConsumed(Name item) override {
        if (item == "ASPIRIN") {
            pillPending.set();
            disable("cr_cu_aspirin_consumer");
            openCloseupFrom("cu_aspirin");
        }
        if (item != "DISSOLVED_ASPIRIN") return;
        disable("cr_aspirin_consumer");
        placeHere("CHAR_ADMIRAL", "State2");
        playSound("ADMIRAL_DRINKS_ASPIRIN");
        act("CHAR_ADMIRAL", "take").hudLocked().then([this] { continueStory(); });
    }

    void onIBItemAdded(Name item) override {
        LC_CastleSuite::onIBItemAdded(item);
        if (item == "DISSOLVED_ASPIRIN") continueStory();
    }

    // --- The glass takes the pill and the water in either order

    static Thing glass() { return cu("anim_clipper/anim_aspirin"); }

    void updateCUAspirinTable() {
        if (once(tableSeen)) enable(cu("cr_jar"), cu("cr_glass_consumer"), cu("cr_bbt"));
        if (!pouringWater.started) enableGestures(cu("cr_jar"));
        const bool holdsPill = droppingPill.started && !pillPending;
        loop(glass(), {{dissolved, "idle_water2"}, {holdsPill, "idle_aspirin"}, {pouringWater.started, "idle_water"}}); // else the view's own
        if (!dissolved) return;
        if (Node* remark = nodeOf(cu("cr_bbt"))) remark->setCustomID("BB_8_30");
        if (once(fizzTextShown)) showIdleBBT("BB_8_29");
    }

    void onCloseupOpened(Name closeup) override {
        if (closeup != "cu_aspirin" || !pillPending) return;
        pillPending.set(false);
        dropPill();
    }

    void onCloseupInvItemConsumed(Name, Name item) override {
        if (item == "ASPIRIN") dropPill();
    }

    void onCloseupCatcherClickUp(Name, Name catcher) override {
        if (catcher == "cr_jar") pourWater();
        if (catcher == "cr_glass") takeGlass();
    }

    void dropPill() {
        disable(cu("cr_glass_consumer"), "cr_cu_aspirin_consumer");
        playSound(pouringWater.started ? "CU_CASTLE_ASPIRIN_TO_WATER" : "CU_ASPIRIN_FIRST_PUT_PILL");
        if (pouringWater.started) playSound("CU_CASTLE_ASPIRIN_FIZZ");
        addToGlass(droppingPill, pouringWater.started ? "action_water2" : "action_aspirin");
    }

    void pourWater() {
        disable(cu("cr_jar"));
        playSound(droppingPill.started ? "CU_ASPIRIN_SECOND_POUR_WATER" : "CU_CASTLE_WATER_FILL");
        addToGlass(pouringWater, droppingPill.started ? "action_aspirin2" : "action_water");
    }

    void addToGlass(const Deed& deed, Name track) {
        begin(deed);
        if (droppingPill.started && pouringWater.started) {
            dissolved.set();
            enable(cu("cr_glass"));
        }
        updateSceneStaticState();
        play(glass(), track).locked().then([this] {
            repair(droppingPill, pouringWater);
            updateCUAspirinTable();
        });
    }

    void takeGlass() {
        glassTaken.set();
        receive("DISSOLVED_ASPIRIN");
        updateSceneStaticState();
        disable("cr_cu_aspirin", cu("cr_glass"));
        playSound("CU_CASTLE_GLASS_UP");
        play(glass(), "action_3").locked().then([this] { closeCU(); });
    }

    // --- Dialogs

    void onDialogCompleted(Name dialog) override {
        if (isOneOf(dialog, {"DLG_CH7_D14_J", "DLG_CH7_D14_F"})) wakeAdmiral();
        if (dialog == "DLG_CH8_D02") enable("cr_cu_aspirin_consumer", "cr_cu_aspirin");
        if (dialog == "DLG_CH8_D02_1") {
            enable("cr_aspirin_consumer");
            act("CHAR_ADMIRAL", "claim");
            playSound("ADMIRAL_HAND_OUT");
        }
        if (dialog != "DLG_CH8_D04") return;
        profile().setSceneMode("PARLOR", "CH8");
        unlockScene("GAME_ROOM");
    }
};

const SceneLogic<CH8_CastleSuite> ch8CastleSuite{"CASTLE_SUITE", {"CH8"}};
