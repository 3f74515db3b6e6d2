#include "Classes/Locations/Island/LC_Boathouse.h"
#include "Classes/Sessions/Scripts/Room.h"

// Radoz asks the Admiral for a weapon, pepper spray or a stun gun. Either way she dives, and comes up with the spray.
class CH34_Boathouse : public LC_Boathouse {
    static constexpr Flag admiralPlaced{"LOGIC_A_INITED"}, backFromDive{"LOGIC_B_INITED"}, admiralGone{"LOGIC_B_ENDED"};

    static bool wantsSpray() { return (after("DLG_CH34_D11_A1@END") || after("DLG_CH34_D11_B1@END")) && before("MELTED_PEPPER_SPRAY@USED"); }
    static bool isAllSaid() { return after("DLG_CH34_D11_A2@END") || after("DLG_CH34_D11_B2@END"); }

    void onLCLogicOpened() override {
        if (after("DLG_CH34_D09@END") && once(admiralPlaced)) placeHere("CHAR_ADMIRAL");
        else if (after("HO_UNDERWATER@TPL_4@COMPLETE")) backFromDive.set();
        loop("CHAR_ADMIRAL", {{wantsSpray(), "idle_2"}, {after("MELTED_PEPPER_SPRAY@USED") && !isAllSaid(), "idle_3"}, {true, "idle_1"}});
        continueStory();
    }

    void updateSceneDynamicState() override {
        if (admiralPlaced && before("DLG_CH34_D10@END")) return runStoryDialog("DLG_CH34_D10");
        if (backFromDive && between("PEPPER_SPRAY@CHOICE", "DLG_CH34_D11_A1@END")) return runStoryDialog("DLG_CH34_D11_A1");
        if (backFromDive && between("STUN_GUN@CHOICE", "DLG_CH34_D11_B1@END")) return runStoryDialog("DLG_CH34_D11_B1");
        if (before("MELTED_PEPPER_SPRAY@USED")) return;
        if (between("DLG_CH34_D11_A1@END", "DLG_CH34_D11_A2@END")) return runStoryDialog("DLG_CH34_D11_A2");
        if (between("DLG_CH34_D11_B1@END", "DLG_CH34_D11_B2@END")) return runStoryDialog("DLG_CH34_D11_B2");
    }

    void onQVCharSATouched(Name, Name) override {
        chat({{admiralPlaced && !backFromDive, "DLG_CH34_IDLE_ADMIRAL_01"},
              {wantsSpray(), "DLG_CH34_IDLE_ADMIRAL_02"},
              {isAllSaid() && !admiralGone, "DLG_CH34_IDLE_ADMIRAL_03"}});
    }

    void onInvItemConsumed(Name item) override {
        if (item != "MELTED_PEPPER_SPRAY") return;
        disable("cr_spray_consumer");
        play("CHAR_ADMIRAL", "action_2").thenLoop("idle_3");
        continueStory();
    }

    void onDialogSpeechMarkTriggered(Name dialog, Name mark) override {
        if (isOneOf(dialog, {"DLG_CH34_D11_A2", "DLG_CH34_D11_B2"}) && mark == "CH34_ADMIRAL") play("CHAR_ADMIRAL", "action_3").thenLoop("idle_1");
    }

    void onDialogCompleted(Name dialog) override {
        if (!isOneOf(dialog, {"DLG_CH34_D11_A1", "DLG_CH34_D11_B1"})) return;
        play("CHAR_ADMIRAL", "action_1").thenLoop("idle_2");
        enable("cr_spray_consumer");
    }

    void onLeaveCurrentScene(Name) override {
        if (isAllSaid() && once(admiralGone)) removeCharFromCurrentScene("CHAR_ADMIRAL");
    }
};

const SceneLogic<CH34_Boathouse> ch34Boathouse{"BOATHOUSE", {"CH34"}};
