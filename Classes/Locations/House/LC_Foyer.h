#pragma once

#include "Classes/Sessions/Scripts/RoomLogic.h"

// The fish in its tank, and the cabinet of the fire extinguisher.
class LC_Foyer : public RoomLogic {
public:
    // It falls shut when the player leaves the foyer.
    static constexpr Flag cabinetOpen{.name = "FIRE_EXT_DOOR_OPENED", .tag = "GLOBAL"};

    void updateExtinguisherState();

protected:
    void onLocationOpened() override;
    void onCatcherClickUp(Name catcher) override;
    void onLeaveCurrentScene(Name nextScene) override;

private:
    static constexpr Deed teasingFish{Mark::point("OBIE_FISH_ACTION_START"), Mark::point("OBIE_FISH_ACTION_FINISH")};

    bool fishBusy_ = false;
};
