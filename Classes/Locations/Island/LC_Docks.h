#pragma once

#include "Classes/Sessions/Scripts/RoomLogic.h"

// Tells the story when the player has come up for fresh air.
class LC_Docks : public RoomLogic {
public:
    void onAnimateSceneAppearanceEnded() override;
};
