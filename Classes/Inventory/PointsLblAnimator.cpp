/*
 * Keeps one running count per label and moves them all with a single scheduler timer, writing base
 * plus progress at each tick. A request adds a count or extends the one its label already has,
 * then starts the timer unless counting is held back. A tick drops the counts that are done, and
 * once none is left it stops the timer and reports the end.
 */
#include "Classes/Inventory/PointsLblAnimator.h"

#include "engine/scene/Scheduler.h"
#include "engine/scene/Stage.h"
#include "engine/text/Label.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr std::string_view countingTimer = "pla";

} // namespace

PointsLblAnimator::PointsLblAnimator() = default;

PointsLblAnimator::~PointsLblAnimator() {
    if (engine::Stage::exists()) engine::Stage::get().scheduler().unschedule(this, countingTimer);
}

int PointsLblAnimator::Count::progress() const {
    // The comparison also keeps a duration of zero out of the division.
    return elapsed >= duration ? difference : static_cast<int>(std::lround(elapsed / duration * static_cast<float>(difference)));
}

float PointsLblAnimator::computeDynamicTime(int difference) const {
    // Grows far slower than the amount: at scale 1 a difference of 1 takes 0.25 s, 100 about 1 s,
    // 1000 about 2 s.
    return std::pow(static_cast<float>(std::abs(difference)), 0.3f) * countTimeScale_ * 0.25f;
}

void PointsLblAnimator::countPointsFromTo(engine::Label* label, int from, int difference) {
    if (Count* count = request(label, from, difference)) count->duration = computeDynamicTime(count->difference);
}

void PointsLblAnimator::countPointsFromToForTime(engine::Label* label, int from, int difference, float seconds) {
    if (Count* count = request(label, from, difference)) count->duration = seconds;
}

PointsLblAnimator::Count* PointsLblAnimator::request(engine::Label* label, int from, int difference) {
    if (difference == 0) {
        if (counts_.empty()) onLabelFinishedUpdating();
        return nullptr;
    }
    auto count = std::ranges::find_if(counts_, [label](const Count& running) { return running.label == label; });
    if (count == counts_.end()) count = counts_.insert(count, {.label = label, .base = from, .difference = 0, .elapsed = 0, .duration = 0});
    const int shown = count->progress();
    // For a running label, from is ignored and the goals add up: 100 + 50 with 20 shown, asked for
    // 10 more, becomes base 120 and difference 40, still ending at 160.
    count->base += shown;
    count->difference += difference - shown;
    resumePointsUpdating();
    return &*count;
}

void PointsLblAnimator::stopCounting(const engine::Label* label) {
    std::erase_if(counts_, [label](const Count& count) { return count.label == label; });
}

void PointsLblAnimator::resumePointsUpdating() {
    engine::Scheduler& scheduler = engine::Stage::get().scheduler();
    // The switch is read only here, so disabling doesn't halt a timer that already runs.
    if (!countingEnabled_ || counts_.empty() || scheduler.isScheduled(this, countingTimer)) return;
    scheduler.schedule(this, countingTimer, [this](float seconds) { updateCounts(seconds); });
}

void PointsLblAnimator::updateCounts(float seconds) {
    for (Count& count : counts_) count.elapsed += seconds;
    // Of a copy: whoever forms the text may ask for another count.
    for (const Count& count : std::vector(counts_)) {
        if (!count.label) continue;
        const std::string text = onLabelUpdate(count.label.get(), count.base, count.progress());
        count.label->setString(text.empty() ? std::to_string(count.base + count.progress()) : text);
    }
    // Rounding can end a count early: a difference of 10 is reached at 95% of the time.
    std::erase_if(counts_, [](const Count& count) { return !count.label || count.progress() == count.difference; });
    if (!counts_.empty()) return;
    // Before the hook, so that a count started in there finds no timer and schedules its own.
    engine::Stage::get().scheduler().unschedule(this, countingTimer);
    onLabelFinishedUpdating();
}
