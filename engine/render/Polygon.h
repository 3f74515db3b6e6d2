#pragma once

#include "engine/core/Geometry.h"

#include <cstdint>
#include <span>
#include <vector>

namespace engine {

// Cuts the inside of an outline into triangles, three indices each. The outline may be concave and run either way
// round; one that crosses itself still gives triangles, though not a sensible inside.
std::vector<uint16_t> triangulate(std::span<const Vec2> outline);

} // namespace engine
