/*
 * Adds nothing to RoomLogic but a type for this room.
 */
#pragma once

#include "Classes/Sessions/Scripts/RoomLogic.h"

class LC_Fridge : public RoomLogic {};
