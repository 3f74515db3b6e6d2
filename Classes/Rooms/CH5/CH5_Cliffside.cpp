// Kat locks herself in to sleep. Her door opens again once Zivuz has told his secret.

#include "Classes/Locations/Island/LC_Cliffside.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH5_Cliffside : public LC_Cliffside {
    static constexpr Flag locked{"CLIFFSIDE_CH5_LOCKED"}, unlocked{"CLIFFSIDE_CH5_UNLOCKED"}, doorOpened{"DOOR_OPENED"};

    void onLCLogicOpened() override {
        if (between("CS_ZIVUZ_DETOX@END", "CS_ZIVUZ_SECRET@END") && once(locked)) {
            enable("cr_starship_suite");
            lockScene("STARSHIP");
        }
        if (after("CS_ZIVUZ_SECRET@END") && once(unlocked)) openErrand("STARSHIP", "cr_starship_suite");
        updateSceneStaticState();
        continueStory();
    }

    void updateSceneStaticState() {
        const bool isAwake = after("CS_ZIVUZ_SECRET@END");
        if (!isAwake && before("CS_ZIVUZ_DETOX@END")) return;
        if (!doorOpened) loop("anim_door_scn", "idle_1");
        setShown("cap_open", isAwake);
        setShown("light_red", !isAwake);
        setShown("cap", !isAwake);
    }

    void onMainGuiViewSwitchingEnded(eMainGuiViewState, eMainGuiViewState) override {
        if (after("CS_ZIVUZ_SECRET@END") && once(doorOpened)) play("anim_door_scn", "action_1").thenLoop("idle_2");
    }

    void onSceneTeleportDisabledClick(QVSceneTeleport* teleport) override {
        if (!teleport || !teleport->checkTeleportSceneID("STARSHIP")) return;
        LC_Cliffside::onSceneTeleportDisabledClick(teleport);
        showIdleBBT("BB_5_24");
    }
};

const SceneLogic<CH5_Cliffside> ch5Cliffside{"CLIFFSIDE", {"CH5"}};
