#pragma once

#include "engine/core/Geometry.h"

#include <span>
#include <vector>

// Which gears grip each other, and which way they turn.
namespace gears {

struct Wheel {
    engine::Vec2 centre;
    float radius = 0; // to the tips of the teeth
    bool placed = true;
};

// They overlap, but by less than a tooth is deep.
bool meshes(const Wheel& a, const Wheel& b, float toothDepth);
bool collides(const Wheel& a, const Wheel& b, float toothDepth);

// For each wheel: 1 where it turns as the driver does, -1 the other way, 0 not at all.
std::vector<int> drive(std::span<const Wheel> wheels, size_t driver, float toothDepth);

// The shortest turn to the rest angle, or to whole teeth from it; backwards where both are as far.
float remainShift(float rotation, float restAngle, float degreePerTooth);

} // namespace gears
