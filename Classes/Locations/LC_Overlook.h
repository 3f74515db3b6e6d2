#pragma once

#include "Classes/Rooms/RoomLogic.h"

class LC_Overlook : public RoomLogic {};
