#pragma once

#include "engine/skeleton/SkeletonPose.h"

#include <array>
#include <cstdint>
#include <string>
#include <vector>

namespace engine {

// How a value leaves one key and reaches the next: the share of the way done for a share of the time.
class Easing {
public:
    static Easing linear() { return {}; }
    static Easing stepped(); // stays until the next key
    // A Bézier curve from (0, 0) to (1, 1) with two handles; a share of the time, then one of the way.
    static Easing curve(Vec2 first, Vec2 second);

    bool operator==(const Easing&) const = default;
    float operator()(float time) const {
        if (kind_ == Kind::Linear) return time;
        if (kind_ == Kind::Stepped) return 0;
        const float place = time * pieces;
        const int piece = std::min(static_cast<int>(place), pieces - 1);
        return way_[piece] + (way_[piece + 1] - way_[piece]) * (place - static_cast<float>(piece));
    }

private:
    enum class Kind : uint8_t { Linear, Stepped, Curve };
    static constexpr int pieces = 32;

    Kind kind_ = Kind::Linear;
    std::array<float, pieces + 1> way_{};
};

struct SkeletonEvent {
    std::string name;
    float time; // in seconds
};

// What changes in a skeleton over time. All keys lie in a few flat lists, read from front to back in every frame.
class SkeletonAnimation {
public:
    std::string name;
    float duration = 0;                 // in seconds
    std::vector<SkeletonEvent> events;  // by time

    // Keys for all timelines that follow. Times rise; each key has one easing, a place in the skeleton's list.
    void addKeys(const std::vector<float>& times, const std::vector<uint16_t>& easings);
    // Neighbouring numbers of a pose that change together; so many values for each key.
    void addTimeline(size_t firstNumber, size_t width, const std::vector<float>& values);
    void addChoices(size_t choice, const std::vector<float>& times, const std::vector<int>& values);

    // Writes the pose at a moment. What has no key yet stands as in the setup pose; what has none at all is left alone.
    void pose(float time, const SkeletonPose& setup, const std::vector<Easing>& easings, SkeletonPose& result) const;
    // Puts everything that the animation ever changes back to the setup pose.
    void reset(const SkeletonPose& setup, SkeletonPose& result) const;

private:
    // Most timelines share their keys with others; the place between two keys is sought once for all of them.
    struct Keys {
        uint32_t first, count, endTimeline;
    };
    struct Timeline {
        uint32_t firstNumber, width, firstValue;
    };
    struct Choices {
        uint32_t choice, keys, firstKey;
    };

    std::vector<Keys> keys_;
    std::vector<Timeline> timelines_;
    std::vector<float> times_, values_;
    std::vector<uint16_t> easings_;

    std::vector<Choices> choices_;
    std::vector<float> choiceTimes_;
    std::vector<int> choiceValues_;
};

} // namespace engine
