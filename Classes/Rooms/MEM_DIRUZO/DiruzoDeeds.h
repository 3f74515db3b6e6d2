#pragma once

#include "Classes/Sessions/Scripts/ActSaved.h"

// What Diruzo has done in one room, and another room asks about.
namespace diruzo {

inline constexpr ActFlag dishRigged{"CU_SATELITE_DISH_COMPLETED"}, phoneTaken{"CU_DIRUZO_PHONE_COMPLETED"}, greenKeyTaken{"CU_DIRUZO_HANDBAG_COMPLETED"},
    securityUnlocked{"CU_SECURITY_ROOM_LOCK_COMPLETED"}, caseTaken{"CU_ELECTRONIC_CASE_COMPLETED"}, flashlightFetched{"CU_NIGHTSTAND_COMPLETED"};

// Also the story point for which the HUD shows its inventory bar.
inline constexpr ActFlag inventoryBarShown{"INVENTORY_BAR_UNLOCK"};

} // namespace diruzo
