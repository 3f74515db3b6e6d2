#pragma once

#include "Classes/Sessions/Scripts/RoomLogic.h"

// The orange tree, the telescope, and a boat out at sea.
class LC_Terrace : public RoomLogic {
protected:
    void onLocationOpened() override;
    void onCatcherClickUp(Name catcher) override;
    void onStoryPointReached(Name point) override;

private:
    static constexpr Deed stargazing{Mark::point("TELESCOPE_ACTION_START"), Mark::point("TELESCOPE_ACTION_FINISH")};
};
