#include "Classes/Locations/House/LC_Parlor.h"
#include "Classes/Sessions/Scripts/Room.h"

// Bird has found a second poison ring, and doesn't like to part with it.
class CH32_Parlor : public LC_Parlor {
    static constexpr Flag bothPlaced{"CHARS_INIT"}, birdGone{"BIRD_REMOVED"}, ringGiven{"POISON_RING_START"};

    static bool hasBegun() { return after("DLG_CH31_D08@END") || after("DLG_CH31_D12@END"); }
    bool shouldStartMetronom() override { return !hasBegun() || after("DLG_CH32_D03@END"); }

    void onLCLogicOpened() override {
        if (hasBegun() && once(bothPlaced)) placeHere({"CHAR_ZIVUZ", "CHAR_BIRD"});
        if (after("BB_32_02@END") && once(birdGone)) removeCharFromCurrentScene("CHAR_BIRD");
        updateCharsIdleStates();
        continueStory();
    }

    void updateCharsIdleStates() {
        loop("CHAR_ZIVUZ", {{!ringGiven, "idle_1"}, {before("DLG_CH32_D03@END"), "idle_2"}});
        loop("CHAR_BIRD", {{between("DLG_CH32_D02@END", "POISON_RING@TAKEN"), "idle_5"},
                           {between("POISON_RING@TAKEN", "DLG_CH32_D03@END"), "idle_3"},
                           {true, "idle_1"}});
    }

    void updateSceneDynamicState() override {
        if (hasBegun() && before("DLG_CH32_D02@END")) return runStoryDialog("DLG_CH32_D02");
        if (between("POISON_RING@TAKEN", "DLG_CH32_D03@END")) return runStoryDialog("DLG_CH32_D03");
        if (between("BB_32_02@END", "BB_32_03@END")) return showStoryBBT("BB_32_03");
    }

    void onQVCharSATouched(Name character, Name) override {
        if (character == "CHAR_ZIVUZ") chat({{after("DLG_CH32_D03@END"), "DLG_CH32_IDLE_ZIVUZ_02"}, {after("DLG_CH32_D02@END"), "DLG_CH32_IDLE_ZIVUZ_09"}});
        if (character != "CHAR_BIRD") return;
        if (between("DLG_CH32_D02@END", "POISON_RING@TAKEN")) return takeRing();
        if (after("DLG_CH32_D03@END")) return runIdleDialog("DLG_CH32_IDLE_BIRD_02");
    }

    void takeRing() {
        ringGiven.set();
        play("CHAR_BIRD", "action_5").thenLoop("idle_3");
        play("CHAR_ZIVUZ", "action_2").thenLoop("idle_2");
        receive("POISON_RING");
        checkReceivedItems();
    }

    void onIBItemAdded(Name item) override {
        LC_Parlor::onIBItemAdded(item);
        if (item != "POISON_RING") return;
        updateCharsIdleStates();
        continueStory();
    }

    void onDialogSpeechMarkTriggered(Name dialog, Name mark) override {
        if (dialog != "DLG_CH32_D02") return;
        if (mark == "CH32_ATTENTION") play("CHAR_BIRD", "action_1").then([this] { play("CHAR_BIRD", "action_2").thenLoop("idle_3"); });
        if (mark == "HIDE_RING") play("CHAR_BIRD", "action_4").thenLoop("idle_5");
        if (mark != "HOLD") return;
        play("CHAR_BIRD", "action_3").thenLoop("idle_4");
        play("CHAR_ZIVUZ", "action_1").thenLoop("idle_1");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH32_D03") lockScene("FOREST");
    }

    void onLeaveCurrentScene(Name) override {
        if (after("DLG_CH32_D03@END")) removeCharFromCurrentScene("CHAR_ZIVUZ");
    }
};

const SceneLogic<CH32_Parlor> ch32Parlor{"PARLOR", {"CH32"}};
