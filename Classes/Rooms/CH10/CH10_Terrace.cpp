// The burning yacht is seen from here. A spare valve for the air tank lies among the odds and ends.

#include "Classes/Locations/Island/LC_Terrace.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH10_Terrace : public LC_Terrace {
    static constexpr Flag searchOffered{"CR_HO_SCUBA_VALVE_ENABLED"};

    void onLCLogicOpened() override {
        if (after("DLG_CH10_D11@END") && once(searchOffered)) openErrand("TERRACE_HO", "cr_ho_scuba_valve");
        updateSceneStaticState();
        continueStory();
    }

    void updateSceneStaticState() {
        const bool hasSunk = after("CS_SINKING_BOAT@END");
        // The game, when it is started again, opens this mode also before the explosion.
        setShown("fire_smoke", !hasSunk && after("CS_UNEXPECTED_INTERRUPTION@END"));
        setShown("boat_patch", hasSunk && before("FUEL_TANK@TAKEN"));
        if (hasSunk) setSlotShown("anim_sea", "ship", false);
        if (after("FUEL_TANK@TAKEN")) show("wreckage");
    }

    void updateSceneDynamicState() override {
        if (between("SCUBA_VALVE@TAKEN", "BB_10_04@END")) showStoryBBT("BB_10_04");
    }

    void onIBItemAdded(Name item) override {
        LC_Terrace::onIBItemAdded(item);
        if (item == "SCUBA_VALVE") continueStory();
    }
};

const SceneLogic<CH10_Terrace> ch10Terrace{"TERRACE", {"CH10"}};
