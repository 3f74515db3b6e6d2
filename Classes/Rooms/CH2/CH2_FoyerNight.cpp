// At the dining hall's door Diruzo keeps the promise she made on the patio.

#include "Classes/Locations/House/LC_Foyer.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH2_FoyerNight : public LC_Foyer {
    static constexpr Flag comicSet{"DINNING_HALL_CS_INITED"};

    void onLCLogicOpened() override {
        const std::string cutscene = firstOf({{after("GET_PINK_BOOK@CHOICE"), "CS_DIRUZO_BOOK"}, {after("SEE_CAT_PHOTO@CHOICE"), "CS_DIRUZO_CAT"}});
        if (!cutscene.empty() && once(comicSet)) addTransitionCS("DINNING_HALL", "CH2", cutscene, OnTheWay::Optional);
    }
};

const SceneLogic<CH2_FoyerNight> ch2FoyerNight{"FOYER", {"CH2_NIGHT"}};
