// The door to the garden opens, and lets the wind in.

#include "Classes/Locations/House/LC_DinningHall.h"
#include "Classes/Rooms/CH5/CH5_Routes.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH5_DinningHall : public LC_DinningHall {
    static constexpr Flag inPlainView{"TRANSITION_ENDED"}, doorOpened{"ANIM_CURT_ENABLED"};

    void onLCLogicOpened() override {
        updateSceneStaticState();
        continueStory();
    }

    void onMainGuiViewSwitchingEnded(eMainGuiViewState view, eMainGuiViewState) override {
        if (view == MGVS_LOCATION && (after("DLG_CH5_D3@END") || after("DLG_CH5_D6@END")) && once(inPlainView)) updateSceneStaticState();
    }

    void updateSceneStaticState() {
        if (!inPlainView || !ch5::isSentOutside()) return;
        show("anim_door_right");
        if (once(doorOpened)) return void(play("anim_door_right", "action_1").then([this] { updateSceneStaticState(); }));
        show("anim_curtains", "anim_chandelier");
        loop("anim_curtains", "idle");
        loop("anim_chandelier", "idle_gloomy");
        loop("anim_door_right", "idle_2");
    }

    void onLeaveCurrentScene(Name) override {
        if (ch5::isSentOutside()) reportOnce("CH5_DH_DOOR_OPEN");
    }
};

const SceneLogic<CH5_DinningHall> ch5DinningHall{"DINNING_HALL", {"CH5"}};
