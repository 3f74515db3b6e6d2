/*
 * Declares the greenhouse's hooks and its deed.
 */
#pragma once

#include "Classes/Sessions/Scripts/RoomLogic.h"

// The watering can.
class LC_Greenhouse : public RoomLogic {
protected:
    void onLocationOpened() override;
    void onStoryPointReached(Name point) override;

private:
    // The finish name must match the one onStoryPointReached() tests.
    static constexpr Deed watering{Mark::point("LEYKA_ACTION_START"), Mark::point("LEYKA_ACTION_FINISH")};
};
