/*
 * Disables the cufflink's catcher on opening for as long as CS_ONE_PUNCH hasn't ended.
 */
#include "Classes/Locations/House/LC_Workshop.h"

#include "Classes/Sessions/Scripts/Room.h"

void LC_Workshop::onLocationOpened() {
    if (before("CS_ONE_PUNCH@END")) disable("cr_cu_cufflink");
}

const SceneLogic<LC_Workshop> workshopLocation{"WORKSHOP", {"DEFAULT", "GLOOMY", "NIGHT", "EXPLORATION"}};
