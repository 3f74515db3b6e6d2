/*
 * Derives the boathouse from RoomLogic with no members of its own.
 */
#pragma once

#include "Classes/Rooms/RoomLogic.h"

class LC_Boathouse : public RoomLogic {};
