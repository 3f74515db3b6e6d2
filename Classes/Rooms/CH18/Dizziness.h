#pragma once

#include "Classes/Sessions/Scripts/RoomLogic.h"

// The view swims for a while, in which nothing can be touched. False, and nothing follows, in a scene that isn't made for it.
bool headDizziness(RoomLogic& room, std::function<void()> sequel, RoomLogic::Name skin = "CH18");

// The arrows and names of those exits.
void setTeleportArrowEnabled(RoomLogic& room, RoomLogic::Names exits, bool enabled);
