#include "Classes/Locations/Island/LC_Jungle.h"
#include "Classes/Sessions/Scripts/Room.h"

// Zivuz picks up Vovir's trail.
class CH36_Jungle : public LC_Jungle {
    static constexpr Flag zivuzPlaced{"LOGIC_INITED"}, zivuzGone{"LOGIC_ENDED"};

    void onLCLogicOpened() override {
        if (after("DLG_CH36_D02@END") && once(zivuzPlaced)) placeHere("CHAR_ZIVUZ");
        continueStory();
    }

    void updateSceneDynamicState() override {
        if (zivuzPlaced && before("DLG_CH36_D03@END")) runStoryDialog("DLG_CH36_D03");
    }

    void onQVCharSATouched(Name character, Name) override {
        if (character == "CHAR_ZIVUZ") runIdleDialog("DLG_CH36_IDLE_ZIVUZ_04_1");
    }

    void onLeaveCurrentScene(Name) override {
        if (after("DLG_CH36_D03@END") && once(zivuzGone)) removeCharFromCurrentScene("CHAR_ZIVUZ");
    }
};

const SceneLogic<CH36_Jungle> ch36Jungle{"JUNGLE", {"CH36"}};
