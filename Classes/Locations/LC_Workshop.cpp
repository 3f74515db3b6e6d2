#include "Classes/Locations/LC_Workshop.h"

#include "Classes/Rooms/Room.h"

void LC_Workshop::onLocationOpened() {
    if (before("CS_ONE_PUNCH@END")) disable("cr_cu_cufflink");
}

const SceneLogic<LC_Workshop> workshopLocation{"WORKSHOP", {"DEFAULT", "GLOOMY", "NIGHT", "EXPLORATION"}};
