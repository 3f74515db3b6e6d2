#pragma once

#include "Classes/Sessions/Scripts/RoomLogic.h"

// The wardrobe, which stays as it was left, and the peacock in it.
class LC_AquariumRoom : public RoomLogic {
protected:
    void onLocationOpened() override;
    void onCatcherClickUp(Name catcher) override;

    enum class eWardrobeState { Closed, Opening, Open, Closing };
    void switchWardrobeState(eWardrobeState state);

    // Closed or open: while it moves, what it will be.
    static constexpr Saved<eWardrobeState> wardrobe{.name = "AQUA_ROOM_DOOR_STATE", .tag = "GLOBAL"};
};
