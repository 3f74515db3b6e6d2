// The greenhouse's doors swing open as Radoz comes by.

#include "Classes/Locations/Island/LC_Backyard.h"
#include "Classes/Rooms/CH5/CH5_Routes.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH5_Backyard : public LC_Backyard {
    static constexpr Flag doorsOpened{"DOOR_OPENED"};

    void onLCLogicOpened() override { loop("anim_doors", doorsOpened ? "idle_2" : "idle_1"); }

    void onAnimateSceneAppearanceEnded() override {
        LC_Backyard::onAnimateSceneAppearanceEnded();
        if (once(doorsOpened)) play("anim_doors", "action_1").thenLoop("idle_2");
    }

    void onBeforeTeleportToScene(std::string& scene, std::string& mode) override {
        LC_Backyard::onBeforeTeleportToScene(scene, mode);
        if (ch5::isSentOutside()) reportOnce("CH5_BC_DOOR_OPEN");
    }
};

const SceneLogic<CH5_Backyard> ch5Backyard{"BACKYARD", {"CH5"}};
