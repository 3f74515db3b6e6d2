// There are bandages for Kat somewhere on the bench.

#include "Classes/Locations/House/LC_Laboratory.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH37_Laboratory : public LC_Laboratory {
    static constexpr Flag searchOffered{"HO_ENABLED"}, searchOver{"HO_DISABLED"};

    void onLCLogicOpened() override {
        if (after("DLG_CH37_D02@END") && once(searchOffered)) openErrand("HO_LABORATORY", "cr_ho_laboratory");
        if (after("HO_LABORATORY@TPL_4@COMPLETE") && once(searchOver)) closeErrand("HO_LABORATORY", "cr_ho_laboratory");
        continueStory();
    }

    void onIBItemAdded(Name item) override {
        LC_Laboratory::onIBItemAdded(item);
        if (item != "BANDAGES_NEW") return;
        closeErrand("HO_LABORATORY", "cr_ho_laboratory");
        continueStory();
    }
};

const SceneLogic<CH37_Laboratory> ch37Laboratory{"LABORATORY", {"CH37"}};
