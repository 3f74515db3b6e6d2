#include "Classes/Locations/House/LC_Foyer.h"
#include "Classes/Sessions/Scripts/Room.h"

// There is a cane on the shelf, with whatever Radoz left there last time.
class CH20_Foyer : public LC_Foyer {
    static constexpr Flag searchOffered{"HO_UNLOCKED"};

    void onLCLogicOpened() override {
        if (after("DLG_CH20_06@END") && once(searchOffered)) offerSearch();
        continueStory();
    }

    void offerSearch() {
        openErrand("FOYER_SHELF_HO", "cr_ho_shelf");
        const std::string mode = firstOf({{after("TOOTHPICKS@CHOICE"), "TPL_5"}, {after("MATCHES@CHOICE"), "TPL_4"}});
        if (!mode.empty()) profile().setSceneMode("FOYER_SHELF_HO", mode);
    }

    void updateSceneDynamicState() override {
        if (between("CANE@TAKEN", "BB_20_09@END")) showStoryBBT("BB_20_09");
    }

    void onIBItemAdded(Name item) override {
        LC_Foyer::onIBItemAdded(item);
        continueStory();
    }
};

const SceneLogic<CH20_Foyer> ch20Foyer{"FOYER", {"CH20"}};
