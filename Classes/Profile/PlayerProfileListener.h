#pragma once

#include <string>

// Hears how the story's position changes, after it has.
class PlayerProfileListener {
public:
    virtual ~PlayerProfileListener() = default;

    virtual void onPlayerProfileGamePartSwitched(const std::string& gamePartID) {}
    virtual void onPlayerProfileSceneChangeUnlockState(const std::string& sceneID, bool unlocked) {}
    virtual void onPlayerProfileSceneChangeMode(const std::string& sceneID, const std::string& modeID) {}
};
