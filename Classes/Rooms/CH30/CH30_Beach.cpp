#include "Classes/Locations/Island/LC_Beach.h"
#include "Classes/Sessions/Scripts/Room.h"

// The Admiral denies the contract, until he is shown the stamp that sealed it.
class CH30_Beach : public LC_Beach {
    static constexpr Flag firstMeeting{"INIT_LOGIC_A"}, secondMeeting{"INIT_LOGIC_B"}, bothGone{"CHARS_REMOVED"};

    void onLCLogicOpened() override {
        if ((after("DLG_CH30_D12@END") && once(firstMeeting)) || (after("BB_30_04@END") && once(secondMeeting))) placeHere({"CHAR_ADMIRAL", "CHAR_ZIVUZ"});
        updateCharsIdleStates();
        continueStory();
    }

    void updateCharsIdleStates() {
        const bool hasStamp = between("GOVERNMENT_STAMP@USED", "DLG_CH30_D15@END");
        loop("CHAR_ZIVUZ", before("DLG_CH30_D13@END") || hasStamp ? "idle_1" : "idle_2");
        loop("CHAR_ADMIRAL", {{before("DLG_CH30_D13@END"), "idle_1"},
                              {between("DLG_CH30_D14@END", "GOVERNMENT_STAMP@USED"), "idle_4"},
                              {hasStamp, "idle_5"},
                              {true, "idle_3"}});
    }

    void updateSceneDynamicState() override {
        if (between("DLG_CH30_D12@END", "DLG_CH30_D13@END")) return runStoryDialog("DLG_CH30_D13");
        if (between("BB_30_04@END", "DLG_CH30_D14@END")) return runStoryDialog("DLG_CH30_D14");
        if (between("GOVERNMENT_STAMP@USED", "DLG_CH30_D15@END")) return runStoryDialog("DLG_CH30_D15");
    }

    void onQVCharSATouched(Name character, Name) override {
        const bool beforeDive = between("DLG_CH30_D13@END", "BB_30_04@END"), afterDive = between("DLG_CH30_D14@END", "GOVERNMENT_STAMP@USED");
        const bool confessed = after("DLG_CH30_D15@END");
        if (character == "CHAR_ZIVUZ")
            chat({{beforeDive, "DLG_CH30_IDLE_ZIVUZ_12"}, {afterDive, "DLG_CH30_IDLE_ZIVUZ_13"}, {confessed, "DLG_CH30_IDLE_ZIVUZ_14"}});
        if (character == "CHAR_ADMIRAL")
            chat({{beforeDive, "DLG_CH30_IDLE_ADMIRAL_01"}, {afterDive, "DLG_CH30_IDLE_ADMIRAL_02"}, {confessed, "DLG_CH30_IDLE_ADMIRAL_03"}});
    }

    void onInvItemConsumed(Name) override {
        disable("cr_item");
        play("CHAR_ADMIRAL", "action_5").thenLoop("idle_5");
        play("CHAR_ZIVUZ", "action_2").thenLoop("idle_1");
        continueStory();
    }

    void onDialogSpeechMarkTriggered(Name, Name mark) override {
        if (mark == "TAKE_LOOK") play("CHAR_ADMIRAL", "action_1").thenLoop("idle_2");
        if (isOneOf(mark, {"TAKE_LOOK_2", "TAKE_LOOK_4", "TAKE_LOOK_6"})) play("CHAR_ADMIRAL", "action_2").thenLoop("idle_3");
        if (isOneOf(mark, {"TAKE_LOOK_3", "TAKE_LOOK_5"})) play("CHAR_ADMIRAL", "action_3").thenLoop("idle_2");
        if (mark == "TAKE_LOOK_6") play("CHAR_ZIVUZ", "action_1").thenLoop("idle_2");
        if (mark == "TAKE_LOOK_7") play("CHAR_ADMIRAL", "action_6").thenLoop("idle_3");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH30_D15") play("CHAR_ZIVUZ", "action_1").thenLoop("idle_2");
        if (dialog != "DLG_CH30_D14") return;
        play("CHAR_ADMIRAL", "action_4").thenLoop("idle_4");
        enable("cr_item");
    }

    void onLeaveCurrentScene(Name) override {
        if (before("DLG_CH30_D15@END") || !once(bothGone)) return;
        removeCharFromCurrentScene("CHAR_ZIVUZ");
        removeCharFromCurrentScene("CHAR_ADMIRAL");
    }
};

const SceneLogic<CH30_Beach> ch30Beach{"BEACH", {"CH30"}};
