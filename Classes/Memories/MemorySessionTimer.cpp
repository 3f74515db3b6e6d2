/*
 * Runs a round's countdown from a call scheduled each second, which takes a second off, redraws
 * the label and sets the end going once nothing is left. Pausing leaves that call scheduled and
 * only clears the active flag, so calls that come meanwhile change nothing. A booster takes a
 * pause lock while the label counts up, then gives it back. The label has to be looked up before a
 * time is set.
 */
#include "Classes/Memories/MemorySessionTimer.h"

#include "Classes/Director/TimeHelper.h"
#include "Classes/Inventory/InventorySystem.h"
#include "engine/text/Label.h"

namespace {

constexpr std::string_view countdown = "memories_session_timer", ending = "memories_session_end";
constexpr double endDelay = 0.1;

std::string textOf(int seconds) { return TimeHelper::getTimeStr(seconds, TimeHelper::TF_MINUTES); }

} // namespace

MemorySessionTimer::MemorySessionTimer() { InventorySystem::getInstance().addInventorySystemListener(this); }
MemorySessionTimer::~MemorySessionTimer() { InventorySystem::getInstance().delInventorySystemListener(this); }

// The timer belongs to the HUD, and so outlasts its rounds: nothing of the last one may hold it.
void MemorySessionTimer::setupStartState() {
    label_ = dynamic_cast<engine::Label*>(getChildByName("lbl_time"));
    stopCounting(label_);
    pauseLocks_ = 0;
}

void MemorySessionTimer::updateTime(int seconds) {
    // Without a label the new time is dropped altogether, not only left undrawn.
    if (!label_) return;
    timeLeft_ = std::max(seconds, 0);
    label_->setString(textOf(timeLeft_));
    label_->setColor(timeLeft_ > redZoneTime_ ? engine::Color3{255, 255, 255} : engine::Color3{255, 0, 0});
    if (timeLeft_ > 0) return;
    active_ = false;
    if (onTick_) onTick_(timeLeft_);
}

void MemorySessionTimer::onScheduleUpdate(int seconds) {
    if (!active_ || heldByError_) return;
    updateTime(timeLeft_ - seconds);
    if (timeLeft_ > 0) return;
    unschedule(countdown);
    // A booster used within this delay makes the time positive again, and then the end is not
    // told.
    scheduleOnce(ending, endDelay, [this](float) { if (timeLeft_ == 0) tellEnd(); });
}

void MemorySessionTimer::tellEnd() {
    if (const auto callback = onEnd_) callback(); // which may put another in its place
}

void MemorySessionTimer::activateTimer() {
    decreasePauseLocker();
    // The lock is given back even when nothing starts: with two locks held, the first call leaves
    // one and returns here.
    if (isPaused() || active_ || timeLeft_ < 1) return;
    active_ = true;
    schedule(countdown, [this](float) { onScheduleUpdate(1); }, 1);
}

void MemorySessionTimer::pauseTimer() {
    active_ = false;
    increasePauseLocker();
}

// The countdown may have ended under the lock, before a booster gave it new time.
void MemorySessionTimer::resumeTimer() {
    if (!isScheduled(countdown) && onEnd_) return activateTimer();
    decreasePauseLocker();
    if (!isPaused() && timeLeft_ > 0) active_ = true;
}

void MemorySessionTimer::stopTimer() {
    active_ = false;
    unschedule(countdown);
    tellEnd();
}

// --- Boosters

void MemorySessionTimer::onInventorySystemTimeBoosterUsed(int) {
    pauseTimer();
    countPointsFromToForTime(label_, timeLeft_, timeBoost_, timeBoostAnimationTime_);
}

std::string MemorySessionTimer::onLabelUpdate(engine::Label*, int base, int progress) { return textOf(timeLeft_ = base + progress); }

void MemorySessionTimer::onLabelFinishedUpdating() {
    activateTimer();
    // Taking off zero seconds redraws the label in the colour that suits the new time; while
    // another lock is held it does nothing.
    onScheduleUpdate(0);
}
