#include "Classes/Locations/House/LC_ClubRoom.h"
#include "Classes/Sessions/Scripts/Room.h"

// Zod has been found, too drunk to talk. Zivuz reads Janet's diary.
class CH35_ClubRoom : public LC_ClubRoom {
    static constexpr Flag menPlaced{"INIT_CHARS"};

    void onLCLogicOpened() override {
        if (after("ZIVUZ@BLOCK_ID17@END")) {
            if (once(menPlaced)) placeHere({"CHAR_ADMIRAL", "CHAR_ZIVUZ", "CHAR_ZOD"});
            updateCharsIdleStates();
        }
        continueStory();
    }

    void updateCharsIdleStates() {
        for (const char* man : {"CHAR_ZIVUZ", "CHAR_ADMIRAL", "CHAR_ZOD"}) setCharState(man, "State1");
        const bool isAboutDiary = between("DLG_CH35_D11@END", "DLG_CH35_D12@END");
        loop("CHAR_ZOD", "idle_1");
        loop("CHAR_ZIVUZ", {{!isAboutDiary, "idle_1"}, {before("JANETS_DIARY@USED"), "idle_3"}, {true, "idle_4"}});
        loop("CHAR_ADMIRAL", isAboutDiary ? "idle_2" : "idle_1");
    }

    void updateSceneDynamicState() override {
        if (between("ZIVUZ@BLOCK_ID17@END", "DLG_CH35_D11@END")) return runStoryDialog("DLG_CH35_D11");
        if (between("JANETS_DIARY@USED", "DLG_CH35_D12@END")) return runStoryDialog("DLG_CH35_D12");
    }

    void onQVCharSATouched(Name character, Name) override {
        if (before("DLG_CH35_D11@END")) return;
        const bool hasRead = after("DLG_CH35_D12@END");
        if (character == "CHAR_ADMIRAL") runIdleDialog(hasRead ? "DLG_CH35_IDLE_ADMIRAL_08" : "DLG_CH35_IDLE_ADMIRAL_07");
        if (character == "CHAR_ZIVUZ") runIdleDialog(hasRead ? "DLG_CH35_IDLE_ZIVUZ_06" : "DLG_CH35_IDLE_ZIVUZ_05");
    }

    void onInvItemConsumed(Name item) override {
        if (item != "JANETS_DIARY") return;
        disable("cr_diary_consumer");
        play("CHAR_ZIVUZ", "action_3").thenLoop("idle_4");
        continueStory();
    }

    // He holds that pose until the dialog's end.
    void onDialogSpeechMarkTriggered(Name dialog, Name mark) override {
        if (dialog == "DLG_CH35_D12" && mark == "ON_RADOZ_1") play("CHAR_ZIVUZ", "action_4");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH35_D11") {
            enable("cr_diary_consumer");
            play("CHAR_ZIVUZ", "action_1").then([this] { play("CHAR_ZIVUZ", "action_2").thenLoop("idle_3"); });
            play("CHAR_ADMIRAL", "action_1").thenLoop("idle_2");
        }
        if (dialog == "DLG_CH35_D12") {
            play("CHAR_ZIVUZ", "action_5").thenLoop("idle_1");
            play("CHAR_ADMIRAL", "action_2").thenLoop("idle_1");
        }
    }
};

const SceneLogic<CH35_ClubRoom> ch35ClubRoom{"CLUB_ROOM", {"CH35"}};
