// The circuit that Zivuz has asked for is on the workbench.

#include "Classes/Locations/House/LC_Workshop.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH16_Workshop : public LC_Workshop {
    static constexpr Flag benchOpened{"STATE_A_INITED"}, benchDone{"CR_WORKSHOP_HO_DISABLED"};

    void onLCLogicOpened() override {
        if ((after("ZIVUZ@BLOCK_ID5@END") || after("ZIVUZ@BLOCK_ID4@END")) && once(benchOpened)) openErrand("HO_WORKSHOP", "cr_workshop_ho");
        if (after("HO_WORKSHOP@TPL_3@COMPLETE") && once(benchDone)) disable("cr_workshop_ho");
        continueStory();
    }

    void updateSceneDynamicState() override {
        if (between("CIRCUIT@TAKEN", "BB_16_11@END")) return showStoryBBT("BB_16_11");
    }

    void onIBItemAdded(Name item) override {
        LC_Workshop::onIBItemAdded(item);
        if (item == "CIRCUIT") continueStory();
    }
};

const SceneLogic<CH16_Workshop> ch16Workshop{"WORKSHOP", {"CH16"}};
