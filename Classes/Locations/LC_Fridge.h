/*
 * Takes its whole behaviour from RoomLogic, with no overrides.
 */
#pragma once

#include "Classes/Rooms/RoomLogic.h"

class LC_Fridge : public RoomLogic {};
