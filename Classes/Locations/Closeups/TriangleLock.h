#pragma once

#include "engine/core/Geometry.h"

#include <array>

namespace engine {
class Node;
}

// The lock of the Admiral's stash: three triangles, each to be turned until its tip points at its mark.
namespace triangleLock {

// Each by 95 degrees, but never all three the same way.
void scramble(const std::array<engine::Node*, 3>& triangles);
// As far as a finger has gone round it between two places on the screen.
void turn(engine::Node& triangle, const engine::Vec2& from, const engine::Vec2& to);
// The tip is the last point of the triangle's "GRAPH".
bool pointsInto(engine::Node* triangle, const engine::Node* target);

} // namespace triangleLock
