#pragma once

#include "Classes/MiniGames/Square.h"

#include <optional>
#include <string>

// Tiles that glide until something stops them. Both texts have a letter for each cell, row after row from the top.
struct GlidingTiles {
    static constexpr char none = '*';

    // Answers the cell that the tile has reached; none where it can't move.
    std::optional<size_t> glide(char tile, squares::Way way);
    // The tile "x" belongs on a target "x", every other on an "o".
    bool isHome(size_t cell) const { return tiles[cell] != none && field[cell] == (tiles[cell] == 'x' ? 'x' : 'o'); }
    bool isSolved() const;

    size_t cols = 0;
    std::string field; // "#" is a wall
    std::string tiles;
};
