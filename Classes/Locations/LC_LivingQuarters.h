#pragma once

#include "Classes/Rooms/RoomLogic.h"

class LC_LivingQuarters : public RoomLogic {};
