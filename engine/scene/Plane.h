#pragma once

#include "engine/core/Geometry.h"

#include <optional>

namespace engine {

class Node;

// Where a place in the world lies on a node as it is seen, in the node's own space; nothing where it can't be seen,
// being scaled to nothing or tipped to its edge.
std::optional<Vec2> placeOn(const Node& node, const Vec2& world);

} // namespace engine
