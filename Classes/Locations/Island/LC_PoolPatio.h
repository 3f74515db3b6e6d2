#pragma once

#include "Classes/Sessions/Scripts/RoomLogic.h"

// The doors of two suites, and the gate to the courtyard.
class LC_PoolPatio : public RoomLogic {
protected:
    void onLocationOpened() override;
};
