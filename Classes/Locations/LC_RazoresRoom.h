#pragma once

#include "Classes/Rooms/RoomLogic.h"

class LC_RazoresRoom : public RoomLogic {};
