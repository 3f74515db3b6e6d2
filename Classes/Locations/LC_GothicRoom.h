/*
 * Gives the gothic room a type that overrides nothing.
 */
#pragma once

#include "Classes/Rooms/RoomLogic.h"

class LC_GothicRoom : public RoomLogic {};
