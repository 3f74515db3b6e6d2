/*
 * Derives a type for the tunnel without changing RoomLogic's behaviour.
 */
#pragma once

#include "Classes/Sessions/Scripts/RoomLogic.h"

class LC_SecretTunnel : public RoomLogic {};
