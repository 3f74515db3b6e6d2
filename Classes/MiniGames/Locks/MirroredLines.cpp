/*
 * Tracks a line drawn over a grid of points while a second line is derived from it by mirroring,
 * never stored. follow may first turn the tip on a point, then grows or shrinks the line towards
 * the target. path_ holds the points reached, and heading_ with progress_ places the tip beyond
 * the last of them. The exit state is worked out from these on request, so nothing needs to be
 * kept in step.
 */
#include "Classes/MiniGames/Locks/MirroredLines.h"

#include <algorithm>

using engine::Vec2;

MirroredLines::MirroredLines(int rows, int cols, const std::vector<std::vector<std::string>>& codes, const Measures& measures)
    : rows_(rows), cols_(cols), measures_(measures) {
    for (int row = 0; row < rows; ++row) {
        // The codes list the top row first while row 0 is at the bottom: with 5 rows, row 0 reads
        // codes[4].
        const auto listed = static_cast<size_t>(rows - 1 - row);
        if (listed >= codes.size() || std::ssize(codes[listed]) < cols) continue;
        for (int col = 0; col < cols; ++col) {
            const std::string& code = codes[listed][static_cast<size_t>(col)];
            // The third character must be there, though it isn't read.
            if (code.size() != 3) continue;
            const eKind kind = code[0] == 's' ? POINT_ENTER : code[0] == 'e' ? POINT_EXIT : code[0] == 'd' ? POINT_DOT : POINT_EMPTY;
            if (kind != POINT_EMPTY) marks_.push_back({{row, col}, kind, code[1] == 'b' ? COLOR_BLUE : COLOR_GREEN});
            // Without a blue enter path_ stays empty, and follow then does nothing.
            if (kind == POINT_ENTER && code[1] == 'b') path_ = {{row, col}};
        }
    }
}

// --- The grid

MirroredLines::eDirection MirroredLines::getRevertedDirection(eDirection direction) {
    // Indexed by the enum's value, as in unitOf, so both tables must keep the order of eDirection.
    return std::array{DIRECTION_NONE, DIRECTION_RIGHT, DIRECTION_LEFT, DIRECTION_DOWN, DIRECTION_UP}[direction];
}

// The longer axis decides: a way of (3, -5) is down.
MirroredLines::eDirection MirroredLines::getDirectionFromTwoPos(const Vec2& a, const Vec2& b) {
    const Vec2 way = b - a;
    if (std::abs(way.x) > std::abs(way.y)) return way.x < 0 ? DIRECTION_LEFT : DIRECTION_RIGHT;
    if (std::abs(way.y) > std::abs(way.x)) return way.y < 0 ? DIRECTION_DOWN : DIRECTION_UP;
    return DIRECTION_NONE;
}

Vec2 MirroredLines::unitOf(eDirection direction) { return std::array{Vec2(), Vec2(-1, 0), Vec2(1, 0), Vec2(0, 1), Vec2(0, -1)}[direction]; }

MirroredLines::sLocation MirroredLines::neighbour(sLocation from, eDirection direction) {
    return {from.row + static_cast<int>(unitOf(direction).y), from.col + static_cast<int>(unitOf(direction).x)};
}

// A corner belongs to two sides but gets one, by the order of the tests: the bottom wins over the
// left, and the left over the top.
MirroredLines::eDirection MirroredLines::borderSide(sLocation at) const {
    if (at.row == 0) return DIRECTION_DOWN;
    if (at.col == 0) return DIRECTION_LEFT;
    if (at.row == rows_ - 1) return DIRECTION_UP;
    return at.col == cols_ - 1 ? DIRECTION_RIGHT : DIRECTION_NONE;
}

Vec2 MirroredLines::positionOf(sLocation at) const { return {measures_.pitch.x * static_cast<float>(at.col), measures_.pitch.y * static_cast<float>(at.row)}; }

const MirroredLines::Mark* MirroredLines::markAt(sLocation at) const {
    const auto mark = std::ranges::find(marks_, at, &Mark::location);
    return mark == marks_.end() ? nullptr : &*mark;
}

// --- What the lines hold

MirroredLines::eDirection MirroredLines::cameInto(size_t index) const {
    return index == 0 ? DIRECTION_NONE : getDirectionFromTwoPos(positionOf(path_[index - 1]), positionOf(path_[index]));
}

