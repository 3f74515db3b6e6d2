#include "Classes/Locations/House/LC_ControlRoom.h"
#include "Classes/Sessions/Scripts/Room.h"

// Radoz has walked out of the laboratory, and won't go back in.
class CH31_ControlRoom : public LC_ControlRoom {
    void onLCLogicOpened() override {
        if (between("DLG_CH31_D13@END", "DLG_CH31_D10@END")) enable("cr_laboratory_blocker");
    }

    void onAnimateSceneAppearanceEnded() override {
        LC_ControlRoom::onAnimateSceneAppearanceEnded();
        if (between("DLG_CH31_D13@END", "AQ_AFTER_WORKSHOP") && reportOnce("AQ_AFTER_LABORATORY") && before("BB_31_14@END")) showStoryBBT("BB_31_14");
    }
};

const SceneLogic<CH31_ControlRoom> ch31ControlRoom{"CONTROL_ROOM", {"CH31"}};
