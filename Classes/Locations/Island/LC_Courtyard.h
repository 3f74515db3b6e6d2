#pragma once

#include "Classes/Sessions/Scripts/RoomLogic.h"

// The doors of the castle suite and the cave room. Chapter 8 begins at the first.
class LC_Courtyard : public RoomLogic {
protected:
    void onLocationOpened() override;
    void onBeforeTeleportToScene(std::string& scene, std::string& mode) override;

    static constexpr Flag admiralDownSet{"CS_ADMIRAL_DOWN_INITED"};
};
