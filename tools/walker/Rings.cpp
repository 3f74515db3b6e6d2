// What is turned by a finger going round.

#include "corvel/nodes/BSpineAnimation.h"
#include "tools/walker/Player.h"
#include "tools/walker/Walkthrough.h"

#include <cmath>
#include <numbers>

namespace walker {
namespace {

// Clockwise, from the top.
void goRound(Player& player, const engine::Node& catcher, float turns) {
    constexpr int steps = 16;
    const engine::Vec2 middle = catcher.getContentSize().toVec() / 2;
    std::vector<engine::Vec2> path;
    for (int step = 0; step <= steps; ++step) {
        const float angle = 2 * std::numbers::pi_v<float> * turns * static_cast<float>(step) / steps;
        path.push_back(catcher.convertToWorldSpace(middle + engine::Vec2(std::sin(angle), std::cos(angle)) * (middle.x * 0.85f)));
    }
    player.slide(path, 1);
}

// A ring whose angle is the time of its skeleton's track. From wherever it stands, so that the line can be played again.
const Verb turnRing{"turn", "RING by CATCHER to DEGREES", [](Player& player, const Verb::Words& words) {
    return player.attempt(words[0], [&] {
        const engine::Node* catcher = player.reach(words[2]);
        const auto* ring = catcher ? dynamic_cast<const BSpineAnimation*>(player.reach(words[0])) : nullptr;
        if (!ring || ring->getMaxTrackTime() <= 0) return false;
        goRound(player, *catcher, std::strtof(words[4].c_str(), nullptr) / 360 - ring->getCurTrackTime() / ring->getMaxTrackTime());
        return true;
    });
}};

const Verb upright{"upright", "THING by CATCHER", [](Player& player, const Verb::Words& words) {
    return player.attempt(words[0], [&] {
        const engine::Node *catcher = player.reach(words[2]), *thing = catcher ? player.reach(words[0]) : nullptr;
        if (thing) goRound(player, *catcher, -thing->getRotation() / 360);
        return thing != nullptr;
    });
}};

} // namespace
} // namespace walker
