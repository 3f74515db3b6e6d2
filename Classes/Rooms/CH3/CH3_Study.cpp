// The way to Zivuz's bedside. Late at night Radoz comes back to photograph his desk.

#include "Classes/Locations/House/LC_Study.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH3_Study : public LC_Study {
    static constexpr Flag doorOpened{"DOOR_OPENED"}, deskTextShown{"BB_3_16_END"};

    void onLCLogicOpened() override {
        loop("anim_door_l", doorOpened && before("DLG_CH3_D5@END") ? "idle_2" : "idle_1");
        continueStory();
    }

    void onAnimateSceneAppearanceEnded() override {
        LC_Study::onAnimateSceneAppearanceEnded();
        if (!once(doorOpened)) return;
        play("anim_door_l", "action").thenLoop("idle_2");
        playSound("DOOR_TO_MASTER_OPENS");
    }

    void updateSceneDynamicState() override {
        if (after("DLG_CH3_D16@END") || after("DLG_CH3_D17@END")) return searchDesk();
        if (between("DIAGNOSTIC_KIT@TAKEN", "BB_3_65@END")) {
            unlockScene("MASTER_SUITE");
            return showStoryBBT("BB_3_65");
        }
    }

    void searchDesk() {
        if (after("BB_3_18@END")) return;
        if (after("CAMERA@STUDY_EVIDENCES@END")) return showStoryBBT("BB_3_18");
        if (once(deskTextShown)) return showIdleBBT("BB_3_16");
        before("BB_3_17@END") ? showStoryBBT("BB_3_17") : runCameraWithTemplate("STUDY_EVIDENCES");
    }

    void onStoryPointReached(Name point) override {
        if (isOneOf(point, {"BB_3_17@END", "CS_HOSTILE_COMIC@END", "CS_FRIENDLY_COMIC@END"})) continueStory();
    }

    void onSceneTeleportDisabledClick(QVSceneTeleport* teleport) override {
        LC_Study::onSceneTeleportDisabledClick(teleport);
        if (teleport->checkTeleportSceneID("MASTER_SUITE")) showIdleBBT("BB_3_08");
    }

    void onCameraTemplateFinish(Name photo) override {
        if (photo == "STUDY_EVIDENCES") report("CAMERA@STUDY_EVIDENCES@END");
        continueStory();
    }

    void onBlackBarFinish(Name text) override {
        if (text == "BB_3_16") continueStory();
    }
};

const SceneLogic<CH3_Study> ch3Study{"STUDY", {"CH3"}};
