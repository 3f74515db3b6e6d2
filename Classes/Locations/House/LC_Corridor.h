#pragma once

#include "Classes/Sessions/Scripts/RoomLogic.h"

// The doors to Razore's room and the study.
class LC_Corridor : public RoomLogic {
protected:
    void onLocationOpened() override;
};
