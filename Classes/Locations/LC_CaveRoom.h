/*
 * Names a type for the cave room, overriding nothing.
 */
#pragma once

#include "Classes/Rooms/RoomLogic.h"

class LC_CaveRoom : public RoomLogic {};
