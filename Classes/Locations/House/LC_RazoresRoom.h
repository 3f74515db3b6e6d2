/*
 * Gives this room its own type, with RoomLogic's behaviour unchanged.
 */
#pragma once

#include "Classes/Sessions/Scripts/RoomLogic.h"

class LC_RazoresRoom : public RoomLogic {};
