#include "Classes/Locations/House/LC_ControlRoom.h"

#include "Classes/Sessions/Scripts/Room.h"

void LC_ControlRoom::onLocationOpened() {
    initCUTranquilizerContainer();
    updateScreens();
}

void LC_ControlRoom::initCUTranquilizerContainer() {
    const bool isShutAway = profile().getSceneMode("CONTROL_ROOM") == "CH29" && !wardrobeOpened;
    if (!isShutAway && once(containerOffered)) enable("cr_cu_tranquilizer_container");
}

void LC_ControlRoom::updateScreens() {
    if (before("CS_SYSTEM_GOES_BEEP@END")) return;
    for (const char* screen : {"screen1", "screen2", "screen3", "screen4", "screen8", "screen9", "clip_screen10"}) act(screen, "action");
}

const SceneLogic<LC_ControlRoom> controlRoomLocation{"CONTROL_ROOM", {"DEFAULT", "EXPLORATION"}};
