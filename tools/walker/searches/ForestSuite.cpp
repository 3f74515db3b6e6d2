#include "Classes/HiddenObjects/Rooms/ForestSuite/CapPuzzle.h"
#include "Classes/Nodes/QVCatcherNode.h"
#include "tools/walker/Player.h"
#include "tools/walker/Search.h"
#include "tools/walker/Sight.h"

namespace walker {

namespace {

bool slidePiece(Player& player) {
    const capPuzzle::Step* step = capPuzzle::nextStep();
    const auto* catcher = dynamic_cast<QVCatcherNode*>(sight::find("cr_cap_swipe"));
    if (!step || !catcher) return false;
    std::vector<engine::Vec2> path;
    for (const auto& point : catcher->getGestures().at("GE_" + std::to_string(step->from) + "_" + std::to_string(step->to)).points)
        path.push_back(catcher->convertToWorldSpace(point.position));
    player.slide(path);
    player.game().pass(0.5);
    return true;
}

const Knack cap{"HO_FOREST_SUITE", "cu_balls", slidePiece};

} // namespace

} // namespace walker
