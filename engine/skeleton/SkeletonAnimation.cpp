/*
 * Blends the two keys around a moment into numbers of a pose. Keys, timelines and values lie in
 * flat lists and refer to each other by place. addKeys opens a group and the addTimeline calls
 * after it extend that group, so the order of the calls decides which keys a timeline uses. pose()
 * walks groups and timelines in that same order, while choices switch at their keys without
 * blending.
 */
#include "engine/skeleton/SkeletonAnimation.h"

#include <algorithm>

namespace engine {
namespace {

// One coordinate of a cubic curve from 0 to 1, so the start adds nothing and the end adds t cubed.
// Handles 0 and 1 at t = 0.5 give 0.375 + 0.125 = 0.5.
float bezier(float first, float second, float t) {
    const float rest = 1 - t;
    return 3 * rest * rest * t * first + 3 * rest * t * t * second + t * t * t;
}

// The last key that has come by then; -1 before the first.
int keyAt(const float* times, uint32_t count, float time) {
    // A key counts from its very moment: with times 0, 1 and 2, the time 1 gives 2 - 1 = 1.
    return static_cast<int>(std::upper_bound(times, times + count, time) - times) - 1;
}

// Returns the place where the added items begin; unlike a pointer, it still holds when the list
// grows and moves.
template <class T> uint32_t append(std::vector<T>& list, const std::vector<T>& more) {
    const size_t first = list.size();
    list.insert(list.end(), more.begin(), more.end());
    return static_cast<uint32_t>(first);
}

// Mostly of one or two numbers, for which a call to the library takes longer than the copy.
void copy(const float* from, uint32_t count, float* to) {
    if (count > 4) {
        std::copy_n(from, count, to);
        return;
    }
    to[0] = from[0];
    if (count > 1) to[1] = from[1];
    if (count > 2) to[2] = from[2];
    if (count > 3) to[3] = from[3];
}

} // namespace

Easing Easing::stepped() {
    Easing easing;
    easing.kind_ = Kind::Stepped;
    return easing;
}

Easing Easing::curve(Vec2 first, Vec2 second) {
    // Handles beyond the two keys would turn time back.
    first.x = std::clamp(first.x, 0.0f, 1.0f);
    second.x = std::clamp(second.x, 0.0f, 1.0f);
    Easing easing;
    easing.kind_ = Kind::Curve;
    easing.way_[pieces] = 1;
    // Entry i is the share of the way once i/32 of the time has gone. With clamped handles time
    // never runs back along the curve, so halving closes in on the right spot; entry 0 keeps its
    // 0.
    for (int i = 1; i < pieces; ++i) {
        float low = 0, high = 1;
        for (int halving = 0; halving < 16; ++halving) {
            const float middle = (low + high) / 2;
            (bezier(first.x, second.x, middle) * pieces < static_cast<float>(i) ? low : high) = middle;
        }
        easing.way_[i] = bezier(first.y, second.y, low);
    }
    return easing;
}

void SkeletonAnimation::addKeys(const std::vector<float>& times, const std::vector<uint16_t>& easings) {
    keys_.push_back({append(times_, times), static_cast<uint32_t>(times.size()), static_cast<uint32_t>(timelines_.size())});
    // Easings lie at the same places as the times, so one index serves both lists and there must
    // be as many of them.
    append(easings_, easings);
}

void SkeletonAnimation::addTimeline(size_t firstNumber, size_t width, const std::vector<float>& values) {
    timelines_.push_back({static_cast<uint32_t>(firstNumber), static_cast<uint32_t>(width), append(values_, values)});
    // Moves the end of the latest group past this timeline; without an addKeys before it there is
    // no group to extend.
    keys_.back().endTimeline = static_cast<uint32_t>(timelines_.size());
}

void SkeletonAnimation::addChoices(size_t choice, const std::vector<float>& times, const std::vector<int>& values) {
    choices_.push_back({static_cast<uint32_t>(choice), static_cast<uint32_t>(times.size()), append(choiceTimes_, times)});
    append(choiceValues_, values);
}

void SkeletonAnimation::pose(float time, const SkeletonPose& setup, const std::vector<Easing>& easings, SkeletonPose& result) const {
    const Timeline* line = timelines_.data();
    for (const Keys& keys : keys_) {
        const Timeline* const end = &timelines_[0] + keys.endTimeline;
        const float* const times = &times_[keys.first];
        const int key = keyAt(times, keys.count, time);
        if (key < 0) {
            // The line has to move on here too, or the next group would start with this group's
            // timelines.
            for (; line != end; ++line) copy(&setup.numbers[line->firstNumber], line->width, &result.numbers[line->firstNumber]);
            continue;
        }
        const bool isLast = key + 1 == static_cast<int>(keys.count);
        // Keys at 1 s and 3 s give 0.25 at 1.5 s, before easing. The last key has no successor to
        // read and is held; rising times keep the divisor above zero.
        const float share = isLast ? 0 : easings[easings_[keys.first + key]]((time - times[key]) / (times[key + 1] - times[key]));
        for (; line != end; ++line) {
            float* const to = &result.numbers[line->firstNumber];
            const float* const from = &values_[line->firstValue + static_cast<size_t>(key) * line->width];
            const float* const next = isLast ? from : from + line->width;
            for (uint32_t i = 0; i < line->width; ++i) to[i] = from[i] + (next[i] - from[i]) * share;
        }
    }
    for (const Choices& one : choices_) {
        const int key = keyAt(&choiceTimes_[one.firstKey], one.keys, time);
        result.choices[one.choice] = key < 0 ? setup.choices[one.choice] : choiceValues_[one.firstKey + key];
    }
}

void SkeletonAnimation::reset(const SkeletonPose& setup, SkeletonPose& result) const {
    for (const Timeline& line : timelines_)
        copy(&setup.numbers[line.firstNumber], line.width, &result.numbers[line.firstNumber]);
    for (const Choices& line : choices_) result.choices[line.choice] = setup.choices[line.choice];
}

} // namespace engine
