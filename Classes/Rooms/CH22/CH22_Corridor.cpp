// Razore's door stays shut once she has been covered.

#include "Classes/Locations/House/LC_Corridor.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH22_Corridor : public LC_Corridor {
    void onLCLogicOpened() override {
        if (after("DLG_CH22_03@END")) lockScene("RAZORES_ROOM");
        continueStory();
    }

    void onSceneTeleportDisabledClick(QVSceneTeleport* teleport) override {
        LC_Corridor::onSceneTeleportDisabledClick(teleport);
        if (teleport->checkTeleportSceneID("RAZORES_ROOM")) showIdleBBT("BB_22_02");
    }
};

const SceneLogic<CH22_Corridor> ch22Corridor{"CORRIDOR", {"CH22", "CH22_STORM_DAY"}};
