#pragma once

#include "Classes/Sessions/Scripts/RoomLogic.h"

// The doors to the club room and the garden.
class LC_DinningHall : public RoomLogic {
protected:
    void onLocationOpened() override;
};
