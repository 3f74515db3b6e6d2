#pragma once

#include "Classes/Sessions/Scripts/RoomLogic.h"

// Whatever its beam falls on flickers with the tracks of the whole scene.
class LC_Lighthouse : public RoomLogic {
public:
    void onLightMapNodeCreated(Node* node) override;
};
