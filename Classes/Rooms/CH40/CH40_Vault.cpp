// Zivuz makes a promise, and Radoz decides what the world will be told.

#include "Classes/Locations/House/LC_Vault.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH40_Vault : public LC_Vault {
    static constexpr Flag zivuzPlaced{"LOGIC_A_START"}, zivuzPlacedAgain{"LOGIC_B_START"};

    static bool isSearched() { return after("HO_VAULT@TPL_4@COMPLETE"); }

    void onLCLogicOpened() override {
        if (after("DLG_CH40_D01@END") && once(zivuzPlaced)) placeHere("CHAR_ZIVUZ");
        else if (isSearched() && once(zivuzPlacedAgain)) placeHere("CHAR_ZIVUZ", "State2");
        else if (after("DLG_CH40_D03@END")) removeCharFromCurrentScene("CHAR_ZIVUZ");
        loop("CHAR_ZIVUZ", "idle_2");
        continueStory();
    }

    void updateSceneDynamicState() override {
        if (before("DLG_CH40_D02@END")) return runStoryDialog("DLG_CH40_D02");
        if (isSearched() && before("CS_A_PROMISE@END")) return runCutsceneOnArrival("CS_A_PROMISE");
        if (between("CS_A_PROMISE@END", "DLG_CH40_D03@END")) return runStoryDialog("DLG_CH40_D03");
    }

    void onQVCharSATouched(Name, Name) override {
        chat({{after("DLG_CH40_D03@END"), "DLG_CH40_IDLE_ZIVUZ_03"}, {after("DLG_CH40_D02@END"), "DLG_CH40_IDLE_ZIVUZ_02"}});
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH40_D02") openErrand("HO_VAULT", "cr_ho_vault");
        else if (isSearched() && isEnabled("cr_ho_vault")) closeErrand("HO_VAULT", "cr_ho_vault");
    }

    void onCSEnded(Name cutscene) override {
        LC_Vault::onCSEnded(cutscene);
        if (cutscene == "CS_A_PROMISE") runStoryDialog("DLG_CH40_D03");
    }
};

const SceneLogic<CH40_Vault> ch40Vault{"VAULT", {"CH40"}};
