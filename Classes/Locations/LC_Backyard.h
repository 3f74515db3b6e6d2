#pragma once

#include "Classes/Rooms/RoomLogic.h"

// The greenhouse's doors.
class LC_Backyard : public RoomLogic {
protected:
    void onLocationOpened() override;
};
