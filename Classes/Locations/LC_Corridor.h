#pragma once

#include "Classes/Rooms/RoomLogic.h"

// The doors to Razore's room and the study.
class LC_Corridor : public RoomLogic {
protected:
    void onLocationOpened() override;
};
