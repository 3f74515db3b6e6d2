// There is aspirin on the serving cart.

#include "Classes/Locations/House/LC_DinningHall.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH8_DinningHall : public LC_DinningHall {
    static constexpr Flag searchClosed{"HO_DISABLED"};

    void onLCLogicOpened() override {
        if (after("HO_DINING_HALL@TPL_2@COMPLETE") && once(searchClosed)) closeErrand("HO_DINING_HALL", "cr_ho");
        continueStory();
    }

    void updateSceneDynamicState() override {
        if (between("CS_RISING_DISTRUST@END", "BB_8_01@END")) return showStoryBBT("BB_8_01");
        if (between("ASPIRIN@TAKEN", "BB_8_10@END")) return showStoryBBT("BB_8_10");
    }

    void onIBItemAdded(Name item) override {
        LC_DinningHall::onIBItemAdded(item);
        if (item == "ASPIRIN") continueStory();
    }

    void onBlackBarFinish(Name text) override {
        if (text == "BB_8_01") openErrand("HO_DINING_HALL", "cr_ho");
    }
};

const SceneLogic<CH8_DinningHall> ch8DinningHall{"DINNING_HALL", {"CH8_NIGHT"}};
