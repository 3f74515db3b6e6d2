#pragma once

// All that the source of a room or a location includes, beside its location's header. Not for headers.

#include "Classes/Inventory/InventorySystem.h"
#include "Classes/Nodes/QVSceneTeleport.h"
#include "Classes/Sessions/Scripts/RoomLogic.h"
#include "Classes/Sessions/Scripts/SceneLogic.h"
#include "Classes/Sessions/SessionServices.h"
#include "corvel/nodes/BSpineAnimation.h"
#include "engine/actions/Changes.h"

using sessions::hud;
using sessions::profile;
inline InventorySystem& inventory() { return InventorySystem::getInstance(); }
