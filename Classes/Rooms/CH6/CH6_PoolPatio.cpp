// Q has heard something from the castle suite, and lets nobody pass before he has said so.

#include "Classes/Locations/Island/LC_PoolPatio.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH6_PoolPatio : public LC_PoolPatio {
    static constexpr Flag qPlaced{"START_STATE_INITED"}, qGone{"Q_CAME_OUT"};

    void onLCLogicOpened() override {
        if ((after("DLG_CH6_D17_01@END") || after("DLG_CH6_D17_02@END")) && once(qPlaced)) {
            lockScene("COURTYARD");
            lockScene("AQUA_ROOM");
            placeHere("CHAR_Q");
        }
        continueStory();
    }

    void onQVCharSATouched(Name character, Name) override {
        if (character == "CHAR_Q") after("DLG_CH6_D18@END") ? runIdleDialog("DLG_CH6_IDLE_Q_01") : runStoryDialog("DLG_CH6_D18");
    }

    // No door shakes in this chapter.
    void onSceneTeleportDisabledClick(QVSceneTeleport* teleport) override {
        if (isOneOf(teleport->getTeleportSceneID(), {"AQUA_ROOM", "COURTYARD"}) && before("BB_6_19@END")) showStoryBBT("BB_6_19");
    }

    // --- Dialogs and leaving

    void onDialogStarts(Name dialog) override {
        if (dialog == "DLG_CH6_D18") play("CHAR_Q", "action_1").thenLoop("idle_2");
    }

    void onDialogSpeechMarkTriggered(Name dialog, Name mark) override {
        if (dialog == "DLG_CH6_D18" && mark == "CHANGE_POSE_3") play("CHAR_Q", "action_2").thenLoop("idle_2");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog != "DLG_CH6_D18") return;
        unlockScene("COURTYARD");
        unlockScene("AQUA_ROOM");
        play("CHAR_Q", "action_3").thenLoop("idle_1");
    }

    void onLeaveCurrentScene(Name) override {
        if (after("DLG_CH6_D18@END") && once(qGone)) dismiss("CHAR_Q", "State1");
    }
};

const SceneLogic<CH6_PoolPatio> ch6PoolPatio{"POOL_PATIO", {"CH6"}};
