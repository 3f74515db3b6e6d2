#pragma once

#include "Classes/Sessions/Scripts/RoomLogic.h"

// A golden statuette, which must be brought out before it can be collected.
class LC_Cavern : public RoomLogic {
protected:
    void onLocationOpened() override;
    void onCatcherClickUp(Name catcher) override;

    void updateSceneStaticState();
};
