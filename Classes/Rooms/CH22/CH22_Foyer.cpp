// Zivuz reads the threatening note, and then its back.

#include "Classes/Locations/House/LC_Foyer.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH22_Foyer : public LC_Foyer {
    void onLCLogicOpened() override {
        if (between("ZIVUZ@BLOCK_ID8@END", "DLG_CH22_05@END")) {
            if (!isHere("CHAR_ZIVUZ")) placeHere("CHAR_ZIVUZ");
            loop("CHAR_ZIVUZ", {{after("CUT_NOTE@USED"), "idle_3"}, {after("DLG_CH22_04@END"), "idle_2"}, {true, "idle_1"}});
        }
        continueStory();
    }

    void updateSceneDynamicState() override {
        if (between("ZIVUZ@BLOCK_ID8@END", "DLG_CH22_04@END")) return runStoryDialog("DLG_CH22_04");
        if (between("CUT_NOTE@USED", "DLG_CH22_05@END")) return runStoryDialog("DLG_CH22_05");
    }

    void onQVCharSATouched(Name character, Name) override {
        if (character != "CHAR_ZIVUZ") return;
        chat({{between("DLG_CH22_04@END", "CUT_NOTE@USED"), "DLG_CH22_IDLE_ZIVUZ_02"}, {after("DLG_CH22_05@END"), "DLG_CH22_IDLE_ZIVUZ_08"}});
    }

    void onInvItemConsumed(Name item) override {
        if (item != "CUT_NOTE") return;
        play("CHAR_ZIVUZ", "action_2").thenLoop("idle_3");
        disable("cr_note_consumer");
        continueStory();
    }

    void onDialogSpeechMarkTriggered(Name dialog, Name mark) override {
        if (dialog == "DLG_CH22_05" && mark == "ZIVUZ_CH23_FOYER") play("CHAR_ZIVUZ", "action_3").thenLoop("idle_1");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog != "DLG_CH22_04") return;
        enable("cr_note_consumer");
        play("CHAR_ZIVUZ", "action_1").thenLoop("idle_2");
    }

    void onLeaveCurrentScene(Name nextScene) override {
        LC_Foyer::onLeaveCurrentScene(nextScene);
        if (after("DLG_CH22_05@END")) removeCharFromCurrentScene("CHAR_ZIVUZ");
    }
};

const SceneLogic<CH22_Foyer> ch22Foyer{"FOYER", {"CH22"}};
