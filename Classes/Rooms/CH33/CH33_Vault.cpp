#include "Classes/Locations/House/LC_Vault.h"
#include "Classes/Sessions/Scripts/Room.h"

// Zivuz can't bear to watch his collection being searched. The Overseers' book is in it.
class CH33_Vault : public LC_Vault {
    static constexpr Flag zivuzPlaced{"ZIVUZ_INITED"};
    static constexpr const char* curtain = "CHARS_TO_VOID";

    static bool isBookFound() { return between("HO_VAULT@TPL_2@COMPLETE", "CS_THE_OVERSEERS_BOOK@END"); }

    void onLCLogicOpened() override {
        if (after("DLG_CH33_D03@END") && once(zivuzPlaced)) placeHere("CHAR_ZIVUZ");
        else if (isBookFound()) closeErrand("HO_VAULT", "cr_ho_vault");
        if (between("DLG_CH33_D03@END", "CH33_VAULT")) {
            setCharState("CHAR_ZIVUZ", "State1");
            loop("CHAR_ZIVUZ", "idle_1");
        }
        continueStory();
    }

    void updateSceneDynamicState() override {
        if (zivuzPlaced && before("DLG_CH33_D04@END")) return runStoryDialog("DLG_CH33_D04");
        if (between("DLG_CH33_D04@END", "CH33_VAULT")) return runCurtain(curtain);
        if (isBookFound()) return runCSPlayer("CS_THE_OVERSEERS_BOOK", false, false);
    }

    void onDialogSpeechMarkTriggered(Name dialog, Name mark) override {
        if (dialog == "DLG_CH33_D04" && mark == "CHANGE_POS") play("CHAR_ZIVUZ", "action_1").thenLoop("idle_2");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH33_D04") continueStory();
    }

    void onSceneCurtainFadeInFinish(Name id) override {
        if (id != curtain) return;
        report("CH33_VAULT");
        removeCharFromCurrentScene("CHAR_ZIVUZ");
        openErrand("HO_VAULT", "cr_ho_vault");
    }

    void onCSFinishShowLastPage(Name cutscene) override {
        LC_Vault::onCSFinishShowLastPage(cutscene);
        if (cutscene == "CS_THE_OVERSEERS_BOOK") receive("OLD_BOOK");
    }

    void onCSEnded(Name cutscene) override {
        LC_Vault::onCSEnded(cutscene);
        checkReceivedItems();
    }
};

const SceneLogic<CH33_Vault> ch33Vault{"VAULT", {"CH33"}};
