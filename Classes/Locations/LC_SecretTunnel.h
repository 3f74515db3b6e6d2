#pragma once

#include "Classes/Rooms/RoomLogic.h"

class LC_SecretTunnel : public RoomLogic {};
