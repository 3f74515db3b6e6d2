#include "Classes/Locations/House/LC_Workshop.h"
#include "Classes/Sessions/Scripts/Room.h"

// Radoz has found her mother in Zivuz's album. She asks him about it now, or lets the ring come first.
class CH31_Workshop : public LC_Workshop {
    static constexpr Flag zivuzPlaced{"CHARS_INITED"}, zivuzGone{"CHARS_TO_VOID"};

    void onLCLogicOpened() override {
        if (after("PICTURE_OF_MOM@TAKEN") && once(zivuzPlaced)) placeHere("CHAR_ZIVUZ");
        else if (after("BB_31_17@END") && once(zivuzGone)) removeCharFromCurrentScene("CHAR_ZIVUZ");
        if (before("DLG_CH31_D05@END")) loop("CHAR_ZIVUZ", "idle_1");
        else if (after("KNEW_MY_MOM@CHOICE"))
            loop("CHAR_ZIVUZ", {{before("PICTURE_OF_MOM@USED"), "idle_2"}, {before("DLG_CH31_D10@END"), "idle_3"}, {before("BB_31_17@END"), "idle_4"}});
        continueStory();
    }

    void updateSceneDynamicState() override {
        if (between("PICTURE_OF_MOM@TAKEN", "DLG_CH31_D05@END")) return runStoryDialog("DLG_CH31_D05");
        if (after("KNEW_MY_MOM@CHOICE") && between("PICTURE_OF_MOM@USED", "DLG_CH31_D10@END")) return runStoryDialog("DLG_CH31_D10");
    }

    void onQVCharSATouched(Name character, Name) override {
        if (character != "CHAR_ZIVUZ" || before("DLG_CH31_D05@END")) return;
        if (after("OH_THE_RING@CHOICE")) return runIdleDialog("DLG_CH31_IDLE_ZIVUZ_03_1");
        if (before("PICTURE_OF_MOM@USED")) return runIdleDialog("DLG_CH31_IDLE_ZIVUZ_04_1");
        if (after("BB_31_19@END")) return showIdleBBT("BB_31_20");
    }

    void onInvItemConsumed(Name item) override {
        if (item != "PICTURE_OF_MOM") return;
        disable("cr_mom_picture_consumer");
        play("CHAR_ZIVUZ", "action_2").thenLoop("idle_3");
        continueStory();
    }

    void onDialogSpeechMarkTriggered(Name dialog, Name mark) override {
        if (dialog == "DLG_CH31_D10" && mark == "CHANGE_POSE") play("CHAR_ZIVUZ", "action_3").thenLoop("idle_4");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH31_D05" && after("KNEW_MY_MOM@CHOICE")) {
            play("CHAR_ZIVUZ", "action_1").thenLoop("idle_2");
            enable("cr_mom_picture_consumer");
        }
        if (dialog != "DLG_CH31_D10") return;
        profile().saveLastVisitScene("BASEMENT_HALL");
        teleportToScene("BASEMENT_HALL");
    }

    void onLeaveCurrentScene(Name) override {
        if ((after("DLG_CH31_D05@END") && after("OH_THE_RING@CHOICE")) || after("DLG_CH31_D10@END")) removeCharFromCurrentScene("CHAR_ZIVUZ");
    }
};

const SceneLogic<CH31_Workshop> ch31Workshop{"WORKSHOP", {"CH31"}};
