// Lucas slept behind a folding screen, and kept his blackjack there.

#include "Classes/Locations/House/LC_Security.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH7_Security : public LC_Security {
    static constexpr Flag screenOffered{"CAN_MOVE_FOLD_SCR"}, screenMoved{"FOLDING_SCREEN_MOVED"};

    void onLCLogicOpened() override {
        if (after("DLG_CH7_D11@END") && !screenMoved && once(screenOffered)) enable("cr_folding_screen");
        if (after("HO_SECURITY@TPL_1@COMPLETE") && screenOffered) {
            screenOffered.set(false);
            closeErrand("HO_SECURITY", "cr_ho_security");
        }
        if (screenMoved) loop("anim_screen", "idle_2");
    }

    void onCatcherClickUp(Name catcher) override {
        if (catcher != "cr_folding_screen" || screenMoved || !inventory().payForLocationInteraction()) return;
        screenMoved.set();
        disable(catcher);
        openErrand("HO_SECURITY", "cr_ho_security");
        play("anim_screen", "action_1").thenLoop("idle_2");
        playSound("LUKAS_ROOM_OPENS");
    }
};

const SceneLogic<CH7_Security> ch7Security{"SECURITY", {"CH7"}};
