// Somewhere in the fridge is a protein bar that Bird hasn't counted.

#include "Classes/Locations/House/LC_Fridge.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH23_Fridge : public LC_Fridge {
    void onLCLogicOpened() override {
        if (after("HO_FRIDGE@TPL_3@COMPLETE")) closeErrand("HO_FRIDGE", "cr_fridge_ho");
        else if (after("DLG_CH23_07@END")) openErrand("HO_FRIDGE", "cr_fridge_ho");
        continueStory();
    }

    void updateSceneDynamicState() override {
        if (between("PROTEIN_BAR@TAKEN", "BB_23_06@END")) showStoryBBT("BB_23_06");
    }

    void onIBItemAdded(Name item) override {
        LC_Fridge::onIBItemAdded(item);
        if (item == "PROTEIN_BAR") continueStory();
    }
};

const SceneLogic<CH23_Fridge> ch23Fridge{"FRIDGE", {"CH23"}};
