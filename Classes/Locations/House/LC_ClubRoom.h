#pragma once

#include "Classes/Sessions/Scripts/RoomLogic.h"

// The billiard table, good for one shot.
class LC_ClubRoom : public RoomLogic {
protected:
    void onLocationOpened() override;
    void onCatcherClickUp(Name catcher) override;

    void updateBilliardState();

private:
    static constexpr Flag billiardsOffered{"CATCHER_B_ENABLE"};
    static constexpr Deed playingBilliards{Mark::point("BILLIARD_ACTION_START"), Mark::point("BILLIARD_ACTION_FINISH")};
};
