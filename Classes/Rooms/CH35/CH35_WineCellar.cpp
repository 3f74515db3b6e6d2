/*
 * Opens and closes the cellar's errand by story points and shows one text after the tablets are
 * taken.
 */
#include "Classes/Locations/House/LC_WineCellar.h"
#include "Classes/Sessions/Scripts/Room.h"

// The cure for too much wine is kept with the wine.
class CH35_WineCellar : public LC_WineCellar {
    void onLCLogicOpened() override {
        // Completion is tested first, because the dialog's point still holds then and would open
        // the errand again.
        if (after("HO_WINE_CELLAR@TPL_4@COMPLETE")) closeErrand("HO_WINE_CELLAR", "cr_ho_wine_cellar");
        else if (after("DLG_CH35_D12@END")) openErrand("HO_WINE_CELLAR", "cr_ho_wine_cellar");
        continueStory();
    }

    void updateSceneDynamicState() override {
        if (between("ELECTROLYTE_TABLETS@TAKEN", "BB_35_07@END")) showStoryBBT("BB_35_07");
    }

    void onIBItemAdded(Name item) override {
        LC_WineCellar::onIBItemAdded(item);
        continueStory();
    }
};

const SceneLogic<CH35_WineCellar> ch35WineCellar{"WINE_CELLAR", {"CH35"}};
