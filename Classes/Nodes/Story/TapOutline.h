#pragma once

#include "corvel/view/BGDInfo.h"

namespace engine {
class Node;
}

// The polygon "POLY" of a node's view says where the node can be tapped.
namespace tapOutline {

// From the view's fractions to the node's points; once its size is final.
void prepare(engine::Node& node);
// Null where there is none, or it has no corners.
const BGDPoly* find(engine::Node& node);
// Inside the polygon, or inside the node's rectangle where it has none.
bool contains(engine::Node& node, const engine::Vec2& world);

} // namespace tapOutline
