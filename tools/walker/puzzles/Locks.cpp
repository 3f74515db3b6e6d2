#include "Classes/MiniGames/Arcade/MGKatSuitcase.h"
#include "engine/scene/Node.h"
#include "tools/walker/puzzles/Solver.h"

using engine::TouchPhase;
using engine::Vec2;

namespace walker {

namespace {

// Slides the pick under the next pin, or lifts that: by turns with a tap and with a drag.
const Solver<MGKatSuitcase> lockpicking{[](Player& player, const MGKatSuitcase& game) {
    if (game.isTouchLocked()) return player.because("the pick is busy");
    const engine::Node& pick = *game.getNode("lock/lockpick");
    const auto wayToGo = [&] { return (pick.getAnchorPoint().x - game.getNextFixAnchor()) * pick.getContentSize().width; };
    Vec2 finger = sight::middleOf(*game.getNode("lock"));
    if (std::abs(wayToGo()) > 15) {
        player.touch(TouchPhase::Began, finger);
        for (int steps = 0; steps < 100 && std::abs(wayToGo()) > 5; ++steps) {
            player.touch(TouchPhase::Moved, finger += {std::clamp(wayToGo() / 2, -30.0f, 30.0f), 0});
            player.game().step();
        }
        player.touch(TouchPhase::Ended, finger);
    } else if (game.getSecretIndex() % 2 == 0) {
        player.tapAt(finger);
    } else {
        player.slide(std::array{finger, finger + Vec2(0, 300)});
    }
    return true;
}};

} // namespace

} // namespace walker
