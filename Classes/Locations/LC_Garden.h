/*
 * Declares the garden as a RoomLogic without additions.
 */
#pragma once

#include "Classes/Rooms/RoomLogic.h"

class LC_Garden : public RoomLogic {};
