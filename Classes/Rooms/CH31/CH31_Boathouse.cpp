#include "Classes/Locations/Island/LC_Boathouse.h"
#include "Classes/Sessions/Scripts/Room.h"

// Zivuz needs a length of fishing line.
class CH31_Boathouse : public LC_Boathouse {
    static constexpr Flag searchOffered{"SCENE_LOGIC_INITED"};

    void onLCLogicOpened() override {
        if (after("DLG_CH31_D02@END") && once(searchOffered)) openErrand("HO_BOATHOUSE", "cr_ho_boathouse");
        continueStory();
    }

    void updateSceneDynamicState() override {
        if (between("FISHLINE@TAKEN", "BB_31_02@END")) showStoryBBT("BB_31_02");
    }

    void onIBItemAdded(Name item) override {
        LC_Boathouse::onIBItemAdded(item);
        if (item != "FISHLINE") return;
        disable("cr_ho_boathouse");
        continueStory();
    }
};

const SceneLogic<CH31_Boathouse> ch31Boathouse{"BOATHOUSE", {"CH31"}};
