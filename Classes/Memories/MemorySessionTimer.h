#pragma once

#include "Classes/Inventory/InventorySystemListener.h"
#include "Classes/Inventory/PointsLblAnimator.h"
#include "engine/ui/Widget.h"

// Counts the time of a round of the memories' hidden-object game down, in whole seconds, and a booster's time up.
// It stands still while anybody holds a pause lock.
class MemorySessionTimer : public engine::Widget, public InventorySystemListener, public PointsLblAnimator {
public:
    static engine::RefPtr<MemorySessionTimer> create() { return engine::make<MemorySessionTimer>(); }
    MemorySessionTimer();

    // --- Before a round
    void setupStartState();
    void setTimer(int seconds) { updateTime(seconds); }
    void setRedZoneTime(int seconds) { redZoneTime_ = seconds; }
    void setTimeBoost(int seconds) { timeBoost_ = seconds; }
    void setTimeBoostAnimationTime(float seconds) { timeBoostAnimationTime_ = seconds; }
    // One of each at a time. The end is told a moment after the time is up, and when the timer is stopped; the tick, at no time left.
    void addOnEndCallback(std::function<void()> callback) { onEnd_ = std::move(callback); }
    void addOnTickCallback(std::function<void(int)> callback) { onTick_ = std::move(callback); }
    void clearOnEndCallback() { onEnd_ = nullptr; }
    void clearOnTickCallback() { onTick_ = nullptr; }

    // --- Activating and resuming each give a lock back, and pausing takes one.
    void activateTimer();
    void pauseTimer();
    void resumeTimer();
    void stopTimer();
    // The count alone: a running timer runs on.
    void increasePauseLocker() { ++pauseLocks_; }
    void decreasePauseLocker() { pauseLocks_ = std::max(pauseLocks_ - 1, 0); }
    // While an error shows, whatever the locks say; also from before the round.
    void setHeldByError(bool held) { heldByError_ = held; }

    bool isActive() const { return active_; }
    bool isPaused() const { return pauseLocks_ != 0; }
    float getCurrentTimeLeft() const { return static_cast<float>(timeLeft_); }

protected:
    ~MemorySessionTimer() override;

private:
    void onScheduleUpdate(int seconds);
    void updateTime(int seconds);
    void tellEnd();

    void onInventorySystemTimeBoosterUsed(int timeBoosters) override;
    std::string onLabelUpdate(engine::Label* label, int base, int progress) override;
    void onLabelFinishedUpdating() override;

    std::function<void()> onEnd_;
    std::function<void(int)> onTick_;
    int timeLeft_ = 0, redZoneTime_ = 0, timeBoost_ = 0;
    float timeBoostAnimationTime_ = 0;
    bool active_ = false, heldByError_ = false;
    int pauseLocks_ = 0;
    engine::Label* label_ = nullptr;
};
