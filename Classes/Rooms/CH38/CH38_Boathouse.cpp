// The cellar's panel needs a cable, and the boathouse has some.

#include "Classes/Locations/Island/LC_Boathouse.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH38_Boathouse : public LC_Boathouse {
    void onLCLogicOpened() override {
        if (after("HO_BOATHOUSE@TPL_3@COMPLETE") && isEnabled("cr_ho_boathouse")) closeErrand("HO_BOATHOUSE", "cr_ho_boathouse");
        continueStory();
    }

    void updateSceneDynamicState() override {
        if (between("ZIVUZ@BLOCK_ID18@END", "BB_38_02@END")) return showStoryBBT("BB_38_02");
        if (between("ELECTRICAL_CABLES@TAKEN", "BB_38_03@END")) return showStoryBBT("BB_38_03");
    }

    void onIBItemAdded(Name item) override {
        LC_Boathouse::onIBItemAdded(item);
        if (item == "ELECTRICAL_CABLES") continueStory();
    }

    void onBlackBarFinish(Name text) override {
        if (text == "BB_38_02") openErrand("HO_BOATHOUSE", "cr_ho_boathouse");
    }
};

const SceneLogic<CH38_Boathouse> ch38Boathouse{"BOATHOUSE", {"CH38"}};
