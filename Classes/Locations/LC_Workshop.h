#pragma once

#include "Classes/Rooms/RoomLogic.h"

// A cufflink, which lies here only after the fight.
class LC_Workshop : public RoomLogic {
protected:
    void onLocationOpened() override;
};
