#include "Classes/MiniGames/Arcade/MGFreddieGame.h"
#include "Classes/MiniGames/Arcade/MGManualLinkingOld.h"
#include "Classes/MiniGames/Arcade/MGMazePuzzle.h"
#include "Classes/MiniGames/Arcade/MGRadio.h"
#include "Classes/MiniGames/Arrangement/MGCrackTheSafe.h"
#include "tools/walker/GameRun.h"
#include "tools/walker/Sight.h"
#include "tools/walker/puzzles/Solver.h"

using engine::TouchPhase;
using engine::Vec2;

namespace walker {
namespace {

// Drags one knob to the translator; the last cell is a tap on its track.
const Solver<MGRadio> tuning{[](Player& player, const MGRadio& game) {
    if (game.isBusy() || !game.getTarget()) return player.because("the radio is busy");
    const Vec2 way = game.getNode("background")->convertToWorldSpace(*game.getTarget()) - sight::middleOf(*game.getNode("signal"));
    const bool across = std::abs(way.x) > 5;
    const Vec2 knob = sight::middleOf(*game.getNode(across ? "h_round" : "v_round")), along = across ? Vec2(way.x, 0) : Vec2(0, way.y);
    if (along.length() < 100) player.tapAt(knob + along.normalized() * 120);
    else player.slide(std::array{knob, knob + along - along.normalized() * 80});
    return true;
}};

// Presses the button that is offered, or dodges the obstacles of one step.
const Solver<MGFreddieGame> driving{[](Player& player, const MGFreddieGame& game) {
    using enum MGFreddieGame::eRoadSideType;
    for (const char* button : {"start_btn_cr", "resume_btn_cr", "cr_to_start", "cr_restart"})
        if (game.getCatcherEnabled(button)) return player.tap(button);
    const int step = game.getStepsCount();
    const Vec2 finger = sight::middleOf(*game.getNode("controls"));
    const auto isOver = [&] {
        const auto side = game.getCarSide();
        if (!game.isThreatened(side)) return game.getStepsCount() != step || game.isMGComplete() || game.getHP() < 1;
        const bool toLeft = side == RS_RIGHT || (side == RS_MIDDLE && !game.isThreatened(RS_LEFT));
        player.slide(std::array{finger, finger + Vec2(toLeft ? -200 : 200, 0)}, 0.1);
        return false;
    };
    return player.game().passUntil(isOver) || player.because("the road stands still");
}};

// Tries every sum of pulls, and makes the first pull of the one that opens the safe.
const Solver<MGCrackTheSafe> safecracking{[](Player& player, const MGCrackTheSafe& game) {
    for (int trial = 0; trial < 5 * 5 * 5 * 5; ++trial) {
        const std::array pulls{trial % 5 - 2, trial / 5 % 5 - 2, trial / 25 % 5 - 2, trial / 125 - 2};
        auto sets = game.getPictureSets();
        for (size_t handle = 0; handle < pulls.size(); ++handle)
            for (size_t set = 0; set < sets.size(); ++set) sets[set].turn(pulls[handle] * game.getMovingSchemes()[handle][set]);
        const auto pull = std::ranges::find_if(pulls, [](int steps) { return steps != 0; });
        if (pull == pulls.end() || std::ranges::any_of(sets, [](const auto& set) { return set.stepsToGo() != 0; })) continue;
        const Vec2 handle = sight::middleOf(*game.getNode("cr_" + std::to_string(pull - pulls.begin() + 1)));
        player.slide(std::array{handle, handle + Vec2(0, *pull > 0 ? 200 : -200)});
        return true;
    }
    return player.because("no pulls open the safe");
}};

// A slow quarter turn: the ring anticlockwise, the disc clockwise.
const Solver<MGMazePuzzle> maze{[](Player& player, const MGMazePuzzle& game) {
    const bool isInside = game.isBallInInnerCircle();
    const engine::Node& ring = *game.getNode(isInside ? "lock_2" : "lock_1");
    const Vec2 centre = sight::middleOf(ring);
    const float radius = 0.8f * centre.distance(ring.convertToWorldSpaceFromAnchor({ring.getContentSize().width / 2, 0}));
    std::vector<Vec2> path;
    for (float angle = 0; angle < 1.6f; angle += 0.1f) path.push_back(centre + Vec2(std::cos(angle), std::sin(isInside ? -angle : angle)) * radius);
    player.slide(path, 2.2);
    return true;
}};

const Solver<MGManualLinkingOld> linking{[](Player& player, const MGManualLinkingOld& game) {
    const engine::Node* icon = game.findCorrectIcon();
    if (icon) player.tapAt(sight::middleOf(*icon));
    return icon || player.because("no right icon shows");
}};

} // namespace
} // namespace walker
