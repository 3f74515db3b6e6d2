#include "Classes/Locations/Closeups/TriangleLock.h"

#include "corvel/view/BGDHelper.h"
#include "corvel/view/NModuleGraphs.h"
#include "engine/core/Random.h"
#include "engine/scene/Node.h"

#include <cfloat>
#include <numbers>

using engine::Node;
using engine::Vec2;

namespace {

constexpr float scrambledTurn = 95; // degrees

// Anticlockwise about the centre.
float degreeBetweenVecs(const Vec2& centre, const Vec2& from, const Vec2& to) {
    const Vec2 u = from - centre, v = to - centre;
    if (u.length() * v.length() <= FLT_EPSILON) return 0;
    return std::atan2(u.x * v.y - u.y * v.x, u.x * v.x + u.y * v.y) * 180 / std::numbers::pi_v<float>;
}

// The point that must come to lie in the target, in the triangle's own space.
Vec2 tipOf(Node& triangle) {
    NModuleGraphs* graphs = BGDHelper::getModuleGraphs(&triangle, false);
    const sGraphInfo* graph = graphs ? graphs->getGraphInfo("GRAPH") : nullptr;
    if (!graph || graph->nodes.empty()) return {};
    const Vec2& share = graph->nodes.rbegin()->second.percentPos;
    return {share.x * triangle.getContentSize().width, share.y * triangle.getContentSize().height};
}

} // namespace

void triangleLock::scramble(const std::array<Node*, 3>& triangles) {
    const auto draw = [] { return engine::randomInt(0, 1) == 1; };
    const bool first = draw(), second = draw(), isClockwise[]{first, second, first == second ? !first : draw()};
    for (size_t i = 0; i < triangles.size(); ++i)
        if (Node* node = triangles[i]) node->setRotation(node->getRotation() + (isClockwise[i] ? scrambledTurn : -scrambledTurn));
}

void triangleLock::turn(Node& triangle, const Vec2& from, const Vec2& to) {
    const Vec2 axle = triangle.getParent()->convertToWorldSpace(triangle.getPosition());
    triangle.setRotation(std::fmod(triangle.getRotation() - degreeBetweenVecs(axle, from, to), 360.0f));
}

bool triangleLock::pointsInto(Node* triangle, const Node* target) {
    return triangle && target && target->getBoundingBox().contains(target->getParent()->convertToNodeSpace(triangle->convertToWorldSpace(tipOf(*triangle))));
}
