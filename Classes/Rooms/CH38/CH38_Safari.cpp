// A rope for the prisoner.

#include "Classes/Locations/House/LC_Safari.h"
#include "Classes/Rooms/CH38/Takedown.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH38_Safari : public LC_Safari {
    static constexpr Flag searchOffered{"SCENE_INIT"};

    void onLCLogicOpened() override {
        if (takedown::afterDialog("D04") && once(searchOffered)) openErrand("HO_SAFARI", "cr_ho_safari");
        else if (after("HO_SAFARI@TPL_4@COMPLETE") && isEnabled("cr_ho_safari")) closeErrand("HO_SAFARI", "cr_ho_safari");
        continueStory();
    }

    void updateSceneDynamicState() override {
        if (between("ROPE_NEW@TAKEN", "BB_38_09@END")) showStoryBBT("BB_38_09");
    }

    void onIBItemAdded(Name item) override {
        LC_Safari::onIBItemAdded(item);
        if (item == "ROPE_NEW") continueStory();
    }
};

const SceneLogic<CH38_Safari> ch38Safari{"SAFARI", {"CH38"}};
