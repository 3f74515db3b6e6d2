#include "Classes/Locations/House/LC_MasterSuite.h"
#include "Classes/Sessions/Scripts/Room.h"

// Zivuz is awake. Once he has read Freddie's notebook he can keep his secret no longer.
class CH12_MasterSuite : public LC_MasterSuite {
    static constexpr Flag placedFirst{"CHARS_FIRST_INITED"}, placedSecond{"CHARS_SECOND_INITED"};

    // The matter of the gun is settled.
    static bool isSecondLogic() {
        return after("DLG_CH12_D10@END") || after("DLG_CH12_D11_01@END") || (after("DLG_CH12_D11@END") && after("SECOND_KEEP_GUN@CHOICE"));
    }

    void onLCLogicOpened() override {
        if (!isSecondLogic() && after("BB_11_26@END") && once(placedFirst)) placeHere({"CHAR_ZIVUZ", "CHAR_KAT", "CHAR_RAZORE"});
        if (isSecondLogic() && once(placedSecond)) {
            placeHere({"CHAR_ZIVUZ", "CHAR_RAZORE"}, "State2");
            placeHere("CHAR_KAT");
        }
        updateCharsIdleStates();
        continueStory();
    }

    void updateCharsIdleStates() {
        const bool asked = after("DLG_CH12_D12@END"), given = after("FREDDIES_NOTEBOOK@USED");
        loop("CHAR_KAT", "idle_1");
        loop("CHAR_ZIVUZ", {{isHere("CHAR_ZIVUZ", "State1") || !asked, "idle_1"}, {!given, "idle_2"}, {true, "idle_3"}});
        loop("CHAR_RAZORE", {{isHere("CHAR_RAZORE", "State1"), "idle"}, {given, "ilde_3"}, {asked, "idle_2"}, {true, "idle_1"}});
    }

    void updateSceneDynamicState() override {
        if (isSecondLogic() && before("DLG_CH12_D12@END")) return runStoryDialog("DLG_CH12_D12");
        if (after("DLG_CH12_D13_01@END") || after("DLG_CH12_D13_02@END")) return gatherEverybody();
        if (before("FREDDIES_NOTEBOOK@USED")) return;
        if (after("GIVE_PIN@CHOICE")) return runStoryDialog("DLG_CH12_D13_01");
        if (after("LEAVE_PIN@CHOICE")) return runStoryDialog("DLG_CH12_D13_02");
    }

    void gatherEverybody() {
        if (after("CS_CAT_OUT_BAG@END") || !payFor("CS_CAT_OUT_BAG")) return;
        openChapter("CH13");
        addTransitionCS("MASTER_SUITE", "CH13", "CS_CAT_OUT_BAG", OnTheWay::Mandatory);
        teleportToScene("MASTER_SUITE", "CH13");
    }

    // --- Characters and the notebook

    void onQVCharSATouched(Name character, Name) override {
        const bool isZivuz = character == "CHAR_ZIVUZ", isRazore = character == "CHAR_RAZORE", isKat = character == "CHAR_KAT";
        if (!isSecondLogic()) return chat({{isZivuz, "DLG_CH12_IDLE_ZIVUZ_01"}, {isRazore, "DLG_CH12_IDLE_RAZORE_01"}, {isKat, "DLG_CH12_IDLE_KAT_01"}});
        const bool waits = between("DLG_CH12_D12@END", "CS_CAT_OUT_BAG@END");
        chat({{isZivuz && waits, "DLG_CH12_IDLE_ZIVUZ_02"},
              {isRazore && before("CS_CAT_OUT_BAG@END"), "DLG_CH12_IDLE_RAZORE_03"},
              {isKat && before("DLG_CH12_D12@END"), "DLG_CH12_IDLE_KAT_01"},
              {isKat && waits, "DLG_CH12_IDLE_KAT_02"}});
    }

    void onInvItemConsumed(Name item) override {
        if (item != "FREDDIES_NOTEBOOK") return;
        play("CHAR_ZIVUZ", "action_2").thenLoop("idle_3");
        play("CHAR_RAZORE", "action_2").thenLoop("ilde_3");
        playSound("RUBENT_TAKES_NOTEBOOK");
        disable("cr_notebook_consumer");
        continueStory();
    }

    // --- Dialogs and leaving

    void onDialogStarts(Name dialog) override {
        if (dialog == "DLG_CH12_D12") play("CHAR_RAZORE", "action_1").thenLoop("idle_2");
    }

    void onDialogCompleted(Name dialog) override {
        if (isOneOf(dialog, {"DLG_CH12_D13_01", "DLG_CH12_D13_02"})) continueStory();
        if (dialog != "DLG_CH12_D12") return;
        enable("cr_notebook_consumer");
        play("CHAR_ZIVUZ", "action_1").thenLoop("idle_2");
        playSound("ZIVUZ_HAND_OUT");
    }

    void onLeaveCurrentScene(Name) override {
        if (hud()) hud()->delSecondaryNode("finish_view");
    }
};

const SceneLogic<CH12_MasterSuite> ch12MasterSuite{"MASTER_SUITE", {"CH12"}};
