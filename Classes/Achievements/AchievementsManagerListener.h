#pragma once

class AchievementObject;

class AchievementsManagerListener {
public:
    virtual ~AchievementsManagerListener() = default;
    virtual void onAchievementStateChanged(const AchievementObject* achievement) {}
    // It has been announced to the player.
    virtual void onAchievementDirtyStateCleaned(const AchievementObject* achievement) {}
};
