// Who has heard Bird finds the path to the overlook.

#include "Classes/Locations/Island/LC_Ruins.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH15_Ruins : public LC_Ruins {
    static constexpr Flag overlookOpened{"OVERLOOK_UNLOCKED"};

    void onLCLogicOpened() override {
        if (after("DLG_CH15_D01@END") && once(overlookOpened)) unlockScene("OVERLOOK");
        continueStory();
    }
};

const SceneLogic<CH15_Ruins> ch15Ruins{"RUINS", {"CH15"}};
