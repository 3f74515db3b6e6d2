/*
 * Declares the hook through which the cliffside registers its door.
 */
#pragma once

#include "Classes/Sessions/Scripts/RoomLogic.h"

// The starship's door.
class LC_Cliffside : public RoomLogic {
protected:
    void onLocationOpened() override;
};
