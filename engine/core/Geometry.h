/*
 * Gives the plain value types for points, sizes, boxes and transforms. Vec2 is the base: Rect is
 * made of one and a Size, and Mat4 moves points and boxes by its columns. Comparisons are exact,
 * without tolerance, so results that differ by rounding count as different.
 */
#pragma once

#include <algorithm>
#include <array>
#include <cmath>
#include <cstddef>
#include <numbers>

namespace engine {

constexpr float radians(float degrees) { return degrees * std::numbers::pi_v<float> / 180.0f; }
constexpr float degrees(float radians) { return radians * 180.0f / std::numbers::pi_v<float>; }

struct Vec2 {
    float x = 0, y = 0;

    constexpr Vec2() = default;
    constexpr Vec2(float x_, float y_) : x(x_), y(y_) {}

    constexpr bool operator==(const Vec2&) const = default;
    constexpr Vec2 operator+(Vec2 o) const { return {x + o.x, y + o.y}; }
    constexpr Vec2 operator-(Vec2 o) const { return {x - o.x, y - o.y}; }
    constexpr Vec2 operator-() const { return {-x, -y}; }
    constexpr Vec2 operator*(float f) const { return {x * f, y * f}; }
    constexpr Vec2 operator/(float f) const { return {x / f, y / f}; }
    constexpr Vec2& operator+=(Vec2 o) { return *this = *this + o; }
    constexpr Vec2& operator-=(Vec2 o) { return *this = *this - o; }
    constexpr Vec2& operator*=(float f) { return *this = *this * f; }

    float length() const { return std::sqrt(x * x + y * y); }
    float distance(Vec2 o) const { return (*this - o).length(); }
    float angle() const { return std::atan2(y, x); } // radians, anticlockwise from the x axis
    // The zero vector stays zero rather than being divided by its length.
    Vec2 normalized() const {
        const float l = length();
        return l > 0 ? *this / l : Vec2();
    }
    constexpr float dot(Vec2 o) const { return x * o.x + y * o.y; }
    // Positive where o lies anticlockwise from this vector: (1, 0) with (0, 1) gives 1. Parallel
    // vectors give 0.
    constexpr float cross(Vec2 o) const { return x * o.y - y * o.x; }
    // Not clamped, so t beyond 0 to 1 carries on along the line: from 0 to 10 with t = 1.1 gives
    // 11.
    constexpr Vec2 lerp(Vec2 to, float t) const { return *this + (to - *this) * t; }
};

struct Size {
    float width = 0, height = 0;

    constexpr Size() = default;
    constexpr Size(float w, float h) : width(w), height(h) {}
    // Explicit, so that a point isn't taken for a size by accident.
    constexpr explicit Size(Vec2 v) : width(v.x), height(v.y) {}

    constexpr bool operator==(const Size&) const = default;
    constexpr Size operator*(float f) const { return {width * f, height * f}; }
    constexpr Size operator/(float f) const { return {width / f, height / f}; }
    constexpr Vec2 toVec() const { return {width, height}; }
};

// Origin at the bottom left, except in pictures, whose rows run down.
struct Rect {
    Vec2 origin;
    Size size;

    constexpr Rect() = default;
    constexpr Rect(float x, float y, float w, float h) : origin(x, y), size(w, h) {}
    constexpr Rect(Vec2 o, Size s) : origin(o), size(s) {}

    constexpr bool operator==(const Rect&) const = default;
    constexpr float minX() const { return origin.x; }
    constexpr float minY() const { return origin.y; }
    constexpr float midX() const { return origin.x + size.width / 2; }
    constexpr float midY() const { return origin.y + size.height / 2; }
    constexpr float maxX() const { return origin.x + size.width; }
    constexpr float maxY() const { return origin.y + size.height; }
    constexpr Vec2 center() const { return {midX(), midY()}; }

