/*
 * Derives the hallway from RoomLogic and adds no state.
 */
#pragma once

#include "Classes/Rooms/RoomLogic.h"

class LC_Hallway : public RoomLogic {};
