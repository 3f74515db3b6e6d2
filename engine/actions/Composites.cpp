/*
 * Builds actions out of others: one after another, side by side, repeated or stretched. A
 * composite derives its duration from its parts and runs them by calling their update with a
 * progress of their own, not their step. The parts are the very objects passed in, and clone and
 * reverse give null as soon as one part can't follow. A call-back of a part may stop the whole,
 * which clears the target; hence the target is checked again after parts have run.
 */
#include "engine/actions/Composites.h"

#include "engine/scene/Node.h"

#include <algorithm>
#include <cmath>

namespace engine {

namespace {

// False where one of them can't be copied or turned round.
bool copy(const FiniteTimeAction& action, bool reversed, Sequence::Actions& copies) {
    auto copied = refCast<FiniteTimeAction>(reversed ? action.reverse() : action.clone());
    if (!copied) return false;
    copies.push_back(std::move(copied));
    return true;
}

} // namespace

// --- Sequence

RefPtr<Sequence> Sequence::create(const Actions& actions) {
    auto sequence = RefPtr<Sequence>::adopt(new Sequence);
    sequence->setActions(actions);
    return sequence;
}

void Sequence::setActions(const Actions& actions) {
    parts_.clear();
    double end = 0;
    for (const auto& action : actions)
        if (action) parts_.push_back({action, end += action->getDuration()});
    setDuration(end);
}

RefPtr<Action> Sequence::clone() const {
    Actions copies;
    for (const Part& part : parts_)
        if (!copy(*part.action, false, copies)) return nullptr;
    return create(copies);
}

RefPtr<Action> Sequence::reverse() const {
    Actions copies;
    for (auto part = parts_.rbegin(); part != parts_.rend(); ++part)
        if (!copy(*part->action, true, copies)) return nullptr;
    return create(copies);
}

// No part is started yet. Each starts when its turn comes, so that it reads the node as its
// forerunners left it.
void Sequence::startWithTarget(Node* target) {
    IntervalAction::startWithTarget(target);
    current_ = 0;
    started_ = false;
}

void Sequence::stop() {
    // At most the current part is running; those before it were stopped as the sequence moved on.
    if (started_) parts_[current_].action->stop();
    started_ = false;
    IntervalAction::stop();
}

void Sequence::update(double progress) {
    // With parts ending at 1 and 3, a progress of 0.5 is time 1.5: the first part is brought to
    // its end and stopped, the second is started and shown at 0.25.
    const double time = progress * getDuration();
    // An ease may shoot over the end and come back: what lasts to the end goes with it, and is over when it settles there.
    const auto isOver = [&](const Part& part) { return progress == 1 || (time >= part.end && (progress < 1 || part.end < parts_.back().end)); };
    // Those whose time is over finish on the way; any of them may stop this sequence.
    while (getTarget() && current_ < parts_.size() && isOver(parts_[current_])) {
        moveTo(current_, parts_[current_].end);
        // The last part stays current and started, so that stop still reaches it.
        if (!getTarget() || current_ + 1 == parts_.size()) break;
        if (started_) parts_[current_].action->stop();
        started_ = false;
        ++current_;
    }
    if (progress != 1 && getTarget() && current_ < parts_.size()) moveTo(current_, time);
    if (getTarget()) IntervalAction::update(progress);
}

void Sequence::moveTo(size_t index, double time) {
    // Held because a call-back may replace the parts while this one runs.
    const RefPtr<FiniteTimeAction> action = parts_[index].action;
    if (!started_) {
        started_ = true;
        action->startWithTarget(getTarget());
    }
    // The first part begins at 0 and isn't held there, so an ease may draw it back below its
    // beginning.
    const double begin = index > 0 ? parts_[index - 1].end : 0, length = action->getDuration();
    // What is over stays so when an ease runs backwards: the next one waits at its beginning.
    if (begin > 0) time = std::max(time, begin);
    // At its end a part gets exactly 1, not a rounded quotient, as actions take 1 for their end. A
    // part without length gets it too, which avoids a division by 0.
    action->update(length > 0 && time != parts_[index].end ? (time - begin) / length : 1);
}

// --- Spawn

RefPtr<Spawn> Spawn::create(const Actions& actions) {
    auto spawn = RefPtr<Spawn>::adopt(new Spawn);
    spawn->setActions(actions);
    return spawn;
}

void Spawn::setActions(Actions actions) {
    actions_ = std::move(actions);
    std::erase(actions_, nullptr);
    double longest = 0;
    // Shorter actions end early: beside one of 3 seconds, one of 1 second is over at a third of
    // the progress.
    for (const auto& action : actions_) longest = std::max(longest, action->getDuration());
    setDuration(longest);
}

RefPtr<Action> Spawn::clone() const {
    Actions copies;
    for (const auto& action : actions_)
        if (!copy(*action, false, copies)) return nullptr;
    return create(copies);
}

RefPtr<Action> Spawn::reverse() const {
    Actions copies;
    for (const auto& action : actions_)
        if (!copy(*action, true, copies)) return nullptr;
    return create(copies);
}

void Spawn::startWithTarget(Node* target) {
    IntervalAction::startWithTarget(target);
    finished_.assign(actions_.size(), false);
    // Unlike in a sequence, all start together and see the node as it is now.
    for (size_t i = 0; i < actions_.size(); ++i) actions_[i]->startWithTarget(target);
}

void Spawn::stop() {
    for (size_t i = 0; i < actions_.size(); ++i) actions_[i]->stop();
    IntervalAction::stop();
}

void Spawn::update(double progress) {
    const double time = progress * getDuration();
    for (size_t i = 0; i < actions_.size() && getTarget(); ++i) {
        const double length = actions_[i]->getDuration();
        // An ease may shoot over the end and come back; the longest go with it.
        const bool over = progress == 1 || length <= 0 || (time >= length && (progress < 1 || length < getDuration()));
        // The end is shown once, so a finished action no longer overrides what others do to the
        // node. If an ease falls back before its end, it runs again.
        if (over && finished_[i]) continue;
        finished_[i] = over;
        const RefPtr<FiniteTimeAction> action = actions_[i];
        action->update(over ? 1 : time / length);
    }
    if (getTarget()) IntervalAction::update(progress);
}

// --- Wrappers

void WrapperAction::setInner(RefPtr<IntervalAction> inner) {
    inner_ = std::move(inner);
    setDuration(inner_ ? inner_->getDuration() : 0);
}

void WrapperAction::startWithTarget(Node* target) {
    IntervalAction::startWithTarget(target);
    if (inner_) inner_->startWithTarget(target);
}

void WrapperAction::stop() {
    if (inner_) inner_->stop();
    IntervalAction::stop();
}

RefPtr<Action> WrapperAction::wrap(RefPtr<WrapperAction> wrapper, bool reversed) const {
    // The wrapper comes with its own settings and lacks only the inner action; where there is
    // none, it is complete as it is.
    if (!inner_) return wrapper;
    auto inner = refCast<IntervalAction>(reversed ? inner_->reverse() : inner_->clone());
    if (!inner) return nullptr;
    wrapper->setInner(std::move(inner));
    return wrapper;
}

RefPtr<Repeat> Repeat::create(int times, RefPtr<IntervalAction> inner) {
    auto repeat = RefPtr<Repeat>::adopt(new Repeat);
    // Must be set before the inner action, as setInner works out the duration from it.
    repeat->times_ = times;
    repeat->setInner(std::move(inner));
    return repeat;
}

void Repeat::setInner(RefPtr<IntervalAction> inner) {
    WrapperAction::setInner(std::move(inner));
    // Three passes of 2 seconds last 6; a negative count lasts 0.
    setDuration(getInner() ? std::max(times_, 0) * getInner()->getDuration() : 0);
}

void Repeat::startWithTarget(Node* target) {
    WrapperAction::startWithTarget(target);
    passes_ = 0;
}

void Repeat::update(double progress) {
    // Passes that are over stay so when an ease runs backwards.
    runTo(std::min<double>(std::max(progress * times_, passes_), times_), times_);
    if (getTarget()) IntervalAction::update(progress);
}

void Repeat::runTo(double passes, double last) {
    if (!getInner() || last <= 0) return;
    // After a jump far ahead only the nearest passes are made up for.
    constexpr double mostAtOnce = 1000;
    // A jump from 0 to 5000.5 passes skips to 4000 and plays 1000 of them, so that one frame can't
    // take forever.
    passes_ = std::max(passes_, std::floor(passes) - mostAtOnce);
    const RefPtr<IntervalAction> inner(getInner());
    while (getTarget() && passes_ + 1 <= passes) {
        // Each whole pass is shown to its end before the next starts from there. Going from 1 to
        // 2.5 passes ends the second, restarts, then shows 0.5.
        inner->update(1);
        ++passes_;
        if (passes_ < last && getTarget()) {
            inner->stop();
            inner->startWithTarget(getTarget());
        }
    }
    passes_ = std::min(passes_, std::floor(passes)); // time may have been set back
    // After the last pass the inner action stays at its end; an update with the remainder of 0
    // would throw it back to its beginning.
    if (getTarget() && passes_ < last) inner->update(passes - passes_);
}

RefPtr<RepeatForever> RepeatForever::create(RefPtr<IntervalAction> inner) {
    auto repeat = RefPtr<RepeatForever>::adopt(new RepeatForever);
    repeat->setInner(std::move(inner));
    return repeat;
}

void RepeatForever::setInner(RefPtr<IntervalAction> inner) {
    WrapperAction::setInner(std::move(inner));
    // Replaces the duration of the inner action, which only counts as the length of a pass.
    setDuration(endless);
}

void RepeatForever::update(double progress) {
    const double length = getInner() ? getInner()->getDuration() : 0;
    // What takes no time, or so little that its passes could soon no longer be counted, happens once a frame.
    constexpr double shortestPass = 1e-6;
    // Progress times duration is the time gone by: 5 seconds at 2 seconds a pass are 2.5 passes.
    if (length >= shortestPass) runTo(progress * getDuration() / length, endless);
    else if (getInner()) {
        const RefPtr<IntervalAction> inner(getInner());
        // Started anew in each frame, so that relative changes add up.
        inner->startWithTarget(getTarget());
        inner->update(1);
    }
    if (getTarget()) IntervalAction::update(progress);
}

RefPtr<TimeStretch> TimeStretch::create(float factor, RefPtr<IntervalAction> inner) {
    auto stretch = RefPtr<TimeStretch>::adopt(new TimeStretch);
    // Needed by setInner, which multiplies the duration by it: a factor of 2 makes 3 seconds last
    // 6.
    stretch->factor_ = factor;
    stretch->setInner(std::move(inner));
    return stretch;
}

void TimeStretch::setInner(RefPtr<IntervalAction> inner) {
    WrapperAction::setInner(std::move(inner));
    setDuration(getInner() ? factor_ * getInner()->getDuration() : 0);
}

void TimeStretch::update(double progress) {
    // The progress is passed on unchanged; the stretching lies in the longer or shorter duration
    // alone.
    if (getInner()) getInner()->update(progress);
    if (getTarget()) IntervalAction::update(progress);
}

} // namespace engine
