// Vovir has lost her key among the racks.

#include "Classes/Locations/House/LC_WineCellar.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH17_WineCellar : public LC_WineCellar {
    static constexpr Flag racksOpened{"HO_UNLOCKED"};

    void onLCLogicOpened() override {
        if (after("DLG_CH17_D05@END") && once(racksOpened)) openErrand("HO_WINE_CELLAR", "cr_ho_wine_cellar");
        continueStory();
    }

    void onIBItemAdded(Name item) override {
        LC_WineCellar::onIBItemAdded(item);
        if (item == "FOREST_SUITE_KEY") showStoryBBT("BB_17_08");
    }
};

const SceneLogic<CH17_WineCellar> ch17WineCellar{"WINE_CELLAR", {"CH17"}};
