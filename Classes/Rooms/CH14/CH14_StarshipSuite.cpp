#include "Classes/Locations/House/LC_StarshipSuite.h"
#include "Classes/Sessions/Scripts/Room.h"

// Kat's peroxide is behind the sliding doors.
class CH14_StarshipSuite : public LC_StarshipSuite {
    static constexpr Flag searchOffered{"PEROXIDE_HO_INITED"};

    void onLCLogicOpened() override {
        if (after("BB_14_56@END") && once(searchOffered)) openErrand("HO_STARSHIP_SUITE", "cr_sliding_doors");
        continueStory();
    }

    void updateSceneDynamicState() override {
        if (between("PEROXIDE@TAKEN", "BB_14_03@END")) return showStoryBBT("BB_14_03");
    }

    void onIBItemAdded(Name item) override {
        LC_StarshipSuite::onIBItemAdded(item);
        if (item == "PEROXIDE") continueStory();
    }
};

const SceneLogic<CH14_StarshipSuite> ch14Starship{"STARSHIP", {"CH14"}}, ch14StarshipSuite{"STARSHIP_SUITE", {"CH14"}};
const SceneLogic<LC_StarshipSuite> starshipSuiteByOtherID{"STARSHIP_SUITE", {"DEFAULT"}};
