/*
 * Lets the kitchen run on RoomLogic's own behaviour alone.
 */
#pragma once

#include "Classes/Rooms/RoomLogic.h"

class LC_Kitchen : public RoomLogic {};
