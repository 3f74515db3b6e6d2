/*
 * Leaves the castle suite with just what RoomLogic provides.
 */
#pragma once

#include "Classes/Rooms/RoomLogic.h"

class LC_CastleSuite : public RoomLogic {};
