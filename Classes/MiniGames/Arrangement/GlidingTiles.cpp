/*
 * Slides a tile across a grid stored as flat text, and tests whether all tiles are home.
 */
#include "Classes/MiniGames/Arrangement/GlidingTiles.h"

#include <utility>

using squares::Way;

std::optional<size_t> GlidingTiles::glide(char tile, Way way) {
    const size_t start = tiles.find(tile);
    if (tile == none || start == std::string::npos) return std::nullopt;
    size_t cell = start;
    for (;;) {
        const size_t col = cell % cols;
        // The edge is tested before the next index is taken, since cell - cols would wrap around
        // below zero. With 3 columns and 9 cells, cell 5 can't go right and cell 7 can't go down.
        if (way == Way::Left ? col == 0 : way == Way::Right ? col + 1 == cols : way == Way::Up ? cell < cols : cell + cols >= tiles.size()) break;
        const size_t next = way == Way::Left ? cell - 1 : way == Way::Right ? cell + 1 : way == Way::Up ? cell - cols : cell + cols;
        if (field[next] == '#' || tiles[next] != none) break;
        cell = next;
    }
    if (cell == start) return std::nullopt;
    std::swap(tiles[start], tiles[cell]);
    return cell;
}

bool GlidingTiles::isSolved() const {
    for (size_t cell = 0; cell < tiles.size(); ++cell)
        if (tiles[cell] != none && !isHome(cell)) return false;
    return true;
}
