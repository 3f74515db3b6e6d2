/*
 * Blends poses and does the less common sums for bone transforms. Both rely on the order of the
 * numbers that BoneNumber sets.
 */
#include "engine/skeleton/SkeletonPose.h"

namespace engine {
namespace {

// The same angle, at most half a turn away from zero.
float shortWay(float angle) {
    // The cast cuts towards zero, so adding half a turn with the same sign rounds to whole turns:
    // 350 gives 1.47, thus 1, and -10 comes back.
    const float turns = angle / 360;
    return angle - 360 * static_cast<float>(static_cast<int>(turns + std::copysign(0.5f, turns)));
}

} // namespace

void SkeletonPose::mix(const SkeletonPose& other, float share, size_t bones) {
    float* to = numbers.data();
    const float* from = other.numbers.data();
    const float* const end = to + numbers.size();
    for (size_t bone = 0; bone < bones; ++bone, to += BoneNumbers, from += BoneNumbers) {
        for (int i = X; i < Rotation; ++i) to[i] += (from[i] - to[i]) * share;
        for (int i = Rotation; i < BoneNumbers; ++i) to[i] += shortWay(from[i] - to[i]) * share;
    }
    // Colours and bends follow the bones and blend plainly.
    for (; to != end; ++to, ++from) *to += (*from - *to) * share;
    choices = other.choices;
}

BoneTransform BoneTransform::sheared(const float* n) {
    using P = SkeletonPose;
    const float xAxis = (n[P::Rotation] + n[P::ShearX]) * degree, yAxis = (n[P::Rotation] + n[P::ShearY]) * degree;
    return {std::cos(xAxis) * n[P::ScaleX], std::sin(xAxis) * n[P::ScaleX],
            -std::sin(yAxis) * n[P::ScaleY], std::cos(yAxis) * n[P::ScaleY], n[P::X], n[P::Y]};
}

// Inverts the axes first, then sends the origin through them to get the way back.
BoneTransform BoneTransform::inverse() const {
    const float area = a * d - b * c;
    if (area == 0) return {0, 0, 0, 0, 0, 0};
    const BoneTransform turned{d / area, -b / area, -c / area, a / area, 0, 0};
    const Vec2 back = turned.turn({x, y});
    return {turned.a, turned.b, turned.c, turned.d, -back.x, -back.y};
}

} // namespace engine
