#include "Classes/Locations/Island/LC_Boathouse.h"
#include "Classes/Sessions/Scripts/Room.h"

// Radoz looks for a light in the boat, and night falls meanwhile.
class CH18_Boathouse : public LC_Boathouse {
    static constexpr Flag searchOffered{"INIT_A"};

    void onLCLogicOpened() override {
        if (after("DLG_CH18_08@END") && once(searchOffered)) openErrand("HO_BOATHOUSE", "cr_ho_boathouse");
        if (between("DLG_CH18_08@END", "HO_BOATHOUSE@TPL_1@COMPLETE")) enable("cr_ho_boathouse");
        continueStory();
    }

    void updateSceneDynamicState() override {
        if (between("LIGHT_STICK@TAKEN", "BB_18_11@END")) showStoryBBT("BB_18_11");
    }

    void onIBItemAdded(Name item) override {
        LC_Boathouse::onIBItemAdded(item);
        if (item != "LIGHT_STICK") return;
        closeErrand("HO_BOATHOUSE", "cr_ho_boathouse");
        showStoryBBT("BB_18_11");
    }
};

const SceneLogic<CH18_Boathouse> ch18Boathouse{"BOATHOUSE", {"CH18_DAY", "CH18_NIGHT"}};
