#include "Classes/Locations/House/LC_CastleSuite.h"
#include "Classes/Sessions/Scripts/Room.h"

// The Admiral's smelling salts are by his fireplace.
class CH14_CastleSuite : public LC_CastleSuite {
    static constexpr Flag searchOffered{"HO_ENABLED"};

    void onLCLogicOpened() override {
        if (after("DLG_CH14_D06@END") && once(searchOffered)) openErrand("HO_CASTLE_SUITE", "cr_castle_suite_ho");
    }

    void onIBItemAdded(Name item) override {
        LC_CastleSuite::onIBItemAdded(item);
        if (item != "SMELLING_SALT") return;
        disable("cr_castle_suite_ho");
        showStoryBBT("BB_14_43");
    }
};

const SceneLogic<CH14_CastleSuite> ch14CastleSuite{"CASTLE_SUITE", {"CH14"}};
