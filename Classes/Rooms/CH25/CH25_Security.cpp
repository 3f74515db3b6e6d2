// A can of solvent for Zod's lock stands in the guard's corner.

#include "Classes/Locations/House/LC_Security.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH25_Security : public LC_Security {
    void onLCLogicOpened() override {
        if (after("HO_SECURITY@TPL_3@COMPLETE")) closeErrand("HO_SECURITY", "cr_ho_security");
        else if (after("DLG_CH25_02@END")) openErrand("HO_SECURITY", "cr_ho_security");
        continueStory();
    }

    void updateSceneDynamicState() override {
        if (between("DLG_CH25_02@END", "BB_25_02@END")) showStoryBBT("BB_25_02");
    }
};

const SceneLogic<CH25_Security> ch25Security{"SECURITY", {"CH25"}};
