#include "engine/skeleton/SkeletonAnimation.h"

#include <algorithm>

namespace engine {
namespace {

float bezier(float first, float second, float t) {
    const float rest = 1 - t;
    return 3 * rest * rest * t * first + 3 * rest * t * t * second + t * t * t;
}

// The last key that has come by then; -1 before the first.
int keyAt(const float* times, uint32_t count, float time) {
    return static_cast<int>(std::upper_bound(times, times + count, time) - times) - 1;
}

template <class T> uint32_t append(std::vector<T>& list, const std::vector<T>& more) {
    const size_t first = list.size();
    list.insert(list.end(), more.begin(), more.end());
    return static_cast<uint32_t>(first);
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

void SkeletonAnimation::addTimeline(size_t firstNumber, size_t width, const std::vector<float>& times,
                                    const std::vector<float>& values, const std::vector<uint16_t>& easings) {
    timelines_.push_back({static_cast<uint32_t>(firstNumber), static_cast<uint32_t>(width),
                          static_cast<uint32_t>(times.size()), append(times_, times), append(values_, values)});
    append(easings_, easings);
}

void SkeletonAnimation::addChoices(size_t choice, const std::vector<float>& times, const std::vector<int>& values) {
    choices_.push_back({static_cast<uint32_t>(choice), static_cast<uint32_t>(times.size()), append(choiceTimes_, times)});
    append(choiceValues_, values);
}

void SkeletonAnimation::pose(float time, const SkeletonPose& setup, const std::vector<Easing>& easings, SkeletonPose& result) const {
    for (const Timeline& line : timelines_) {
        float* const to = &result.numbers[line.firstNumber];
        const float* const times = &times_[line.firstKey];
        const int key = keyAt(times, line.keys, time);
        if (key < 0) {
            std::copy_n(&setup.numbers[line.firstNumber], line.width, to);
            continue;
        }
        const float* const from = &values_[line.firstValue + static_cast<size_t>(key) * line.width];
        if (key + 1 == static_cast<int>(line.keys)) {
            std::copy_n(from, line.width, to);
            continue;
        }
        const float share = easings[easings_[line.firstKey + key]]((time - times[key]) / (times[key + 1] - times[key]));
        for (uint32_t i = 0; i < line.width; ++i) to[i] = from[i] + (from[i + line.width] - from[i]) * share;
    }
    for (const Choices& line : choices_) {
        const int key = keyAt(&choiceTimes_[line.firstKey], line.keys, time);
        result.choices[line.choice] = key < 0 ? setup.choices[line.choice] : choiceValues_[line.firstKey + key];
    }
}

void SkeletonAnimation::reset(const SkeletonPose& setup, SkeletonPose& result) const {
    for (const Timeline& line : timelines_)
        std::copy_n(&setup.numbers[line.firstNumber], line.width, &result.numbers[line.firstNumber]);
    for (const Choices& line : choices_) result.choices[line.choice] = setup.choices[line.choice];
}

} // namespace engine
