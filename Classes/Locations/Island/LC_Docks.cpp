/*
 * Reports a story point when the docks have finished appearing after CS_FRESH_AIR, but not during
 * memories.
 */
#include "Classes/Locations/Island/LC_Docks.h"

#include "Classes/Memories/MemoriesManager.h"
#include "Classes/Sessions/Scripts/Room.h"

void LC_Docks::onAnimateSceneAppearanceEnded() {
    // The base handler runs whether or not the point is reported.
    RoomLogic::onAnimateSceneAppearanceEnded();
    if (!MemoriesManager::getInstance().isCurrentlyInMemories() && after("CS_FRESH_AIR@END")) reportOnce("CH38_DOCKS_AFTER_CS");
}

const SceneLogic<LC_Docks> docksLocation{"DOCKS", {"DEFAULT", "NIGHT", "STORM_DAY", "STORM_NIGHT", "EXPLORATION"}};
