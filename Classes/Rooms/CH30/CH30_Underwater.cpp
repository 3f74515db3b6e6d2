#include "Classes/Locations/Island/LC_Underwater.h"
#include "Classes/Sessions/Scripts/Room.h"

// Radoz dives for what the Admiral has thrown away.
class CH30_Underwater : public LC_Underwater {
    void onLCLogicOpened() override {
        if (between("DLG_CH30_D13@END", "HO_UNDERWATER@TPL_3@COMPLETE")) openErrand("HO_UNDERWATER", "cr_underwater_ho");
        else closeErrand("HO_UNDERWATER", "cr_underwater_ho");
        continueStory();
    }

    void updateSceneDynamicState() override {
        if (between("GOVERNMENT_STAMP@TAKEN", "BB_30_04@END")) showStoryBBT("BB_30_04");
    }

    void onIBItemAdded(Name item) override {
        LC_Underwater::onIBItemAdded(item);
        continueStory();
    }
};

const SceneLogic<CH30_Underwater> ch30Underwater{"UNDERWATER", {"CH30"}};
