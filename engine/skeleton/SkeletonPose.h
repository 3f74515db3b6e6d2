#pragma once

#include "engine/core/Geometry.h"

#include <vector>

namespace engine {

// How the parts of a skeleton stand, as plain numbers: animations write them and cross-fades mix them.
struct SkeletonPose {
    // What a bone takes up in the numbers, relative to its parent. Angles are degrees, anticlockwise.
    // The angles fill the second half, where mixing goes the short way round.
    enum BoneNumber { X, Y, ScaleX, ScaleY, Rotation, ShearX, ShearY, Unused, BoneNumbers };

    std::vector<float> numbers; // of all bones, then the colours of the slots, then how far meshes are bent
    std::vector<int> choices;   // the draw order, then the attachment of each slot: places in the data's lists

    const float* bone(size_t index) const { return &numbers[index * BoneNumbers]; }

    // Goes a share of the way to another pose. Choices can't be halved: the other pose's count at once.
    void mix(const SkeletonPose& other, float share, size_t bones);
};

// Takes points from a bone to its parent or to the skeleton.
struct BoneTransform {
    float a = 1, b = 0, c = 0, d = 1; // where the bone's axes point: (a, b) and (c, d)
    float x = 0, y = 0;

    // From the numbers of a bone.
    static BoneTransform from(const float* n) {
        using P = SkeletonPose;
        if (n[P::ShearX] != 0 || n[P::ShearY] != 0) return sheared(n);
        const float angle = n[P::Rotation] * degree;
        const float cosine = std::cos(angle), sine = std::sin(angle);
        return {cosine * n[P::ScaleX], sine * n[P::ScaleX], -sine * n[P::ScaleY], cosine * n[P::ScaleY], n[P::X], n[P::Y]};
    }

    BoneTransform operator*(const BoneTransform& inner) const {
        return {a * inner.a + c * inner.b, b * inner.a + d * inner.b, a * inner.c + c * inner.d, b * inner.c + d * inner.d,
                a * inner.x + c * inner.y + x, b * inner.x + d * inner.y + y};
    }
    Vec2 apply(Vec2 p) const { return {a * p.x + c * p.y + x, b * p.x + d * p.y + y}; }
    Vec2 turn(Vec2 direction) const { return {a * direction.x + c * direction.y, b * direction.x + d * direction.y}; }
    // Everything at the origin for a bone squeezed flat, which has no way back.
    BoneTransform inverse() const;
    // Of the bone's x axis, in degrees, anticlockwise.
    float rotation() const { return degrees(std::atan2(b, a)); }

private:
    static constexpr float degree = radians(1);
    static BoneTransform sheared(const float* n);
};

} // namespace engine
