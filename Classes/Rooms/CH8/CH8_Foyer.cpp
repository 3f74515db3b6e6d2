// The way to the dining hall, where the guests are eyeing one another.

#include "Classes/Locations/House/LC_Foyer.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH8_Foyer : public LC_Foyer {
    static constexpr Flag comicSet{"CS_RISING_DISTRUST_INIT"};

    void onLCLogicOpened() override {
        if (after("DLG_CH8_D01@END") && once(comicSet)) addTransitionCS("DINNING_HALL", "CH8_NIGHT", "CS_RISING_DISTRUST", OnTheWay::Optional);
    }
};

const SceneLogic<CH8_Foyer> ch8Foyer{"FOYER", {"CH8"}};
