#pragma once

#include "Classes/Story/Goal.h"

struct sMusicTriggerInfo {
    std::string musicCollageId, startGoal, finishGoal;
};

enum eMusicTriggerState { MTS_NOT_STARTED, MTS_IN_PROGRESS, MTS_FINISHED };

// A stretch of the story that has music of its own. Without a start goal it never begins, without a finish goal it never ends.
class MusicTrigger {
public:
    explicit MusicTrigger(const sMusicTriggerInfo& info);
    virtual ~MusicTrigger() = default;

    // From scratch.
    virtual void calculateState();
    // From where it stands.
    virtual void notifyStoryPointReached();

    const std::string& getMusicCollageID() const { return musicCollageId_; }
    const Goal& getStartGoal() const { return startGoal_; }
    const Goal& getFinishGoal() const { return finishGoal_; }

    void setMusicTriggerState(eMusicTriggerState state) { state_ = state; }
    bool isUnstarted() const { return state_ == MTS_NOT_STARTED; }
    bool isInProgress() const { return state_ == MTS_IN_PROGRESS; }
    bool isFinish() const { return state_ == MTS_FINISHED; }

private:
    eMusicTriggerState state_ = MTS_NOT_STARTED;
    std::string musicCollageId_;
    Goal startGoal_, finishGoal_;
};
