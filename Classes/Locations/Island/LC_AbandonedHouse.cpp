/*
 * Enables the way to the tunnel and the statuette's catcher according to story progress.
 */
#include "Classes/Locations/Island/LC_AbandonedHouse.h"

#include "Classes/Sessions/Scripts/Room.h"

void LC_AbandonedHouse::onLocationOpened() {
    setEnabled("cr_to_secret_tunnel", after("MG_HATCH_LOCK@END"));
    updateCUPatriotStatuetteCatcher();
}

void LC_AbandonedHouse::onCloseupClosed(Name closeup) {
    // The lantern may have been completed in this closeup, so the statuette is checked again
    // without waiting for another visit.
    if (closeup == "cu_electric_lantern") updateCUPatriotStatuetteCatcher();
}

void LC_AbandonedHouse::updateCUPatriotStatuetteCatcher() {
    setEnabled("cr_cu_patriot_statuette", after("ELECTRIC_LANTERN_COMPLETED") && canCollect("PATRIOT", "STATUETTE"));
}

const SceneLogic<LC_AbandonedHouse> abandonedHouseLocation{"ABANDONED_HOUSE", {"DEFAULT", "NIGHT", "EXPLORATION"}};
