#include "Classes/Locations/Island/LC_Backyard.h"
#include "Classes/Rooms/CH18/Dizziness.h"
#include "Classes/Sessions/Scripts/Room.h"

// On her way to the house, Radoz's head swims again.
class CH18_Backyard : public LC_Backyard {
    static constexpr Flag spellOver{"HEAD_DIZZ_ON"};

    void onLCLogicOpened() override {
        if (after("DLG_CH18_03@END") && !spellOver && headDizziness(*this, [this] { showIdleBBT("BB_18_13"); })) showWays(false);
    }

    void showWays(bool shown) { setTeleportArrowEnabled(*this, {"cr_greenhouse", "cr_jungle_clearing", "cr_prev_scene"}, shown); }

    void onBlackBarFinish(Name text) override {
        if (text != "BB_18_13") return;
        spellOver.set();
        showWays(true);
    }
};

const SceneLogic<CH18_Backyard> ch18Backyard{"BACKYARD", {"CH18"}};
