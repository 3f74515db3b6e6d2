// The matches, or the toothpicks, are on the shelf of curios.

#include "Classes/Locations/House/LC_Foyer.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH6_Foyer : public LC_Foyer {
    static constexpr Flag shelfOpen{"HO_ENABLED"};

    void onLCLogicOpened() override {
        const bool found = after("FOYER_SHELF_HO@TPL_2@COMPLETE") || after("FOYER_SHELF_HO@TPL_3@COMPLETE");
        if (after("DLG_CH6_D15@END") && !found && once(shelfOpen)) {
            openErrand("FOYER_SHELF_HO", "cr_ho_shelf");
            const std::string search = firstOf({{after("MATCHES@CHOICE"), "TPL_2"}, {after("TOOTHPICKS@CHOICE"), "TPL_3"}});
            if (!search.empty()) profile().setSceneMode("FOYER_SHELF_HO", search);
        }
        if (found && shelfOpen) {
            shelfOpen.set(false);
            closeErrand("FOYER_SHELF_HO", "cr_ho_shelf");
        }
        continueStory();
    }
};

const SceneLogic<CH6_Foyer> ch6Foyer{"FOYER", {"CH6"}};
