#include "Classes/Locations/House/LC_DinningHall.h"
#include "Classes/Sessions/Scripts/Room.h"

// Kat lets Radoz go nowhere until she has looked into her eyes. After the quarrel in the foyer, the men come in with news.
class CH18_DinningHall : public LC_DinningHall {
    static constexpr Flag katPlaced{"CHARS_INITED_A"}, allPlaced{"CHARS_INITED_B"}, allGone{"CH18_DH_CHARS_MOVE_VOID"}, waysLocked{"TELEPORTS_LOCKED"},
        waysReopened{"TELEPORTS_UNLOCKED"}, searchOffered{"CR_HO_DINING_HALL_DISABLED"};

    void onLCLogicOpened() override {
        sideScenesDependences();
        updateCharIdleStates();
        updateSceneStaticState();
        continueStory();
    }

    void sideScenesDependences() {
        if (after("DLG_CH18_03@END") && once(waysLocked)) {
            for (const char* scene : {"GARDEN", "FOYER", "CLUB_ROOM", "BASEMENT_HALL"}) lockScene(scene);
            reportOnce("CH18GARDENARROWHIDE");
        } else if (after("DLG_CH18_05@END") && once(waysReopened)) {
            for (const char* scene : {"CLUB_ROOM", "BASEMENT_HALL"}) unlockScene(scene);
        }
    }

    void updateCharIdleStates() {
        if (between("DLG_CH18_03@END", "DLG_CH18_05@END") && once(katPlaced)) placeHere("CHAR_KAT");
        if (between("DLG_CH18_05@END", "DLG_CH18_07@END") && once(allPlaced)) {
            placeHere("CHAR_KAT", "State2");
            placeHere({"CHAR_ZIVUZ", "CHAR_ADMIRAL"});
        }
        if (after("DLG_CH18_07@END") && once(allGone))
            for (const char* character : {"CHAR_ZIVUZ", "CHAR_ADMIRAL", "CHAR_KAT"}) removeCharFromCurrentScene(character);
        loop("CHAR_KAT", {{between("DLG_CH18_03@END", "DLG_CH18_04@START"), "idle_1"},
                          {between("DLG_CH18_04@START", "DLG_CH18_11@END"), "idle_2"},
                          {between("DLG_CH18_11@END", "PENLIGHT@USED"), "idle_3"},
                          {between("CS_LOUD_FIGHT@END", "DLG_CH18_05@END"), "idle_2"},
                          {after("DLG_CH18_05@END"), "idle_1"}});
    }

    void updateSceneStaticState() {
        setShown("aid_kit", between("DLG_CH18_03@END", "DLG_CH18_07@END"));
        if (between("DLG_CH18_04@END", "HO_DINING_HALL@TPL_3@COMPLETE") && once(searchOffered)) openErrand("HO_DINING_HALL", "cr_ho_dining_hall");
        if (after("DLG_CH18_07@END")) {
            report("CH18GARDENARROW");
            unlockScene("GARDEN");
        } else if (auto* garden = nodeOf<QVCatcherNode>("cr_garden"); garden && waysLocked) {
            garden->setIsSwallowTouches(true);
        }
    }

    void onAnimateSceneAppearanceEnded() override {
        LC_DinningHall::onAnimateSceneAppearanceEnded();
        if (between("DLG_CH18_03@END", "DLG_CH18_04@START"))
            play("CHAR_KAT", "action_1").locked().hudLocked().thenLoop("idle_2").then([this] { runStoryDialog("DLG_CH18_04"); });
    }

    void updateSceneDynamicState() override {
        if (between("PENLIGHT@TAKEN", "DLG_CH18_11@END")) return runStoryDialog("DLG_CH18_11");
        if (between("PENLIGHT@USED", "CS_LOUD_FIGHT@END")) return runCutscene("CS_LOUD_FIGHT");
        if (between("CS_LOUD_FIGHT@END", "BB_18_07@END")) {
            unlockScene("FOYER");
            showStoryBBT("BB_18_07");
        }
        if (between("DLG_CH18_05@END", "DLG_CH18_07@END")) runStoryDialog("DLG_CH18_07");
    }

    // --- Characters and taps

    void onQVCharSATouched(Name character, Name) override {
        if (after("DLG_CH18_07@END"))
            return chat({{character == "CHAR_KAT", "DLG_CH18_IDLE_KAT_04"},
                         {character == "CHAR_ZIVUZ", "DLG_CH18_IDLE_ZIVUZ_04"},
                         {character == "CHAR_ADMIRAL", "DLG_CH18_IDLE_ADMIRAL_04"}});
        if (character == "CHAR_KAT")
            chat({{between("DLG_CH18_04@END", "HO_DINING_HALL@TPL_3@COMPLETE"), "DLG_CH18_IDLE_KAT_01"},
                  {between("PENLIGHT@TAKEN", "CS_LOUD_FIGHT@END"), "DLG_CH18_IDLE_KAT_02"},
                  {after("CS_LOUD_FIGHT@END"), "DLG_CH18_IDLE_KAT_03"}});
    }

    void onSceneTeleportDisabledClick(QVSceneTeleport* teleport) override {
        if (!isOneOf(teleport->getTeleportSceneID(), {"FOYER", "CLUB_ROOM", "GARDEN", "BASEMENT_HALL"})) return;
        if (before("CS_LOUD_FIGHT@END")) return showIdleBBT("BB_18_10");
        if (before("DLG_CH18_05@END")) return showIdleBBT("BB_18_16");
    }

    // --- The penlight

    void onIBItemAdded(Name item) override {
        LC_DinningHall::onIBItemAdded(item);
        if (item != "PENLIGHT") return;
        disable("cr_ho_dining_hall");
        enable("cr_penlight_consumed");
        continueStory();
    }

    void onInvItemConsumed(Name item) override {
        if (item != "PENLIGHT") return;
        disable("cr_penlight_consumed");
        continueStory();
    }

    // Whoever lacks the energy for what the penlight leads to is told so.
    void onWrongInvItemDrop(QVCatcherNode* catcher, Name expected, Name item, const Vec2& point) override {
        LC_DinningHall::onWrongInvItemDrop(catcher, expected, item, point);
        if (item == "PENLIGHT") inventory().checkEnergy({eEnergyOperationType::PAY_FOR_USE_ITEM, eEnergyOperationType::PAY_FOR_CUTSCENE});
    }

    // --- Dialogs, texts and the comic

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH18_04") updateSceneStaticState();
        if (dialog == "DLG_CH18_11") play("CHAR_KAT", "action_2").then([this] { updateCharIdleStates(); });
    }

    void onCSFinishShowLastPage(Name cutscene) override {
        LC_DinningHall::onCSFinishShowLastPage(cutscene);
        if (cutscene == "CS_LOUD_FIGHT") updateCharIdleStates();
    }

    void onCSEnded(Name cutscene) override {
        LC_DinningHall::onCSEnded(cutscene);
        if (cutscene == "CS_LOUD_FIGHT") continueStory();
    }
};

const SceneLogic<CH18_DinningHall> ch18DinningHall{"DINNING_HALL", {"CH18"}};
