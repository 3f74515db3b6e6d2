/*
 * Turns the seconds of each frame into a progress from 0 to 1 and tells the delegate how far the
 * action has come. A start or a reset sets the state back; step then adds up time and hands the
 * progress to update, which marks the end and reports.
 */
#include "engine/actions/Action.h"

#include <algorithm>

namespace engine {

Action::~Action() {
    if (delegate_) delegate_->onActionDelegateActionDestructed(this);
}

void Action::startWithTarget(Node* target) {
    target_ = target;
    done_ = false;
}

void Action::reset() {
    done_ = false;
    if (delegate_) report();
}

void Action::report() {
    // A call-back may release the action or unset its delegate, so the action is held and the
    // delegate is looked up again.
    const RefPtr<Action> alive(this);
    delegate_->onActionDelegateActionUpdate(this, static_cast<float>(reportedDuration()), static_cast<float>(getElapsed()));
    if (delegate_ && isDone()) delegate_->onActionDelegateActionDone(this);
}

void IntervalAction::startWithTarget(Node* target) {
    FiniteTimeAction::startWithTarget(target);
    elapsed_ = 0;
    firstStep_ = true;
}

void IntervalAction::reset() {
    elapsed_ = 0;
    firstStep_ = true;
    FiniteTimeAction::reset();
}

void IntervalAction::step(double seconds) {
    if (firstStep_) firstStep_ = false;
    else elapsed_ += seconds;
    // With 2 seconds, frames of 0.5 show 0, 0.25, 0.5 and so on; without a duration the end shows
    // at once.
    const double duration = getDuration();
    update(duration > 0 ? std::clamp(elapsed_ / duration, 0.0, 1.0) : 1.0);
}

void InstantAction::update(double progress) {
    // Inside a repeat or a spawn the end may be shown more than once.
    if (progress < 1 || isDone()) return;
    setDone(true);
    perform();
    if (getDelegate()) report();
}

} // namespace engine
