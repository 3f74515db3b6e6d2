// A quarrel waits behind the parlor's door.

#include "Classes/Locations/House/LC_Foyer.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH15_Foyer : public LC_Foyer {
    static constexpr Flag quarrelSet{"CS_UNEXPECTED_ARGUMENT_INIT"};

    void onLCLogicOpened() override {
        if (after("DLG_CH15_D02@END") && once(quarrelSet)) addTransitionCS("PARLOR", "CH15", "CS_UNEXPECTED_ARGUMENT", OnTheWay::Optional);
        continueStory();
    }
};

const SceneLogic<CH15_Foyer> ch15Foyer{"FOYER", {"CH15"}};
