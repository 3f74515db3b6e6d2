#pragma once

#include "Classes/MiniGames/Square.h"

#include <optional>
#include <set>
#include <vector>

// Squares with walls between some of them, on which all chips are pushed at once.
struct ChipBoard {
    using Square = squares::Square;
    using Chips = std::vector<Square>;

    // Answers the side of the first square that it stands on, unless it is there already or can't be.
    std::optional<squares::Way> addWall(Square first, Square second);
    // Each chip goes one square, where no wall is in the way and no chip that can't.
    Chips pushed(const Chips& chips, squares::Way way) const;

    int rows = 0, cols = 0;
    std::set<std::pair<Square, squares::Way>> walls;
};