MirroredLines::eColor MirroredLines::holderOf(sLocation at) const {
    return std::ranges::count(path_, at) ? COLOR_BLUE : std::ranges::count(path_, mirror(at)) ? COLOR_GREEN : COLOR_NONE;
}

// In the middle of an odd grid the two would meet.
bool MirroredLines::isFree(sLocation at) const { return isInside(at) && holderOf(at) == COLOR_NONE && at != mirror(at); }

bool MirroredLines::hasAllDots(eColor color) const {
    return std::ranges::all_of(marks_, [&](const Mark& mark) { return mark.kind != POINT_DOT || mark.color != color || holderOf(mark.location) == color; });
}

// The green line runs the opposite way, so blue may also go up and off the grid where green's end
// has an exit at the bottom. Needs a path that isn't empty.
bool MirroredLines::leadsOut(eDirection direction) const {
    const auto isExit = [this](sLocation at) { return markAt(at) && markAt(at)->kind == POINT_EXIT; };
    const sLocation last = path_.back();
    return (isExit(last) && borderSide(last) == direction) || (isExit(mirror(last)) && borderSide(mirror(last)) == getRevertedDirection(direction));
}

MirroredLines::eExitState MirroredLines::getExitState(eColor exit) const {
    if (path_.empty() || !leadsOut(heading_) || progress_ < measures_.exitDepth) return EXIT_IDLE;
    // An exit reached by the line of the other colour is wrong, and so is one reached by its own
    // line before its dots are collected.
    for (const sLocation end : {path_.back(), mirror(path_.back())})
        if (const Mark* mark = markAt(end); mark && mark->kind == POINT_EXIT && mark->color == exit)
            return holderOf(end) == exit && hasAllDots(exit) ? EXIT_COMPLETE : EXIT_WRONG;
    return EXIT_IDLE;
}

// --- Drawing

void MirroredLines::clear() {
    if (!path_.empty()) path_.resize(1);
    heading_ = DIRECTION_NONE;
    progress_ = 0;
}

bool MirroredLines::follow(const Vec2& target, float step, bool mayTurn) {
    if (path_.empty()) return false;
    if (mayTurn && std::abs(progress_) <= measures_.tolerance) turnTowards(target);
    // The distance to the target along the heading alone. Without a heading the unit is zero, and
    // the tip stays where it is.
    const float ahead = (target - getTip()).dot(unitOf(heading_));
    if (ahead > 0) return grow(std::min(step, ahead));
    if (ahead < 0) shrink(std::min(step, -ahead));
    return false;
}

void MirroredLines::turnTowards(const Vec2& target) {
    const eDirection wanted = getDirectionFromTwoPos(getTip(), target), came = cameInto(path_.size() - 1);
    if (wanted == DIRECTION_NONE || wanted == heading_) return;
    // Going back isn't a new heading: the line keeps the way it came, and follow shrinks it
    // because the target lies behind.
    const bool isBack = wanted == getRevertedDirection(came);
    if (isBack ? heading_ == came : !isInside(neighbour(path_.back(), wanted)) && !leadsOut(wanted)) return;
    heading_ = isBack ? came : wanted;
    progress_ = 0;
}

bool MirroredLines::grow(float distance) {
    const sLocation next = neighbour(path_.back(), heading_);
    // With a pitch of 50 and a tolerance of 5, the next point counts as reached at 45.
    const float before = progress_, reach = pitch() - measures_.tolerance;
    progress_ += distance;
    if (!isInside(next)) {
        progress_ = std::min(progress_, leadsOut(heading_) ? measures_.exitDepth : 0);
    } else if (!isFree(next)) {
        progress_ = std::min(progress_, pitch() - measures_.gap);
        // True only in the call that crosses the reach, so a tip held against a line reports it
        // once.
        return before < reach && progress_ >= reach;
    } else if (progress_ >= reach) {
        path_.push_back(next);
        // At 46 of 50 the progress becomes -4 from the new point, so the tip itself doesn't jump.
        progress_ -= pitch();
    }
    return false;
}

void MirroredLines::shrink(float distance) {
    progress_ -= distance;
    // After a turn the tip first returns to the corner, then takes up the way it came. At the
    // first point that way is none, so the first point is never popped.
    if (const eDirection came = cameInto(path_.size() - 1); heading_ != came) {
        if (progress_ > 0) return;
        heading_ = came;
        progress_ = 0;
    } else if (progress_ < -measures_.tolerance) {
        path_.pop_back();
        // The reverse of the step in grow: -6 becomes 44 beyond the previous point.
        progress_ += pitch();
    }
}
