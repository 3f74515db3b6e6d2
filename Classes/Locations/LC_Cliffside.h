#pragma once

#include "Classes/Rooms/RoomLogic.h"

// The starship's door.
class LC_Cliffside : public RoomLogic {
protected:
    void onLocationOpened() override;
};
