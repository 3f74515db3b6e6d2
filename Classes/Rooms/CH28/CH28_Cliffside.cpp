#include "Classes/Locations/Island/LC_Cliffside.h"
#include "Classes/Sessions/Scripts/Room.h"

// The Admiral is still on watch. When he has gone, Kat's suite is locked.
class CH28_Cliffside : public LC_Cliffside {
    static constexpr Flag admiralPlaced{"CHARS_INIT"}, watchOver{"INIT_AFTER_DLG"};

    void onLCLogicOpened() override {
        if (after("CS_CAUGHT_BY_SURPRISE@END") && once(admiralPlaced)) placeHere("CHAR_ADMIRAL");
        if (after("DLG_CH28_D10@END") && once(watchOver)) {
            removeCharFromCurrentScene("CHAR_ADMIRAL");
            lockScene("STARSHIP");
        }
        if (admiralPlaced) setCharState("CHAR_ADMIRAL", "State1");
    }

    void onQVCharSATouched(Name character, Name) override { chat({{character == "CHAR_ADMIRAL", "DLG_CH28_IDLE_ADMIRAL_1"}}); }

    void onSceneTeleportDisabledClick(QVSceneTeleport* teleport) override {
        LC_Cliffside::onSceneTeleportDisabledClick(teleport);
        if (teleport && teleport->checkTeleportSceneID("STARSHIP")) showIdleBBT("BB_28_18");
    }
};

const SceneLogic<CH28_Cliffside> ch28Cliffside{"CLIFFSIDE", {"CH28"}};
