#include "Classes/Director/SimpleTimer.h"

#include "engine/scene/Scheduler.h"
#include "engine/scene/Stage.h"

#include <limits>

namespace {

constexpr float shortestTime = std::numeric_limits<float>::epsilon();

} // namespace

SimpleTimer::~SimpleTimer() { stop(); }

void SimpleTimer::start(const std::string& id, float tickInterval) {
    if (running_) return;
    running_ = true;
    paused_ = false;
    timeLeft_ = countdown_;
    id_ = id;
    if (!engine::Stage::exists()) return;
    const double interval = tickInterval > shortestTime ? tickInterval : 0.1;
    engine::Stage::get().scheduler().schedule(this, "TT_" + id_, [this](float seconds) { update(seconds); }, {.interval = interval});
}

void SimpleTimer::stop() {
    if (!running_) return;
    running_ = false;
    timeLeft_ = 0;
    if (engine::Stage::exists()) engine::Stage::get().scheduler().unschedule(this, "TT_" + id_);
}

void SimpleTimer::setCountdownTime(float seconds) {
    if (seconds >= shortestTime) countdown_ = seconds;
}

void SimpleTimer::setListener(SimpleTimerListener* listener) {
    if (listener) listener_ = listener;
}

void SimpleTimer::removeListener(SimpleTimerListener* listener) {
    if (listener_ == listener) listener_ = nullptr;
}

void SimpleTimer::update(float seconds) {
    if (paused_ || timeLeft_ <= shortestTime) return;
    timeLeft_ -= seconds;
    if (listener_) listener_->onTimerTick(seconds, this);
    if (listener_ && timeLeft_ <= shortestTime) listener_->onTimerCountdownFinish(this);
}
