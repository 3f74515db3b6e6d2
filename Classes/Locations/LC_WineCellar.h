#pragma once

#include "Classes/Rooms/RoomLogic.h"

class LC_WineCellar : public RoomLogic {};
