#include "Classes/Locations/Island/LC_Greenhouse.h"
#include "Classes/Rooms/CH13/SearchParty.h"
#include "Classes/Sessions/Scripts/Room.h"

// The search party shelters here, and won't go on without raincoats. Those are in a box whose lid only the umbrella will lift.
class CH13_Greenhouse : public LC_Greenhouse {
    static constexpr Flag zodsPartyPlaced{"LOGIC_A_INITED"}, katsPartyPlaced{"LOGIC_B_INITED"}, partyGone{"CHARS_LEAVE"},
        boxFallen{"SHELF_BOX_MOVED"}, boxOpened{"ANIM_UMBRELLA_PLAYED"}, boxSeen{"BOX_UPDATED"}, boxEmptied{"RAINCOATS_FINDED"};
    static constexpr const char* scroll = "CH13_GREENHOUSE";

    static SearchParty party() { return SearchParty::chosen(); }
    static bool isPartyPlaced() { return zodsPartyPlaced || katsPartyPlaced; }
    static std::string coats() { return party().isZods() ? "RAINCOAT" : "RAINCOATS"; }

    void onLCLogicOpened() override {
        if (after("CS_STORM_UPON_US@END") && once(party().isZods() ? zodsPartyPlaced : katsPartyPlaced)) placeHere({party().leader, party().second});
        updateSceneStaticState();
        updateCharIdleStates();
        continueStory();
    }

    void updateSceneStaticState() {
        setShown("anim_box", isPartyPlaced() && !boxFallen);
        setShown("table_box", isPartyPlaced() && boxFallen);
        if (!boxFallen) return loop("anim_box", "idle_1");
        setShown("table_box/lid_closed", before("UMBRELLA@USED"));
        setShown("table_box/lid_opened", after("UMBRELLA@USED"));
        setShown("table_box/cloth", !boxEmptied);
    }

    void updateCharIdleStates() {
        const bool looksAway = party().hasEnded("DLG_CH13_D02") && !party().hasEnded("DLG_CH13_D03");
        loop(party().leader, {{looksAway, "idle_2"}, {after(coats() + "@USED"), "idle_4"}, {party().hasEnded("DLG_CH13_D03"), "idle_3"}, {true, "idle_1"}});
        loop(party().second, looksAway ? "idle_2" : "idle_1");
    }

    void updateSceneDynamicState() override {
        if (!isPartyPlaced()) return;
        if (!party().hasEnded("DLG_CH13_D02")) return runStoryDialog(party().its("DLG_CH13_D02"));
        if (boxFallen && before("BB_13_11@END")) return showStoryBBT("BB_13_11");
        if (after(coats() + "@TAKEN") && !party().hasEnded("DLG_CH13_D03")) return runStoryDialog(party().its("DLG_CH13_D03"));
        if (after(coats() + "@USED") && !party().hasEnded("DLG_CH13_D04")) return runStoryDialog(party().its("DLG_CH13_D04"));
    }

    // --- Characters, taps and items

    void partyTurns(Name track, Name idle) {
        for (const char* character : {party().leader, party().second}) play(character, track).thenLoop(idle);
    }

    void onQVCharSATouched(Name character, Name) override {
        if (!party().hasEnded("DLG_CH13_D02")) return;
        const bool done = party().hasEnded("DLG_CH13_D04"), asked = party().hasEnded("DLG_CH13_D03"), cold = before(coats() + "@TAKEN");
        if (character == "CHAR_ZOD") chat({{done, "DLG_CH13_IDLE_ZOD_05"}, {asked, "DLG_CH13_IDLE_ZOD_04"}, {cold, "DLG_CH13_IDLE_ZOD_03"}});
        if (character == "CHAR_KAT") chat({{done, "DLG_CH13_IDLE_KAT_05"}, {asked, "DLG_CH13_IDLE_KAT_04"}, {cold, "DLG_CH13_IDLE_KAT_03"}});
        if (character == "CHAR_RAZORE") chat({{done, "DLG_CH13_IDLE_RAZORE_04"}, {asked, "DLG_CH13_IDLE_RAZORE_03"}, {true, "DLG_CH13_IDLE_RAZORE_10"}});
        if (character == "CHAR_DIRUZO") chat({{done, "DLG_CH13_IDLE_DIRUZO_04"}, {asked, "DLG_CH13_IDLE_DIRUZO_10"}, {true, "DLG_CH13_IDLE_DIRUZO_03"}});
    }

    void onCatcherClickUp(Name catcher) override {
        if (catcher != "cr_shelf_box_closed" || !inventory().payForLocationInteraction()) return;
        boxFallen.set();
        disable(catcher);
        enable("cr_cu_find_raincoats", "cr_cu_find_raincoats_consumer");
        playSound("BOX_FALL");
        act("tool_belt_1", "jump");
        play("anim_box", "action_1").locked().then([this] {
            updateSceneStaticState();
            continueStory();
        });
    }

