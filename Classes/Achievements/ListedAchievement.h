#pragma once

#include "Classes/Achievements/AchievementObject.h"

#include <vector>

// An achievement in stages, which the player sees from the start. Their steps are running totals.
class ListedAchievement : public AchievementObject {
public:
    explicit ListedAchievement(const std::string& id = {}) : AchievementObject(id) {}

    void addStage(const sStageInfo& stage) { stages_.push_back(stage); }
    const std::vector<sStageInfo>& getStages() const { return stages_; }
    // Of the stage fulfilled last: 1 bronze, 2 silver, 3 golden, 4 platinum; 0 where none has been due for a badge since the start.
    int getStageIconType() const { return stageIconType_; }

    void saveState() override;
    void loadState() override;
    void resetState() override;

    // Every call is one step.
    bool achieve(int) override;
    void reset() override;
    void updateVisualProgress() override;
    void flushProgress() override;
    bool isDirty() const override;
    bool awaitsAnnouncement() const override;
    bool awaitsClaim() const override;

    void complete() override;
    void claimReward() override;
    void accureReward() override;
    bool isRewardClaimedButNotAccured() const override;

private:
    BValue::Map getMetricParams(eAchievementState reached) const override;
    sStageInfo* findFirstStageIn(eAchievementState state);
    int numberOf(const sStageInfo& stage) const { return static_cast<int>(&stage - stages_.data()) + 1; }

    std::vector<sStageInfo> stages_;
    int stageIconType_ = 0;
};
