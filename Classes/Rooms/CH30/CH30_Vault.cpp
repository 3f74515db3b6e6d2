#include "Classes/Locations/House/LC_Vault.h"
#include "Classes/Sessions/Scripts/Room.h"

// Zivuz opens the inner door of the vault, where the second purple folder should be.
class CH30_Vault : public LC_Vault {
    static bool isZivuzAtWork() { return between("DLG_CH30_D03@END", "DLG_CH30_D06@END"); }

    void onLCLogicOpened() override {
        if (isZivuzAtWork() && !isHere("CHAR_ZIVUZ")) placeHere("CHAR_ZIVUZ");
        between("DLG_CH30_D04@END", "HO_VAULT@TPL_1@COMPLETE") ? openErrand("HO_VAULT", "cr_ho_vault") : closeErrand("HO_VAULT", "cr_ho_vault");
        updateSceneStaticState();
        updateCharsIdleStates();
        continueStory();
    }

    void updateSceneStaticState() {
        const bool isOpen = after("DLG_CH30_D04@END");
        setShown("anim_door", !isOpen);
        setShown("door_op_l", isOpen);
        setShown("door_op_r", isOpen);
    }

    void updateCharsIdleStates() {
        if (!isZivuzAtWork()) return;
        setCharState("CHAR_ZIVUZ", "State1");
        loop("CHAR_ZIVUZ", {{before("DLG_CH30_D04@END"), "idle_1"},
                            {before("HO_VAULT@TPL_1@COMPLETE"), "idle_2"},
                            {before("PURPLE_FOLDER_NEW@USED"), "idle_3"},
                            {true, "idle_4"}});
    }

    void updateSceneDynamicState() override {
        if (between("DLG_CH30_D03@END", "DLG_CH30_D04@END")) return runStoryDialog("DLG_CH30_D04");
        if (between("PURPLE_FOLDER_NEW@TAKEN", "DLG_CH30_D05@END")) return runStoryDialog("DLG_CH30_D05");
        if (!between("PURPLE_FOLDER_NEW@USED", "DLG_CH30_D06@END")) return;
        disable("cr_purple");
        runStoryDialog("DLG_CH30_D06");
    }

    void onQVCharSATouched(Name character, Name) override {
        if (character != "CHAR_ZIVUZ") return;
        chat({{between("DLG_CH30_D04@END", "HO_VAULT@TPL_1@COMPLETE"), "DLG_CH30_IDLE_ZIVUZ_04"},
              {between("DLG_CH30_D05@END", "PURPLE_FOLDER_NEW@USED"), "DLG_CH30_IDLE_ZIVUZ_05"},
              {after("DLG_CH30_D06@END"), "DLG_CH30_IDLE_ZIVUZ_06"}});
    }

    void onIBItemAdded(Name item) override {
        LC_Vault::onIBItemAdded(item);
        if (item == "PURPLE_FOLDER_NEW") continueStory();
    }

    void onInvItemConsumed(Name item) override {
        if (item != "PURPLE_FOLDER_NEW") return;
        play("CHAR_ZIVUZ", "action_2").thenLoop("idle_4");
        continueStory();
    }

    void onDialogSpeechMarkTriggered(Name dialog, Name mark) override {
        if (dialog == "DLG_CH30_D06" && mark == "CHECK_ALL") play("CHAR_ZIVUZ", "action_3").thenLoop("idle_5");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH30_D04") play("CHAR_ZIVUZ", "action_1").thenLoop("idle_2").then([this] { openDoor(); });
        if (dialog == "DLG_CH30_D05") enable("cr_purple");
    }

    void openDoor() {
        act("anim_door", "action").then([this] { openErrand("HO_VAULT", "cr_ho_vault"); });
    }

    void onLeaveCurrentScene(Name) override {
        if (after("DLG_CH30_D06@END")) removeCharFromCurrentScene("CHAR_ZIVUZ");
    }
};

const SceneLogic<CH30_Vault> ch30Vault{"VAULT", {"CH30"}};
