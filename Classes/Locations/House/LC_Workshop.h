#pragma once

#include "Classes/Sessions/Scripts/RoomLogic.h"

// A cufflink, which lies here only after the fight.
class LC_Workshop : public RoomLogic {
protected:
    void onLocationOpened() override;
};
