// The door to the game room swings open.

#include "Classes/Locations/House/LC_Parlor.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH8_Parlor : public LC_Parlor {
    static constexpr Flag doorOpened{"DOOR_OPENED"};

    void onLCLogicOpened() override {
        if (after("BB_8_13@END")) reportOnce("WINE_SEARCH_PARLOR_ENTER");
        loop("anim_door", doorOpened ? "idle_2" : "idle_1");
    }

    void onAnimateSceneAppearanceEnded() override {
        LC_Parlor::onAnimateSceneAppearanceEnded();
        if (after("DLG_CH8_D04@END") && once(doorOpened)) play("anim_door", "action_1").thenLoop("idle_2");
    }
};

const SceneLogic<CH8_Parlor> ch8Parlor{"PARLOR", {"CH8"}};
