#include "Classes/MiniGames/Circuits/ChipBoard.h"

#include <algorithm>

using squares::Way;

std::optional<Way> ChipBoard::addWall(Square first, Square second) {
    if (first == second || !first.isWithin(rows, cols) || !second.isWithin(rows, cols)) return std::nullopt;
    const auto side = [](Square from, Square to) {
        if (from.col != to.col) return from.col < to.col ? Way::Right : Way::Left;
        return from.row < to.row ? Way::Up : Way::Down;
    };
    const std::pair front(first, side(first, second)), back(second, side(second, first));
    if (walls.contains(front) || walls.contains(back)) return std::nullopt;
    walls.insert({front, back});
    return front.second;
}

ChipBoard::Chips ChipBoard::pushed(const Chips& chips, Way way) const {
    const auto canMove = [&](Square square) {
        for (; square.isWithin(rows, cols); square = square.next(way)) {
            if (std::ranges::find(chips, square) == chips.end()) return true;
            if (walls.contains({square, way})) break;
        }
        return false;
    };
    Chips moved = chips;
    for (Square& chip : moved)
        if (canMove(chip)) chip = chip.next(way);
    return moved;
}
