#pragma once

#include "Classes/Rooms/RoomLogic.h"

// The doors to the library and the master suite.
class LC_Study : public RoomLogic {
protected:
    void onLocationOpened() override;
};
