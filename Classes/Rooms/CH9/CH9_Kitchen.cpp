// Bird cooks for the dinner party.

#include "Classes/Locations/House/LC_Kitchen.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH9_Kitchen : public LC_Kitchen {
    static constexpr Flag birdPlaced{"STATE_INITED"}, birdGone{"BIRD_CAME_OUT"};

    void onLCLogicOpened() override {
        if (after("DLG_CH9_D04@END") && once(birdPlaced)) placeHere("CHAR_BIRD");
        if ((after("CS_DINNER_PARTY_RED@END") || after("CS_DINNER_PARTY_YELLOW@END")) && once(birdGone)) dismiss("CHAR_BIRD", "State1");
        if (!isHere("CHAR_BIRD", "State1")) return;
        loop("CHAR_BIRD", "idle_1");
        playSound("BIRD_PREP_FOOD");
    }

    void onQVCharSATouched(Name character, Name) override {
        if (character == "CHAR_BIRD") runIdleDialog("DLG_CH9_IDLE_BIRD_01");
    }

    void onSpineAnimTrackComplete(Name node, Name track) override {
        if (node == "c_bird_s1" && track == "idle_1") playSound("BIRD_PREP_FOOD");
    }
};

const SceneLogic<CH9_Kitchen> ch9Kitchen{"KITCHEN", {"CH9"}};