    // All edges count as inside, so a point on the side shared by two boxes is in both.
    constexpr bool contains(Vec2 p) const {
        return p.x >= minX() && p.x <= maxX() && p.y >= minY() && p.y <= maxY();
    }
    // Touching is enough: boxes from 0 to 10 and from 10 to 20 intersect, although their
    // intersection has no width.
    constexpr bool intersects(const Rect& o) const {
        return o.maxX() >= minX() && o.minX() <= maxX() && o.maxY() >= minY() && o.minY() <= maxY();
    }
    // A box of no size still counts with its origin. Joining (10, 10, 5, 5) with a default Rect
    // gives (0, 0, 15, 15), so a running union should start from a real box.
    constexpr Rect unionWith(const Rect& o) const {
        const float x = std::min(minX(), o.minX()), y = std::min(minY(), o.minY());
        return {x, y, std::max(maxX(), o.maxX()) - x, std::max(maxY(), o.maxY()) - y};
    }
    // Of no size where the two don't meet.
    constexpr Rect intersection(const Rect& o) const {
        // The larger of the lower edges is the origin even where the boxes lie apart. For x from 0
        // to 10 and from 20 to 25 it is 20, and the width 10 - 20 is raised to 0.
        const float x = std::max(minX(), o.minX()), y = std::max(minY(), o.minY());
        return {x, y, std::max(0.0f, std::min(maxX(), o.maxX()) - x), std::max(0.0f, std::min(maxY(), o.maxY()) - y)};
    }
};

struct Vec3 {
    float x = 0, y = 0, z = 0;
    constexpr bool operator==(const Vec3&) const = default;
};

// Four columns, as GL takes them.
struct Mat4 {
    // The unit matrix, on which the factories and the short way in placing build. Elements 12 to
    // 14 hold the translation.
    alignas(16) std::array<float, 16> m{1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1};

    bool operator==(const Mat4&) const = default;
    Mat4 operator*(const Mat4& right) const;
    Mat4& operator*=(const Mat4& right) { return *this = *this * right; }
    Mat4 inverse() const; // the unit matrix where there is none

    // The product with a node's own placement, which nearly always keeps to the plane and then costs a third.
    Mat4 placing(const Mat4& local) const {
        const auto& l = local.m;
        // These three are what local adds to z from x, y and its translation. If one is set, the
        // full product is needed.
        if (l[2] != 0 || l[6] != 0 || l[14] != 0) return *this * local;
        Mat4 product;
        // Here local's third column and last row are taken to be those of the unit matrix, without
        // a check. Hence this matrix's third column passes through unchanged, and a local that
        // scales z must go through operator* instead.
        for (size_t i = 0; i < 4; ++i) {
            product.m[i] = m[i] * l[0] + m[4 + i] * l[1];
            product.m[4 + i] = m[i] * l[4] + m[4 + i] * l[5];
            product.m[8 + i] = m[8 + i];
            product.m[12 + i] = m[i] * l[12] + m[4 + i] * l[13] + m[12 + i];
        }
        return product;
    }

    // Takes the point to lie at z = 0 and drops the resulting z. The last row isn't used and
    // nothing is divided by w, so a perspective matrix needs its own handling.
    Vec2 apply(Vec2 p) const { return {m[0] * p.x + m[4] * p.y + m[12], m[1] * p.x + m[5] * p.y + m[13]}; }
    Vec3 apply(Vec3 p) const {
        return {m[0] * p.x + m[4] * p.y + m[8] * p.z + m[12], m[1] * p.x + m[5] * p.y + m[9] * p.z + m[13],
                m[2] * p.x + m[6] * p.y + m[10] * p.z + m[14]};
    }
    Rect apply(const Rect& box) const; // the upright box around the moved one

    // Leaving out z keeps the transform in the plane: 0 moves nothing and, for scaling, 1 keeps
    // depth.
    static Mat4 translation(float x, float y, float z = 0);
    static Mat4 scaling(float x, float y, float z = 1);
    static Mat4 rotationX(float radians);
    static Mat4 orthographic(float left, float right, float bottom, float top, float near, float far);
};

} // namespace engine
