/*
 * Gives the beach a type that inherits all its behaviour.
 */
#pragma once

#include "Classes/Rooms/RoomLogic.h"

class LC_Beach : public RoomLogic {};
