#pragma once

#include "Classes/Rooms/RoomLogic.h"

class LC_Safari : public RoomLogic {};
