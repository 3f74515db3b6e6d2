#pragma once

#include "Classes/Rooms/RoomLogic.h"

class LC_StarshipSuite : public RoomLogic {};
