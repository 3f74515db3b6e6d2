// Q boards up a window. He has the workshop's electronic key in his pocket.

#include "Classes/Locations/House/LC_ClubRoom.h"
#include "Classes/Sessions/CharactersManager.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH6_ClubRoom : public LC_ClubRoom {
    static constexpr Flag qPlaced{"STATE_INITED"}, qGone{"Q_CAME_OUT"}, keyTaken{"KEY_TAKEN"};

    void onLCLogicOpened() override {
        sideScenesDependencies();
        updateCharsIdleStates();
        if (after("DLG_CH6_D06_01@END")) {
            hide("broken_window");
            show("fix_window");
        }
        continueStory();
    }

    void sideScenesDependencies() {
        if (CharactersManager::getInstance().checkCharState("CHAR_Q", "POOL_PATIO", "CH6", "State1")) return;
        if (after("DLG_CH6_D01@END") && once(qPlaced)) placeHere("CHAR_Q");
        if (after("DLG_CH6_D12@END") && once(qGone)) dismiss("CHAR_Q", "State1");
    }

    void updateCharsIdleStates() {
        if (after("DLG_CH6_D06_02@END") && !keyTaken) return loop("CHAR_Q", "idle_3");
        if (after("DLG_CH6_D12@END") || !isHere("CHAR_Q")) return;
        loop("CHAR_Q", "idle_1");
        playSound("Q_HAMMERING");
    }

    void updateSceneDynamicState() override {
        if (between("ELECTRONIC_KEY@TAKEN", "BB_6_05@END")) return showStoryBBT("BB_6_05");
    }

    // --- Q and his key

    void onQVCharSATouched(Name character, Name) override {
        if (character != "CHAR_Q") return;
        if (between("DLG_CH6_D01@END", "DLG_CH6_D06_01@END")) return runIdleDialog("DLG_CH6_IDLE_Q_03");
        if (between("DLG_CH6_D06_01@END", "DLG_CH6_D06_02@END"))
            return after("ELECTRONIC_KEY@CHOICE") ? runStoryDialog("DLG_CH6_D06_02") : runIdleDialog("DLG_CH6_IDLE_Q_03");
        if (before("DLG_CH6_D06_02@END") || !once(keyTaken)) return runIdleDialog("DLG_CH6_IDLE_Q_02");
        receive("ELECTRONIC_KEY");
        checkReceivedItems();
    }

    void onSpineAnimTrackComplete(Name node, Name track) override {
        LC_ClubRoom::onSpineAnimTrackComplete(node, track);
        if (node == "c_q" && track == "idle_1") replaySound("Q_HAMMERING");
    }

    void onIBItemAdded(Name item) override {
        LC_ClubRoom::onIBItemAdded(item);
        if (item != "ELECTRONIC_KEY") return;
        play("CHAR_Q", "action_3").then([this] { updateCharsIdleStates(); });
        playSound("Q_GOES_BACK_TO_WORK");
        continueStory();
    }

    void onDialogStarts(Name dialog) override {
        if (dialog != "DLG_CH6_D06_02") return;
        play("CHAR_Q", "action_1").thenLoop("idle_2");
        stopSound("Q_HAMMERING");
        playSound("Q_TURNS_TO_RADOZ");
    }

    void onDialogSpeechMarkTriggered(Name dialog, Name mark) override {
        if (dialog != "DLG_CH6_D06_02" || mark != "CHANGE_POSE") return;
        play("CHAR_Q", "action_2").thenLoop("idle_3");
        playSound("Q_KEY_OUT");
    }
};

const SceneLogic<CH6_ClubRoom> ch6ClubRoom{"CLUB_ROOM", {"CH6"}};
