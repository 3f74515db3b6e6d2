#pragma once

#include "Classes/Rooms/RoomLogic.h"

class LC_Seaplane : public RoomLogic {};