    void onIBItemAdded(Name item) override {
        LC_Greenhouse::onIBItemAdded(item);
        if (item == coats()) runSceneCustomScroll(-0.45f, scroll);
    }

    void onSceneCustomScrollFinished(Name finished) override {
        if (finished == scroll) continueStory();
    }

    void onInvItemConsumed(Name item) override {
        if (item == "UMBRELLA") openCloseupFrom("cu_find_raincoats");
        if (item != coats()) return;
        play(party().leader, "action_4").thenLoop("idle_4");
        playSound(party().isZods() ? "ZOD_GET_RAINCOAT" : "KAT_GET_RAINCOAT");
        continueStory();
    }

    // --- The box

    static Thing box() { return cu("anim_clipper/anim_raincoat"); }

    void onCloseupBeforeOpened(Name closeup) override {
        if (closeup == "cu_find_raincoats") updateCUFindRaincoats();
    }

    void onCloseupOpened(Name closeup) override {
        if (closeup == "cu_find_raincoats" && once(boxSeen)) updateSceneStaticState();
    }

    void updateCUFindRaincoats() {
        if (!checkCUName("cu_find_raincoats")) return;
        if (after("UMBRELLA@USED") && !boxOpened) return openRaincoatsBox();
        setEnabled(cu("cr_raincoats"), boxOpened);
        for (const char* catcher : {"cr_preopen_box", "cr_preopen_box_consumer"}) setEnabled(cu(catcher), !boxOpened);
        loop(box(), boxOpened ? "idle_2" : "idle_1");
    }

    void onCloseupInvItemConsumed(Name closeup, Name item) override {
        if (closeup == "cu_find_raincoats" && item == "UMBRELLA") openRaincoatsBox();
    }

    void openRaincoatsBox() {
        boxOpened.set();
        disable(cu("cr_preopen_box"));
        updateSceneStaticState();
        playSound("CU_RAINCOATS_OPEN_LID");
        play(box(), "action_1").locked().then([this] {
            showIdleBBT("BB_13_10");
            updateCUFindRaincoats();
            continueStory();
        });
    }

    void onCloseupCatcherClickUp(Name closeup, Name catcher) override {
        if (closeup != "cu_find_raincoats") return;
        if (catcher == "cr_preopen_box") tryToOpenRaincoatsBox();
        if (catcher == "cr_raincoats") takeRaincoats();
    }

    void tryToOpenRaincoatsBox() {
        playSound("CU_RAINCOATS_TRY_OPEN");
        play(box(), "action_wrong").locked().then([this] { updateCUFindRaincoats(); });
        showIdleBBT("BB_13_17");
    }

    void takeRaincoats() {
        const bool isOne = party().isZods();
        boxEmptied.set();
        disable("cr_cu_find_raincoats");
        receive(coats());
        updateSceneStaticState();
        playSound(isOne ? "CU_RAINCOATS_ONE_RAINCOAT" : "CU_RAINCOATS_TWO_RAINCOATS");
        act(cu(isOne ? "raincoat" : "raincoats"), isOne ? "take_blue" : "take").locked().hudLocked().then([this] { closeCU(); });
    }

    // --- Dialogs and leaving

    void onDialogStarts(Name dialog) override {
        if (dialog != party().its("DLG_CH13_D03")) return;
        partyTurns("action_2", "idle_1");
        playSound(party().isZods() ? "ZOD_TURN_TO_PLAYER" : "KAT_TURN_TO_PLAYER");
        playSound(party().isZods() ? "RAZORE_TURN_TO_PLAYER" : "DIRUZO_TURN_TO_PLAYER");
    }

    void onDialogCompleted(Name dialog) override {
        const bool isZods = party().isZods();
        if (dialog == party().its("DLG_CH13_D02")) {
            partyTurns("action_1", "idle_2");
            playSound(isZods ? "ZOD_TURN_AWAY" : "KAT_TURN_AWAY");
            playSound(isZods ? "RAZORE_TURN_AWAY" : "DIRUZO_TURN_AWAY");
            enable("cr_shelf_box_closed");
        }
        if (dialog == party().its("DLG_CH13_D03")) {
            play(party().leader, "action_3").thenLoop("idle_3");
            playSound(isZods ? "ZOD_RAISE_HAND" : "KAT_RAISE_HAND");
            enable(isZods ? "cr_zod_consumer" : "cr_kat_consumer");
        }
    }

    void onLeaveCurrentScene(Name) override {
        if (party().hasEnded("DLG_CH13_D04") && once(partyGone)) sendAway({party().leader, party().second});
    }
};

const SceneLogic<CH13_Greenhouse> ch13Greenhouse{"GREENHOUSE", {"CH13"}};
