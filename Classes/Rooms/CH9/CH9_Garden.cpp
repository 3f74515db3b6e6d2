// If the table was laid before the visit to Q, dinner begins as Radoz comes back.

#include "Classes/Locations/Island/LC_Garden.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH9_Garden : public LC_Garden {
    static constexpr Flag dinnerSet{"CS_DINNER_PARTY_INITED"};

    void onLCLogicOpened() override {
        if (before("RAZORE_FIRST@CHOICE") || before("CAMERA@BACKYARD_CLOTH@END")) return;
        const std::string dinner = firstOf({{after("RED_TABLECLOTH@USED"), "CS_DINNER_PARTY_RED"}, {after("YELLOW_TABLECLOTH@USED"), "CS_DINNER_PARTY_YELLOW"}});
        if (!dinner.empty() && once(dinnerSet)) addTransitionCS("DINNING_HALL", "CH9", dinner, OnTheWay::Optional);
    }
};

const SceneLogic<CH9_Garden> ch9Garden{"GARDEN", {"CH9"}};
