// A file has been thrown off the boathouse, and lies by the wreck.

#include "Classes/Locations/Island/LC_Underwater.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH15_Underwater : public LC_Underwater {
    static constexpr Flag wreckOpened{"HO_UNDERWATER_UNLOCKED"};

    void onLCLogicOpened() override {
        if (after("CS_UNEXPECTED_ARGUMENT@END") && once(wreckOpened)) openErrand("HO_UNDERWATER", "cr_underwater_ho");
        continueStory();
    }

    void updateSceneDynamicState() override {
        if (!between("CLASSIFIED_FILE@TAKEN", "BB_15_08@END")) return;
        // Together: whoever surfaces while the text shows must meet the cutscene on the way.
        addTransitionCS("BOATHOUSE", "CH15", "CS_PROJ_RAVODAVU_NOTE", OnTheWay::Optional);
        showStoryBBT("BB_15_08");
    }

    void onIBItemAdded(Name item) override {
        LC_Underwater::onIBItemAdded(item);
        if (item == "CLASSIFIED_FILE") continueStory();
    }
};

const SceneLogic<CH15_Underwater> ch15Underwater{"UNDERWATER", {"CH15"}};
