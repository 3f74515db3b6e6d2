// The door of the cave suite swings open. On the way back, what was found there leads to a scene by the pool.

#include "Classes/Locations/Island/LC_Courtyard.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH4_Courtyard : public LC_Courtyard {
    static constexpr Flag doorOpened{"DOOR_OPENED"}, medalSceneSet{"CS_MEDAL_DISPLAY_INIT"};

    void onLCLogicOpened() override {
        if (after("DISPLAY_BOX@TAKEN") && once(medalSceneSet)) addTransitionCS("POOL_PATIO", "CH4", "CS_MEDAL_DISPLAY", OnTheWay::Optional);
        if (after("DLG_CH4_D1@END") && !doorOpened) loop("anim_door_cave", "idle_1");
    }

    void onMainGuiViewSwitchingEnded(eMainGuiViewState, eMainGuiViewState) override {
        if (after("DLG_CH4_D1@END") && once(doorOpened)) play("anim_door_cave", "action").thenLoop("idle_2");
    }

    bool isTeleportToSceneAllowed(Name scene, Name) override {
        if (scene != "POOL_PATIO" || !between("DISPLAY_BOX@TAKEN", "CS_MEDAL_DISPLAY@START")) return true;
        return inventory().payForCutSceneBeforeLeavingScene("CS_MEDAL_DISPLAY");
    }

    void onLeaveCurrentScene(Name) override {
        if (after("DLG_CH4_D1@END")) reportOnce("CH4_CR_DOOR_OPEN");
    }
};

const SceneLogic<CH4_Courtyard> ch4Courtyard{"COURTYARD", {"CH4"}};
