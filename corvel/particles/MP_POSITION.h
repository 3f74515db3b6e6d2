/*
 * Gives three floats the arithmetic of vectors: sums, differences, dot and cross products, length
 * and scaling to length 1. The operations that change an object build the whole result before
 * storing it, so an operand may be the object itself.
 */
#pragma once

#include "engine/core/Geometry.h"

// A place or a way in space.
struct MP_POSITION {
    float x = 0, y = 0, z = 0;

    constexpr MP_POSITION() = default;
    constexpr MP_POSITION(float x_, float y_, float z_ = 0) : x(x_), y(y_), z(z_) {}
    // Implicit: a flat place passes for one in space, with z 0.
    constexpr MP_POSITION(const engine::Vec2& place) : x(place.x), y(place.y) {}

    constexpr bool operator==(const MP_POSITION&) const = default;
    constexpr MP_POSITION operator+(const MP_POSITION& o) const { return {x + o.x, y + o.y, z + o.z}; }
    constexpr MP_POSITION operator-(const MP_POSITION& o) const { return {x - o.x, y - o.y, z - o.z}; }
    constexpr MP_POSITION& operator+=(const MP_POSITION& o) { return *this = *this + o; }
    constexpr MP_POSITION& operator-=(const MP_POSITION& o) { return *this = *this - o; }

    constexpr float Dot(const MP_POSITION& o) const { return x * o.x + y * o.y + z * o.z; }
    float Length() const { return std::sqrt(Dot(*this)); }
    // Nothing stays nothing.
    void Normalize() {
        // (3, 0, 4) has length 5 and becomes (0.6, 0, 0.8); the test keeps length 0 from dividing.
        if (const float length = Length(); length > 0) *this = {x / length, y / length, z / length};
    }
    // Becomes a x b.
    constexpr void Cross(const MP_POSITION& a, const MP_POSITION& b) {
        *this = {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
    }
};
