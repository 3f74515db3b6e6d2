// Radoz helps Razore with the cloth and the seating plan, before her visit to Q or after it. Then the guests dine.

#include "Classes/Locations/House/LC_DinningHall.h"
#include "Classes/Rooms/Remarks.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH9_DinningHall : public LC_DinningHall {
    static constexpr Flag razorePlaced{"LOGIC_A_INITED"}, clothAwaited{"LOGIC_B_INITED"}, planPutAway{"LOGIC_B5_INITED"}, clothLaid{"TABLECLOTH_PLACED"},
        planHandedOver{"TABLE_PLAN_TAKEN"}, razoreListens{"RAZORE_TOUCHABLE"}, hoursPassed{"TIMESKIP_ENDED"}, guestsPlaced{"CHARS_INITED_AFTER_CS"},
        vovirGone{"VOVIR_REMOVED"};
    // Each of these is one of two dialogs.
    static constexpr Deed greeting{"DLG_08_STARTED", "DLG_08_ENDED"}, judgingCloth{"DLG_09_STARTED", "DLG_09_ENDED"},
        thanking{"DLG_B5_STARTED", "DLG_B5_ENDED"};

    static bool canBeLogicStarted() { return (after("DLG_CH9_D04@END") && after("RAZORE_FIRST@CHOICE")) || (after("BB_9_06@END") && after("Q_FIRST@CHOICE")); }
    static bool isDinnerPartyCSEnded() { return after("CS_DINNER_PARTY_YELLOW@END") || after("CS_DINNER_PARTY_RED@END"); }
    static bool isDinner(Name cutscene) { return cutscene == "CS_DINNER_PARTY_RED" || cutscene == "CS_DINNER_PARTY_YELLOW"; }

    // Both are empty while the story has neither.
    static std::string byOrder(const char* razoreFirst, const char* qFirst) {
        return firstOf({{after("RAZORE_FIRST@CHOICE"), razoreFirst}, {after("Q_FIRST@CHOICE"), qFirst}});
    }
    static std::string byCloth(const char* red, const char* yellow) {
        return firstOf({{after("RED_TABLECLOTH@TAKEN"), red}, {after("YELLOW_TABLECLOTH@TAKEN"), yellow}});
    }

    void onLCLogicOpened() override {
        updateSceneConsumerState();
        sideSceneDependencies();
        restoreNoneFinishStates();
        restoreCharactersStates();
        updateCharIdleStates();
        updateSceneStaticState();
        continueStory();
    }

    void updateSceneConsumerState() {
        Node* table = nodeOf("cr_table");
        if (!table) return;
        if (after("SAPPHIRE@TAKEN") && !clothLaid) table->setCustomID(byCloth("RED_TABLECLOTH", "YELLOW_TABLECLOTH"));
        else if (holds("TABLE_PLAN")) table->setCustomID("TABLE_PLAN");
    }

    void sideSceneDependencies() {
        if (canBeLogicStarted() && once(razorePlaced)) placeHere("CHAR_RAZORE");
        if (after("SAPPHIRE@TAKEN") && once(clothAwaited)) enable("cr_table");
        if (after("MG_TABLE_PLAN@END") && once(planPutAway)) disable("cr_mg_table_plan");
    }

    void restoreNoneFinishStates() {
        if (planHandedOver && before("TABLE_PLAN@TAKEN")) return receivePlan();
        if (!between("BB_9_24@END", "MG_TABLE_PLAN@END") || profile().isSceneUnlock("MG_TABLE_PLAN")) return;
        enable("cr_mg_table_plan");
        unlockSeating();
    }

    void restoreCharactersStates() {
        if (after("SAPPHIRE@TAKEN") && !clothLaid && isHere("CHAR_VOVIR", "State3")) placeHere("CHAR_RAZORE");
        if (after("DLG_CH9_D11_01@END") && vovirGone) dismiss("CHAR_VOVIR", "State1");
        razoreListens.set();
    }

    void updateCharIdleStates() {
        if (isDinnerPartyCSEnded() && once(guestsPlaced)) {
            placeHere({"CHAR_ADMIRAL", "CHAR_FREDDIE", "CHAR_VOVIR", "CHAR_DIRUZO"});
            placeHere("CHAR_RAZORE", "State2");
        }
        loop("CHAR_RAZORE", {{isHere("CHAR_RAZORE", "State2") || before("SAPPHIRE@TAKEN"), "idle_1"},
                             {before("DLG_CH9_D09_01@END") && before("DLG_CH9_D09_02@END"), "idle_2"},
                             {!planHandedOver, "idle_3"},
                             {true, "idle_4"}});
        loop("CHAR_ADMIRAL", "idle_1");
        for (const char* guest : {"CHAR_VOVIR", "CHAR_FREDDIE", "CHAR_DIRUZO"}) loop(guest, "idle");
    }

    void updateSceneStaticState() {
        if (clothLaid) play(byCloth("anim_red", "anim_yellow"), "idle_2");
        else hide("red_tablecloth", "beige_tablecloth");
        loop("anim_folder", after("TABLE_PLAN@USED") && !isDinnerPartyCSEnded() ? "idle_2" : "idle_1");
        setShown("patch_serving_table", isDinnerPartyCSEnded());
    }

    void updateSceneDynamicState() override {
        if (canBeLogicStarted() && !greeting.started) return talk(greeting, byOrder("DLG_CH9_D08_02", "DLG_CH9_D08_01"));
        if (clothLaid && !judgingCloth.started) return talk(judgingCloth, byCloth("DLG_CH9_D09_02", "DLG_CH9_D09_01"));
        if (holds("TABLE_PLAN")) return enable("cr_table");
        if (after("MG_TABLE_PLAN@END") && !thanking.started) return talk(thanking, byOrder("DLG_CH9_D10", "DLG_CH9_D16"));
        if (thanking.finished && after("Q_FIRST@CHOICE") && !hoursPassed) return showTitleCard("TT_CH9_02");
        if (thanking.finished && hoursPassed && !isDinnerPartyCSEnded()) return runCSPlayer(byCloth("CS_DINNER_PARTY_RED", "CS_DINNER_PARTY_YELLOW"), false);
        if (between("TABLE_PLAN@USED", "BB_9_24@END")) return showStoryBBT("BB_9_24");
        if (isDinnerPartyCSEnded() && before("DLG_CH9_D11@START")) return runStoryDialog("DLG_CH9_D11");
        if (between("DLG_CH9_D11@END", "DLG_CH9_D11_01@START")) return runStoryDialog("DLG_CH9_D11_01");
    }

    // Outside, night has fallen. Whoever is there already may come back.
    bool isTeleportToSceneAllowed(Name scene, Name) override {
        if (scene != "GARDEN" || before("DLG_CH9_D11@START") || !isWritten("BB_9_DARK")) return true;
        showIdleBBT("BB_9_DARK");
        return false;
    }

    void talk(const Deed& deed, Name dialog) {
        begin(deed);
        if (!dialog.empty()) runStoryDialog(dialog);
    }

    // --- Razore

    void onQVCharSATouched(Name character, Name) override {
        if (character != "CHAR_RAZORE" || !razoreListens) return;
        if (greeting.finished && before("SAPPHIRE@TAKEN")) return runIdleDialog("DLG_CH9_IDLE_RAZORE_05");
        if (after("SAPPHIRE@TAKEN") && !clothLaid) return runIdleDialog("DLG_CH9_IDLE_RAZORE_06");
        if (judgingCloth.finished && once(planHandedOver)) return handPlanOver();
        const bool isTableReady = (after("RAZORE_FIRST@CHOICE") && after("DLG_CH9_D10@END")) || isDinnerPartyCSEnded();
        chat({{planHandedOver && before("BB_9_24@END"), "DLG_CH9_IDLE_RAZORE_08"},
              {between("BB_9_24@END", "MG_TABLE_PLAN@END"), "DLG_CH9_IDLE_RAZORE_07"},
              {isTableReady && before("DLG_CH9_D11@END"), "DLG_CH9_IDLE_RAZORE_10"},
              {after("DLG_CH9_D11_01@END"), "DLG_CH9_IDLE_RAZORE_09"}});
    }

    void handPlanOver() {
        razoreListens.set(false);
        playSound("TABLEPLAN_FROM_RAZORE");
        play("CHAR_RAZORE", "action_4").then([this] {
            razoreListens.set();
            receivePlan();
            updateCharIdleStates();
        });
    }

    void receivePlan() {
        if (!isLastReceived("TABLE_PLAN")) receive("TABLE_PLAN");
        checkReceivedItems();
    }

    // --- The table

    void onIBItemAdded(Name item) override {
        LC_DinningHall::onIBItemAdded(item);
        if (item != "TABLE_PLAN") return;
        showStoryBBT("BB_9_23");
        updateSceneConsumerState();
    }

    void onInvItemConsumed(Name item) override {
        if (item == "TABLE_PLAN") {
            unlockSeating();
            layOnTable("anim_folder", "action", "TABLEPLAN_ON_TABLE");
        }
        if (item != "RED_TABLECLOTH" && item != "YELLOW_TABLECLOTH") return;
        clothLaid.set();
        layOnTable(item == "RED_TABLECLOTH" ? "anim_red" : "anim_yellow", "action_1", "TABLECLOTH_ON_TABLE");
    }

    void layOnTable(Name node, Name track, Name sound) {
        disable("cr_table");
        playSound(sound);
        play(node, track).locked().then([this] {
            if (after("TABLE_PLAN@USED")) updateSceneStaticState();
            continueStory();
        });
    }

    static void unlockSeating() {
        unlockScene("MG_TABLE_PLAN");
        profile().setSceneMode("MG_TABLE_PLAN", "DEFAULT");
    }

    // --- Dialogs, texts, comics and leaving

    void onDialogStarts(Name dialog) override {
        if (isOneOf(dialog, {"DLG_CH9_D08_01", "DLG_CH9_D08_02"})) play("CHAR_RAZORE", "action_1").thenLoop("idle_2");
    }

    void onDialogCompleted(Name dialog) override {
        if (isOneOf(dialog, {"DLG_CH9_D08_01", "DLG_CH9_D08_02"})) {
            finish(greeting);
            play("CHAR_RAZORE", "action_2").then([this] { updateCharIdleStates(); });
        }
        if (isOneOf(dialog, {"DLG_CH9_D09_01", "DLG_CH9_D09_02"})) {
            finish(judgingCloth);
            play("CHAR_RAZORE", "action_3");
            playSound("RAZORE_GIVES_TABLEPLAN");
        }
        if (isOneOf(dialog, {"DLG_CH9_D10", "DLG_CH9_D16"})) finish(thanking);
        if (isOneOf(dialog, {"DLG_CH9_D10", "DLG_CH9_D16", "DLG_CH9_D11"})) continueStory();
    }

    void onBlackBarFinish(Name text) override {
        if (text == "BB_9_23") enable("cr_table");
        if (text == "BB_9_24") enable("cr_mg_table_plan");
    }

    void onTransitionEffectFinish(Name effect) override {
        if (effect != "TT_CH9_02") return;
        hoursPassed.set();
        continueStory();
    }

    void onCSFinishShowLastPage(Name cutscene) override {
        LC_DinningHall::onCSFinishShowLastPage(cutscene);
        if (!isDinner(cutscene)) return;
        updateCharIdleStates();
        updateSceneStaticState();
    }

    void onCSEnded(Name cutscene) override {
        LC_DinningHall::onCSEnded(cutscene);
        if (isDinner(cutscene)) continueStory();
    }

    void onBeforeTeleportToScene(std::string& scene, std::string& mode) override {
        if (scene == "MG_TABLE_PLAN" && clothLaid) mode = byCloth("RED", "DEFAULT");
    }

    void onLeaveCurrentScene(Name) override {
        if (after("DLG_CH9_D11_01@END") && once(vovirGone)) sendAway("CHAR_VOVIR");
    }
};

const SceneLogic<CH9_DinningHall> ch9DinningHall{"DINNING_HALL", {"CH9"}};
