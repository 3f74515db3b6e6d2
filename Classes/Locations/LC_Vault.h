#pragma once

#include "Classes/Rooms/RoomLogic.h"

class LC_Vault : public RoomLogic {};
