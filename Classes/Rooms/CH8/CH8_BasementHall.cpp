// Razore has locked the security room behind Radoz.

#include "Classes/Locations/House/LC_BasementHall.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH8_BasementHall : public LC_BasementHall {
    void onLCLogicOpened() override {
        if (after("BB_8_03@END")) reportOnce("REPORT_BACK_BASEMENT_ENTER");
        continueStory();
    }

    void updateSceneDynamicState() override {
        if (between("CS_RADOZ_VIP@END", "BB_8_03@END")) return showStoryBBT("BB_8_03");
    }

    void onSceneTeleportDisabledClick(QVSceneTeleport* teleport) override {
        LC_BasementHall::onSceneTeleportDisabledClick(teleport);
        if (teleport->checkTeleportSceneID("SECURITY")) showIdleBBT("BB_8_12");
    }
};

const SceneLogic<CH8_BasementHall> ch8BasementHall{"BASEMENT_HALL", {"CH8"}};
