#pragma once

#include "Classes/Achievements/AchievementsManagerListener.h"
#include "Classes/Achievements/HiddenAchievement.h"
#include "Classes/Achievements/ListedAchievement.h"
#include "Classes/Data/ById.h"
#include "Classes/Story/StoryLineListener.h"
#include "engine/core/ListenerList.h"

#include <list>
#include <string>
#include <vector>

// All achievements by id. An id that it doesn't know is ignored.
class AchievementsManager : private StoryLineListener {
public:
    static AchievementsManager& getInstance();

    void initWithAchievementsConfig(const std::string& path);
    void loadProgress();
    // Newer data may be another player's, whose story has yet to reveal what is hidden.
    void resetProgress(bool newData);

    // A listed achievement always counts one; a hidden one adds the steps.
    void achieve(const std::string& id, int steps = 0);
    // Starts the count of the stage in progress anew.
    void reset(const std::string& id);
    void setRevelationLocked(const std::string& id, bool locked);
    // The player takes the reward; it is paid later, or else when the progress is loaded the next time.
    void complete(const std::string& id);
    void accureReward(const std::string& id);
    void accureClaimedRewards();
    AchievementObject* getAchievementObject(const std::string& id);
    // In the order of the configuration.
    const std::vector<AchievementObject*>& getAllAchievements() const { return all_; }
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

    void onStoryPointReached(const std::string& point) override;
    void addToDirtyListIfNeeded(AchievementObject* achievement);
    void notifyStateChanged(const AchievementObject* achievement);

    engine::ListenerList<AchievementsManagerListener> listeners_;
    ById<HiddenAchievement> hidden_;
    ById<ListedAchievement> listed_;
    std::vector<AchievementObject*> all_;
    std::list<AchievementObject*> completedDirtyList_;
    bool loaded_ = false;
};
