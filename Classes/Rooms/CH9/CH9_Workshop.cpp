// There is a syringe for Kat somewhere on the workbench.

#include "Classes/Locations/House/LC_Workshop.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH9_Workshop : public LC_Workshop {
    static constexpr Flag searchOffered{"STATE_A_INITED"}, benchSearched{"CR_WORKSHOP_HO_DISABLED"};

    void onLCLogicOpened() override {
        if (after("DLG_CH9_D01@END") && once(searchOffered)) openErrand("HO_WORKSHOP", "cr_workshop_ho");
        if (after("HO_WORKSHOP@TPL_2@COMPLETE") && once(benchSearched)) disable("cr_workshop_ho");
        continueStory();
    }

    void updateSceneDynamicState() override {
        if (between("SYRINGE@TAKEN", "BB_9_01@END")) showStoryBBT("BB_9_01");
    }

    void onIBItemAdded(Name item) override {
        LC_Workshop::onIBItemAdded(item);
        if (item == "SYRINGE") continueStory();
    }
};

const SceneLogic<CH9_Workshop> ch9Workshop{"WORKSHOP", {"CH9"}};
