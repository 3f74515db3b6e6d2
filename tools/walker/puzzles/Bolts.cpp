#include "Classes/MiniGames/Locks/MGMetalBoxLock.h"
#include "Classes/MiniGames/Locks/MGOverseersBookLock.h"
#include "tools/walker/puzzles/Solver.h"

#include <deque>

using engine::TouchPhase;
using engine::Vec2;

namespace walker {

namespace {

// --- The book

struct Slide {
    size_t block;
    int cells;
};

// The first of the fewest that open it.
std::optional<Slide> firstSlide(const BlockField& start) {
    std::set<std::string> seen{start.saveFieldToStr()};
    for (std::deque<std::pair<BlockField, std::optional<Slide>>> waiting{{start, {}}}; !waiting.empty(); waiting.pop_front()) {
        const auto& [field, first] = waiting.front();
        for (size_t block = 0; block < field.getBlocks().size(); ++block)
            for (auto [cells, most] = field.getRange(block); cells <= most; ++cells) {
                if (cells == 0) continue;
                BlockField next = field;
                next.slide(block, cells);
                const Slide slide = first.value_or(Slide{block, cells});
                if (next.isOpen()) return slide;
                if (seen.insert(next.saveFieldToStr()).second) waiting.emplace_back(std::move(next), slide);
            }
    }
    return std::nullopt;
}

const Solver<MGOverseersBookLock> bookLock{[](Player& player, const MGOverseersBookLock& game) {
    if (game.isResetting()) return player.because("the bolts are being put back");
    const std::optional<Slide> slide = firstSlide(game.getField());
    if (!slide) return player.because("the lock can't be opened");
    player.slide(std::array{game.getWorldPos(slide->block, 0), game.getWorldPos(slide->block, slide->cells)});
    player.game().pass(0.2);
    return true;
}};

// --- The box

using Lines = MirroredLines;

// Where the tip is led next, up to its place in the exit.
bool findWay(const Lines& lines, std::vector<Vec2>& way) {
    for (const Lines::eDirection direction : {Lines::DIRECTION_LEFT, Lines::DIRECTION_RIGHT, Lines::DIRECTION_UP, Lines::DIRECTION_DOWN}) {
        const Lines::sLocation last = lines.getPath().back(), next = Lines::neighbour(last, direction);
        if (!lines.isFree(next) && lines.borderSide(last) != direction) continue;
        Lines longer = lines;
        way.push_back(lines.positionOf(next));
        longer.follow(way.back(), way.back().distance(lines.getTip()), true);
        if (longer.isSolved() || (longer.getPath().back() == next && findWay(longer, way))) return true;
        way.pop_back();
    }
    return false;
}

// One move is one stage.
const Solver<MGMetalBoxLock> metalBox{[](Player& player, const MGMetalBoxLock& game) {
    if (!game.takesInput()) return player.because("the lock is changing");
    const Lines& lines = game.getLines();
    if (lines.getHeading() != Lines::DIRECTION_NONE) return player.tap("cr_reset");
    std::vector<Vec2> way;
    if (!findWay(lines, way)) return player.because("the stage can't be solved");
    player.touch(TouchPhase::Began, game.toWorld(lines.getTip()));
    for (const Vec2& point : way) {
        player.touch(TouchPhase::Moved, game.toWorld(point));
        player.game().passUntil([&] { return lines.isSolved() || lines.positionOf(lines.getPath().back()) == point; }, 2);
        player.game().step();
    }
    player.touch(TouchPhase::Ended, game.toWorld(way.back()));
    return true;
}};

} // namespace

} // namespace walker
