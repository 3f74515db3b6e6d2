#include "Classes/MiniGames/Papers/MGCompareHandwriting.h"
#include "Classes/MiniGames/Papers/MGVentMaps.h"
#include "engine/input/EventDispatcher.h"
#include "engine/scene/Node.h"
#include "engine/scene/Stage.h"
#include "tools/walker/puzzles/Solver.h"

using engine::Node;
using engine::TouchPhase;
using engine::Vec2;

namespace walker {

namespace {

// From a place round the centre, so many degrees clockwise.
std::vector<Vec2> arc(const Vec2& centre, const Vec2& from, float degrees) {
    constexpr int steps = 16;
    std::vector<Vec2> places;
    for (int step = 0; step <= steps; ++step) {
        const float angle = (from - centre).angle() - engine::radians(degrees) * static_cast<float>(step) / steps;
        places.push_back(centre + Vec2(std::cos(angle), std::sin(angle)) * from.distance(centre));
    }
    return places;
}

void turnWithTwoFingers(Player& player, const Vec2& centre, float degrees) {
    const std::vector<Vec2> places = arc(centre, centre + Vec2(100, 0), degrees);
    const auto both = [&](TouchPhase phase, const Vec2& place) {
        player.touch(phase, place);
        engine::Stage::get().events().touch(phase, 1, centre * 2 - place);
        player.game().step();
    };
    both(TouchPhase::Began, places.front());
    for (const Vec2& place : places) both(TouchPhase::Moved, place);
    both(TouchPhase::Ended, places.back());
}

float turnNeeded(const Node& paper, float angle) { return std::remainder(angle - paper.getRotation(), 360.0f); }

const Solver<MGCompareHandwriting> handwriting{[](Player& player, const MGCompareHandwriting& game) {
    if (!game.isAtRest() || game.getUnfound().empty()) return player.because("the letter is moving");
    const MGCompareHandwriting::Fragment& fragment = game.getFragment(game.getUnfound().back()); // the last ones lie on their sides
    const Node &letter = *game.getNode("letter"), &sample = *fragment.onLetter.front();
    const Vec2 grip = sight::middleOf(letter);
    // A letter that was left a little askew matches as it lies, and so short a turn wouldn't begin.
    if (const float turn = turnNeeded(letter, sample.getRotation()); std::abs(turn) > 8) turnWithTwoFingers(player, grip, turn);
    else player.slide(std::array{grip, grip + sight::middleOf(*fragment.onNote.front()) - sight::middleOf(sample)});
    return true;
}};

// Lays a page on its outline, and then turns it: by turns with two fingers and by its handle.
const Solver<MGVentMaps> ventMaps{[](Player& player, const MGVentMaps& game) {
    const std::vector<MGVentMaps::sPagePanel>& pages = game.getPages();
    if (std::ranges::any_of(pages, [](const auto& each) { return each.page->getNumberOfRunningActions() > 0; })) return player.because("a page is moving");
    const auto next = std::ranges::find(pages, false, &MGVentMaps::sPagePanel::isPlaced);
    if (next == pages.end()) return player.because("there is no page left");
    const Vec2 middle = sight::middleOf(*next->page), target = sight::middleOf(*next->outline);
    const float turn = turnNeeded(*next->page, 0);
    const Node* handle = sight::find("rotation_icon", next->page);
    if (middle.distance(target) > 20 || std::abs(turn) < 1) player.slide(std::array{middle, target});
    else if (handle && (next - pages.begin()) % 2 == 0) player.slide(arc(middle, sight::middleOf(*handle), turn));
    else turnWithTwoFingers(player, middle, turn);
    return true;
}};

} // namespace

} // namespace walker
