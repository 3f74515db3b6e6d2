#include "engine/scene/Plane.h"

#include "engine/scene/Node.h"

namespace engine {

std::optional<Vec2> placeOn(const Node& node, const Vec2& world) {
    // Looked at from above, a tipped node is a flat one of another shape.
    const auto& m = node.getNodeToWorldTransform().m;
    const float determinant = m[0] * m[5] - m[4] * m[1];
    if (std::abs(determinant) < 1e-9f) return std::nullopt;
    const Vec2 from = world - Vec2(m[12], m[13]);
    return Vec2(from.x * m[5] - from.y * m[4], from.y * m[0] - from.x * m[1]) / determinant;
}

} // namespace engine
