// No use going out to the lighthouse without the circuit.

#include "Classes/Locations/House/LC_DinningHall.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH16_DinningHall : public LC_DinningHall {
    static constexpr Flag gardenReopened{"SCENE_UNLOCKED"};

    void onLCLogicOpened() override {
        if ((after("ZIVUZ@BLOCK_ID4@END") || after("ZIVUZ@BLOCK_ID5@END")) && before("BB_16_11@END")) lockScene("GARDEN");
        if (after("BB_16_11@END") && once(gardenReopened)) unlockScene("GARDEN");
    }

    // No door shakes in this chapter.
    void onSceneTeleportDisabledClick(QVSceneTeleport* teleport) override {
        if (teleport->checkTeleportSceneID("GARDEN")) showIdleBBT("BB_16_31");
    }
};

const SceneLogic<CH16_DinningHall> ch16DinningHall{"DINNING_HALL", {"CH16"}};
