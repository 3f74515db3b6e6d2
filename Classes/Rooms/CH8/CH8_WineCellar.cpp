// Freddie's Silvaner is somewhere on the racks.

#include "Classes/Locations/House/LC_WineCellar.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH8_WineCellar : public LC_WineCellar {
    static constexpr Flag searchClosed{"HO_SHELVES_DISABLED"};

    void onLCLogicOpened() override {
        if (after("HO_WINE_CELLAR@TPL_1@COMPLETE") && once(searchClosed)) closeErrand("HO_WINE_CELLAR", "cr_ho_wine_cellar");
        continueStory();
    }

    void updateSceneDynamicState() override {
        if ((after("EASY@CHOICE") || after("DLG_CH8_D06@END")) && before("BB_8_11@END")) return showStoryBBT("BB_8_11");
        if (between("SILVANER_WINE@TAKEN", "BB_8_04@END")) return showStoryBBT("BB_8_04");
    }

    void onIBItemAdded(Name item) override {
        LC_WineCellar::onIBItemAdded(item);
        if (item == "SILVANER_WINE") continueStory();
    }

    void onBlackBarFinish(Name text) override {
        if (text != "BB_8_11") return;
        profile().setSceneMode("HO_WINE_CELLAR", "TPL_1");
        openErrand("HO_WINE_CELLAR", "cr_ho_wine_cellar");
    }
};

const SceneLogic<CH8_WineCellar> ch8WineCellar{"WINE_CELLAR", {"CH8"}};
