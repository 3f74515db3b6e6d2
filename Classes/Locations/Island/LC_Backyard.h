/*
 * Declares the hook through which the backyard registers its doors.
 */
#pragma once

#include "Classes/Sessions/Scripts/RoomLogic.h"

// The greenhouse's doors.
class LC_Backyard : public RoomLogic {
protected:
    void onLocationOpened() override;
};
