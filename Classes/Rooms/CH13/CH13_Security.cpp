#include "Classes/Locations/House/LC_Security.h"
#include "Classes/Sessions/Scripts/Room.h"

// There is a lantern in the guard's corner.
class CH13_Security : public LC_Security {
    static constexpr Flag searchOffered{"LOGIC_INITED"};

    void onLCLogicOpened() override {
        if (after("DLG_CH13_D01@END") && once(searchOffered)) openErrand("HO_SECURITY", "cr_ho_security");
        continueStory();
    }

    void updateSceneDynamicState() override {
        if (before("LANTERN@TAKEN")) return;
        if (between("ZOD_AND_RAZORE@CHOICE", "BB_13_01@END")) return showStoryBBT("BB_13_01");
        if (between("KAT_AND_DIRUZO@CHOICE", "BB_13_02@END")) return showStoryBBT("BB_13_02");
    }

    void onIBItemAdded(Name item) override {
        LC_Security::onIBItemAdded(item);
        if (item == "LANTERN") continueStory();
    }
};

const SceneLogic<CH13_Security> ch13Security{"SECURITY", {"CH13"}};
