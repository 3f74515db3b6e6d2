// Zivuz finishes the mixture, and hands back a single dose.

#include "Classes/Locations/Island/LC_Backyard.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH22_Backyard : public LC_Backyard {
    static constexpr Flag zivuzPlaced{"LOGIC_START"}, doseTaken{"NEW_ANTIDOTE_TAKEN"};

    void onLCLogicOpened() override {
        if (after("BB_22_08@END") && once(zivuzPlaced)) placeHere("CHAR_ZIVUZ");
        updateCharIdleStates();
        continueStory();
    }

    void updateCharIdleStates() {
        loop("CHAR_ZIVUZ", {{doseTaken, "idle_1"},
                            {after("DLG_CH22_09@END"), "idle_4"},
                            {after("ANTIDOTE_MIXTURE@USED"), "idle_3"},
                            {after("DLG_CH22_08@END"), "idle_2"},
                            {after("BB_22_08@END"), "idle_1"}});
    }

    void updateSceneDynamicState() override {
        if (zivuzPlaced && before("DLG_CH22_08@END")) return runStoryDialog("DLG_CH22_08");
        if (between("ANTIDOTE_MIXTURE@USED", "DLG_CH22_09@END")) return runStoryDialog("DLG_CH22_09");
        if (between("ANTIDOTE_MIXTURE_NEW@TAKEN", "DLG_CH22_10@END")) return runStoryDialog("DLG_CH22_10");
    }

    // --- Zivuz and the dose

    void zivuzMoves(Name track, std::function<void()> sequel = [] {}) {
        play("CHAR_ZIVUZ", track).then([this] { updateCharIdleStates(); }).then(std::move(sequel));
    }

    void onQVCharSATouched(Name character, Name) override {
        if (character != "CHAR_ZIVUZ") return;
        chat({{between("DLG_CH22_08@END", "ANTIDOTE_MIXTURE@USED"), "DLG_CH22_IDLE_ZIVUZ_04"}, {after("DLG_CH22_10@END"), "DLG_CH22_IDLE_ZIVUZ_05"}});
    }

    void onCatcherClickUp(Name catcher) override {
        if (catcher != "cr_mixture_giver") return;
        disable(catcher);
        receive("ANTIDOTE_MIXTURE_NEW");
        doseTaken.set();
        zivuzMoves("action_4", [this] { checkReceivedItems(); });
    }

    void onInvItemConsumed(Name item) override {
        if (item != "ANTIDOTE_MIXTURE") return;
        disable("cr_mixture_consumer");
        zivuzMoves("action_2", [this] { continueStory(); });
    }

    void onIBItemAdded(Name item) override {
        LC_Backyard::onIBItemAdded(item);
        if (item == "ANTIDOTE_MIXTURE_NEW") continueStory();
    }

    // --- Dialogs and leaving

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH22_08") {
            enable("cr_mixture_consumer");
            zivuzMoves("action_1");
        }
        if (dialog == "DLG_CH22_09") {
            enable("cr_mixture_giver", "cr_garden_closed", "cr_jungle_closed", "cr_greenhouse_closed");
            zivuzMoves("action_3");
        }
        if (dialog == "DLG_CH22_10") disable("cr_garden_closed", "cr_jungle_closed", "cr_greenhouse_closed");
    }

    void onLeaveCurrentScene(Name) override {
        if (after("DLG_CH22_10@END")) removeCharFromCurrentScene("CHAR_ZIVUZ");
    }
};

const SceneLogic<CH22_Backyard> ch22Backyard{"BACKYARD", {"CH22"}};
