// Radoz searches the wreck, and brings up its fuel tank.

#include "Classes/Locations/Island/LC_Underwater.h"
#include "Classes/Sessions/Scripts/Room.h"
#include "Classes/Settings/RateUsManager.h"

// Leads from the arrival text through the search of the wreck to the fuel tank. BB_10_05 must end
// before the search is opened, and taking FUEL_TANK brings BB_10_06.
class CH10_Underwater : public LC_Underwater {
    static constexpr Flag wreckSearched{"CR_UNDERWATER_HO_DISABLED"};

    void onLCLogicOpened() override {
        if (after("DLG_CH10_D12@END")) reportOnce("UNDERWATER_FIRST_ENTER");
        // The search is closed at the first opening of the room after its completion, a single
        // time.
        if (after("HO_UNDERWATER@TPL_1@COMPLETE") && once(wreckSearched)) disable("cr_underwater_ho");
        continueStory();
    }

    void updateSceneDynamicState() override {
        if (between("DLG_CH10_D12@END", "BB_10_05@END")) return showStoryBBT("BB_10_05");
        if (between("FUEL_TANK@TAKEN", "BB_10_06@END")) return showStoryBBT("BB_10_06");
    }

    void onIBItemAdded(Name item) override {
        LC_Underwater::onIBItemAdded(item);
        if (item != "FUEL_TANK") return;
        RateUsManager::getInstance().openRateUs();
        // Needed for BB_10_06, which falls due with the tank.
        continueStory();
    }

    void onBlackBarFinish(Name text) override {
        if (text != "BB_10_05") return;
        openErrand("HO_UNDERWATER", "cr_underwater_ho");
        continueStory();
    }
};

const SceneLogic<CH10_Underwater> ch10Underwater{"UNDERWATER", {"CH10"}};
