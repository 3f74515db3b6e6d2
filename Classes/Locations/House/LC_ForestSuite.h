#pragma once

#include "Classes/Sessions/Scripts/RoomLogic.h"

// A raincoat on the sofa, until somebody climbs out in it.
class LC_ForestSuite : public RoomLogic {
protected:
    void onLocationOpened() override;
};
