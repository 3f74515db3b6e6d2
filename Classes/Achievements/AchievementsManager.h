#pragma once

#include "Classes/Achievements/AchievementsManagerListener.h"
#include "engine/core/ListenerList.h"

#include <list>
#include <string>

// All achievements by id. An id that it doesn't know is ignored.
class AchievementsManager {
public:
    static AchievementsManager& getInstance();

    void initWithAchievementsConfig(const std::string& path);
    void loadProgress();
    void resetProgress();

    // A listed achievement always counts one; a hidden one adds the steps.
    void achieve(const std::string& id, int steps = 0);
    // Starts the count of the stage in progress anew.
    void reset(const std::string& id);
    void setRevelationLocked(const std::string& id, bool locked);
    void accureClaimedRewards();
    AchievementObject* getAchievementObject(const std::string& id);
    // Whether a reward waits to be claimed.
    bool areThereFulfilledAchievements() const;

    // Those that are fulfilled and not announced yet, the oldest first.
    bool hasCompletedDirtyAchievements() const { return !completedDirtyList_.empty(); }
    const std::list<AchievementObject*>& getCompletedDirtyList() const { return completedDirtyList_; }
    // Drops the announced ones.
    void updateDirtyList();

    void addListener(AchievementsManagerListener* listener) { listeners_.add(listener); }
    void delListener(AchievementsManagerListener* listener) { listeners_.remove(listener); }

private:
    AchievementsManager() = default;

    engine::ListenerList<AchievementsManagerListener> listeners_;
    std::list<AchievementObject*> completedDirtyList_;
};
