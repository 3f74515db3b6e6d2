#pragma once

#include "Classes/Sessions/Scripts/RoomLogic.h"

// The doors to the library and the master suite.
class LC_Study : public RoomLogic {
protected:
    void onLocationOpened() override;
};
