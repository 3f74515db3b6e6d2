/*
 * Leaves the library's behaviour entirely to the RoomLogic base.
 */
#pragma once

#include "Classes/Rooms/RoomLogic.h"

class LC_Library : public RoomLogic {};
