#pragma once

#include "Classes/Sessions/Scripts/ScriptWords.h"
#include "Classes/Sessions/SessionServices.h"

// In the last act of Razore's memory night falls, and each room on her way to the study hands it on to the next.
inline void passNightOn(const std::string& nextScene) {
    PlayerProfile& profile = sessions::profile();
    if (ScriptWords::after("BB_M_03_18@END") && profile.getSceneMode(nextScene) != "MEM_RAZORE_N") profile.setSceneMode(nextScene, "MEM_RAZORE_N");
}
