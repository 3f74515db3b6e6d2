#pragma once

#include "Classes/Rooms/RoomLogic.h"

// The doors to the club room and the garden.
class LC_DinningHall : public RoomLogic {
protected:
    void onLocationOpened() override;
};
