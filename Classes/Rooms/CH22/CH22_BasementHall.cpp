// The workshop is shut until Radoz has something to show the others.

#include "Classes/Locations/House/LC_BasementHall.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH22_BasementHall : public LC_BasementHall {
    void onLCLogicOpened() override {
        if (after("BB_22_11@END")) unlockScene("WORKSHOP");
        else if (after("DLG_CH22_12@END") || after("DLG_CH22_13@END")) lockScene("WORKSHOP");
    }

    void onSceneTeleportDisabledClick(QVSceneTeleport* teleport) override {
        if (teleport->checkTeleportSceneID("WORKSHOP")) showIdleBBT("BB_22_26");
    }
};

const SceneLogic<CH22_BasementHall> ch22BasementHall{"BASEMENT_HALL", {"CH22"}};
