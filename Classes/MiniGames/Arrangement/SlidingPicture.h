#pragma once

#include "Classes/MiniGames/Square.h"

#include <map>
#include <vector>

// Numbered tiles on a square grid. One of them stands for the gap.
struct SlidingPicture {
    using Square = squares::Square;

    // In reading order from 1; the tile of that number belongs there.
    int slotNumber(Square square) const { return rows * (rows - 1 - square.row) + square.col + 1; }
    // Pushes the tile, and those before it, into the gap. Answers the squares that have a new tile, from the gap back to that one.
    std::vector<Square> slide(Square square, squares::Way way);
    bool isSolved() const;

    int rows = 0, emptyTile = 0;
    std::map<Square, int> tiles;
};
