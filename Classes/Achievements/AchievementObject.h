#pragma once

#include "corvel/value/BValue.h"

#include <cstdint>
#include <string>

// Numbered as saves know them. A fulfilled one waits for its reward to be claimed.
enum eAchievementState : int { ACH_IN_PROGRESS, ACH_FULFILLED, ACH_COMPLETED };

struct sAchievementUIInfo {
    std::string headerStrID, descriptionStrID, icon;
};

struct sStageProgress {
    eAchievementState state = ACH_IN_PROGRESS;
    int progress = 0;      // of a listed achievement only
    int64_t timestamp = 0; // the server's seconds
};

// One reward, and the way to it. A listed achievement has several, a hidden one is one.
struct sStageInfo {
    int energyReward = 0, steps = 0;
    bool dirty = false; // fulfilled, and not announced yet
    bool claimed = false, accrued = false;
    sStageProgress actual, visible;
    sAchievementUIInfo ui;

    void moveTo(eAchievementState state);
    void flush() { dirty = false, visible = actual; }
    void forgetProgress() { dirty = claimed = accrued = false, actual = visible = {}; }
    bool isOwed() const { return claimed && !accrued; }
    bool awaitsAnnouncement() const { return dirty && actual.state == ACH_FULFILLED; }
};

// Something that the player can achieve. What the player is shown lags behind the truth until it has been announced.
// Each change is saved at once, but for resetState and updateVisualProgress.
class AchievementObject {
public:
    virtual ~AchievementObject() = default;

    const std::string& getID() const { return id_; }
    void setID(const std::string& id) { id_ = id; }

    virtual void saveState() = 0;
    virtual void loadState() = 0;
    virtual void resetState() = 0;

    // True where this fulfils it, or one of its stages.
    virtual bool achieve(int steps) = 0;
    // Starts the count of what is in progress anew.
    virtual void reset() = 0;
    virtual void updateVisualProgress() = 0;
    // What was fulfilled has been announced.
    virtual void flushProgress() = 0;
    virtual bool isDirty() const = 0;
    virtual bool awaitsAnnouncement() const = 0;
    virtual bool awaitsClaim() const = 0;

    // The window completes and claims together; the energy is paid when it has flown to its counter.
    virtual void complete() = 0;
    virtual void claimReward() = 0;
    virtual void accureReward() = 0;
    virtual bool isRewardClaimedButNotAccured() const = 0;

    void formCompleteMetric() const;
    void formRewardMetric(int amount) const;

protected:
    explicit AchievementObject(std::string id) : id_(std::move(id)) {}

    // Its id and its type, for the report that it has come to this state.
    virtual BValue::Map getMetricParams(eAchievementState reached) const = 0;

    void pay(sStageInfo& stage, const std::string& rewardID);

    void saveToProfile(const BValue& value) const;
    BValue loadFromProfile() const;
    static BValue::Map progressToBValueMap(const sStageProgress& progress, bool withCount);
    // What is missing, or of another kind, stays as it is.
    static void progressFromBValueMap(sStageProgress& progress, const BValue& saved);
    static void loadFlag(bool& flag, const BValue& saved);

private:
    std::string id_;
};
