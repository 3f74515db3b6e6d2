// Radoz creeps through the house, and keeps away from the pool while Diruzo is about.

#include "Classes/Locations/House/LC_Foyer.h"
#include "Classes/Rooms/CH38/Takedown.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH38_Foyer : public LC_Foyer {
    void onLCLogicOpened() override {
        setEnabled("cr_pool_blocker", after("CS_DIRUZO_PHONE_CALL@END") && !takedown::afterDialog("D04"));
        continueStory();
    }

    void updateSceneDynamicState() override {
        if (between("CS_FRESH_AIR@END", "BB_38_22@END")) return showStoryBBT("BB_38_22");
        if (between("CS_DIRUZO_PHONE_CALL@END", "BB_38_04@END")) return showStoryBBT("BB_38_04");
    }
};

const SceneLogic<CH38_Foyer> ch38Foyer{"FOYER", {"CH38"}};
