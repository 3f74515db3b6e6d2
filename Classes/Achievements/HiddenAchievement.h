#pragma once

#include "Classes/Achievements/AchievementObject.h"
#include "Classes/Story/Goal.h"

enum eHiddenAchievementSubtype { HAS_NONE, HAS_LOCATION, HAS_MINIGAME, HAS_CHOICE, HAS_MEMORY };

// An achievement that stays a secret until the story reveals it, or it is achieved: by steps, or by a condition of the story.
class HiddenAchievement : public AchievementObject {
public:
    // With 0 steps the first report fulfils it.
    explicit HiddenAchievement(const std::string& id = {}, eHiddenAchievementSubtype subtype = HAS_NONE, int energyReward = 0, int maxSteps = 0);

    void setUIInfo(const sAchievementUIInfo& info) { stage_.ui = info; }
    const sAchievementUIInfo& getUIInfo() const { return stage_.ui; }
    eHiddenAchievementSubtype getHiddenSubtype() const { return subtype_; }
    eAchievementState getVisibleState() const { return stage_.visible.state; }
    eAchievementState getActualState() const { return stage_.actual.state; }
    int64_t getLastStateChangeTS() const { return stage_.visible.timestamp; }
    int getReward() const { return stage_.energyReward; }
    int getAchievedSteps() const { return achievedSteps_; }
    int getMaxSteps() const { return stage_.steps; }

    // --- Conditions. A point concerns one where it occurs in its text; the empty point concerns all.
    void setStoryLineCondition(const std::string& expression) { condition_.setupCheckedExpression(expression); }
    bool isStoryLineDependent() const { return !condition_.getGoalExpression().empty(); }
    bool isStoryLineDependentOf(const std::string& point) const { return condition_.getGoalExpression().find(point) != std::string::npos; }
    bool isConditionFulfilled() const;

    // It is first looked at when the progress is loaded.
    void setRevealCondition(const std::string& expression) { revealCondition_.setupCheckedExpression(expression); }
    // True where this reveals it.
    bool checkRevealCondition(const std::string& point = {});
    bool isRevealed() const { return revealed_ && !revelationLocked_; }
    void hideAgain() { revealed_ = false; }
    void setRevelationLocked(bool locked);

    void saveState() override;
    void loadState() override;
    void resetState() override;

    bool achieve(int steps) override;
    void reset() override {}
    void updateVisualProgress() override { stage_.visible = stage_.actual; }
    void flushProgress() override;
    bool isDirty() const override { return stage_.dirty; }
    bool awaitsAnnouncement() const override { return stage_.awaitsAnnouncement(); }
    bool awaitsClaim() const override { return getVisibleState() == ACH_FULFILLED; }

    void complete() override;
    void claimReward() override;
    void accureReward() override { pay(stage_, getID()); }
    bool isRewardClaimedButNotAccured() const override { return stage_.isOwed(); }

private:
    BValue::Map getMetricParams(eAchievementState) const override;

    eHiddenAchievementSubtype subtype_;
    sStageInfo stage_;
    int achievedSteps_ = 0;
    Goal condition_, revealCondition_;
    bool revealed_ = false, revelationLocked_ = false; // never saved
};
