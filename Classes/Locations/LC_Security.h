#pragma once

#include "Classes/Rooms/RoomLogic.h"

class LC_Security : public RoomLogic {};
