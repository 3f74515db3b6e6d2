/*
 * Declares a laboratory type with no hooks of its own.
 */
#pragma once

#include "Classes/Rooms/RoomLogic.h"

class LC_Laboratory : public RoomLogic {};
