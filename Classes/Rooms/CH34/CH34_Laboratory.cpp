#include "Classes/Locations/House/LC_Laboratory.h"
#include "Classes/Sessions/Scripts/Room.h"

// The receiver for Genie's collar is somewhere on the bench.
class CH34_Laboratory : public LC_Laboratory {
    static constexpr Flag searchOffered{"INIT_LABORATORY"}, searchClosed{"HO_LABORATORY_DISABLE"};

    void onLCLogicOpened() override {
        if (after("DLG_CH34_D04@END") && once(searchOffered)) openErrand("HO_LABORATORY", "cr_ho_laboratory");
        if (after("HO_LABORATORY@TPL_3@COMPLETE") && once(searchClosed)) closeErrand("HO_LABORATORY", "cr_ho_laboratory");
        continueStory();
    }

    void updateSceneDynamicState() override {
        if (between("GPS_RECEIVER@TAKEN", "BB_34_01@END")) showStoryBBT("BB_34_01");
    }

    void onIBItemAdded(Name item) override {
        LC_Laboratory::onIBItemAdded(item);
        if (item != "GPS_RECEIVER") return;
        closeErrand("HO_LABORATORY", "cr_ho_laboratory");
        continueStory();
    }
};

const SceneLogic<CH34_Laboratory> ch34Laboratory{"LABORATORY", {"CH34"}};
