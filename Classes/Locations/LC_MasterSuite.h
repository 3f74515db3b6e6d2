#pragma once

#include "Classes/Rooms/RoomLogic.h"

class LC_MasterSuite : public RoomLogic {};
