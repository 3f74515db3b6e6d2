#include "engine/scene/Node.h"
#include "tools/walker/Player.h"
#include "tools/walker/Search.h"
#include "tools/walker/Sight.h"

#include <cmath>
#include <numbers>

using engine::Vec2;

namespace walker {

namespace {

// The finger goes round a triangle's middle until that is upright.
bool turnTriangle(Player& player) {
    for (const char* name : {"up_triangle", "left_triangle", "right_triangle"}) {
        const engine::Node* triangle = sight::find(name);
        if (!triangle || !triangle->isVisible() || triangle->getRotation() == 0) continue;
        constexpr int steps = 8;
        const Vec2 middle = sight::middleOf(*triangle);
        const float radius = middle.distance(triangle->convertToWorldSpace({})) / 2, turn = triangle->getRotation() * std::numbers::pi_v<float> / 180;
        std::vector<Vec2> path;
        for (int step = 0; step <= steps; ++step) path.push_back(middle + Vec2(std::cos(turn * step / steps), std::sin(turn * step / steps)) * radius);
        player.slide(path, 0.5);
        player.game().pass(0.3);
        return true;
    }
    return false;
}

const Knack triangles{"HO_CASTLE_SUITE", "cu_hidden_stash", turnTriangle};

} // namespace

} // namespace walker
