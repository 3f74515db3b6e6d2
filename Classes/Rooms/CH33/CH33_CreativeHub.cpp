#include "Classes/Locations/House/LC_CreativeHub.h"
#include "Classes/Sessions/Scripts/Room.h"

// A second spy camera is hidden among the toys.
class CH33_CreativeHub : public LC_CreativeHub {
    static constexpr Flag searchOffered{"LOGIC_INITED"}, searchClosed{"LOGIC_ENDED"};

    void onLCLogicOpened() override {
        if (after("DLG_CH33_D07@END") && once(searchOffered)) openErrand("HO_CREATIVE_HUB", "cr_ho_creative_hub");
        else if (after("HO_CREATIVE_HUB@TPL_3@COMPLETE") && once(searchClosed)) closeErrand("HO_CREATIVE_HUB", "cr_ho_creative_hub");
        continueStory();
    }

    void updateSceneDynamicState() override {
        if (between("SECOND_SPY_CAM@TAKEN", "BB_33_01@END")) showStoryBBT("BB_33_01");
    }

    void onIBItemAdded(Name item) override {
        LC_CreativeHub::onIBItemAdded(item);
        if (item == "SECOND_SPY_CAM") continueStory();
    }
};

const SceneLogic<CH33_CreativeHub> ch33CreativeHub{"CREATIVE_HUB", {"CH33"}};
