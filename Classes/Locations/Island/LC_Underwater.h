#pragma once

#include "Classes/Sessions/Scripts/RoomLogic.h"

// Seen through a diving mask, and without the phone.
class LC_Underwater : public RoomLogic {
protected:
    void onLocationOpened() override;
    void onStoryPointReached(Name point) override;
    void onLeaveCurrentScene(Name nextScene) override;

private:
    static constexpr Deed meetingScaryFish{Mark::point("SCARY_FISH_ACTION_START"), Mark::point("SCARY_FISH_ACTION_FINISH")};

    void putMaskOn();
};
