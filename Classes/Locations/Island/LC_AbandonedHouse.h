#pragma once

#include "Classes/Sessions/Scripts/RoomLogic.h"

// The hatch to the tunnel, and a statuette that shows only by the lantern's light.
class LC_AbandonedHouse : public RoomLogic {
protected:
    void onLocationOpened() override;
    void onCloseupClosed(Name closeup) override;

    void updateCUPatriotStatuetteCatcher();
};
