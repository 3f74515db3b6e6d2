#pragma once

#include <string>

// One coming and going of the curtain; times in seconds. The text keeps its own time, from the end of the fade-in on.
struct sSceneCutainShowInfo {
    std::string curtainID;
    float fadeInTime = 0.5f, holdTime = 5, fadeOutTime = 1;
    std::string textID = {}; // of a label configuration
    float textDelay = 0, textFadeInTime = 0, textHoldTime = 4, textFadeOutTime = 1;
};

class SceneCurtainListener {
public:
    virtual ~SceneCurtainListener() = default;
    virtual void onSceneCurtainFadeInFinish(const std::string& curtainID) {}
    // The hold is over; the fade-out can still be delayed from here.
    virtual void onSceneCurtainFadeOutBegin(const std::string& curtainID) {}
    virtual void onSceneCurtainFadeOutFinish(const std::string& curtainID) {}
};
