// Four guests linger over dinner until the explosion.

#include "Classes/Locations/House/LC_DinningHall.h"
#include "Classes/Sessions/Scripts/Room.h"

// Seats the four diners at each opening until CS_UNEXPECTED_INTERRUPTION has ended, and sends them
// away at each leaving until then, so that nobody is left sitting here once the explosion is over.
class CH10_DinningHall : public LC_DinningHall {
    static constexpr const char* diners[]{"CHAR_FREDDIE", "CHAR_ADMIRAL", "CHAR_DIRUZO", "CHAR_RAZORE"};

    void onLCLogicOpened() override {
        if (before("CS_UNEXPECTED_INTERRUPTION@END"))
            for (const char* diner : diners) placeHere(diner);
        // Checked first, so red wins if both cloths have been used.
        if (after("RED_TABLECLOTH@USED")) show("red_tablecloth");
        else if (after("YELLOW_TABLECLOTH@USED")) show("beige_tablecloth");
        loop("CHAR_ADMIRAL", "idle_1");
    }

    void onLeaveCurrentScene(Name) override {
        if (after("CS_UNEXPECTED_INTERRUPTION@END")) return;
        for (const char* diner : diners) sendAway(diner);
    }
};

const SceneLogic<CH10_DinningHall> ch10DinningHall{"DINNING_HALL", {"CH10"}};
