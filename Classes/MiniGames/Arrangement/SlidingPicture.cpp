#include "Classes/MiniGames/Arrangement/SlidingPicture.h"

#include <algorithm>

std::vector<squares::Square> SlidingPicture::slide(Square square, squares::Way way) {
    std::vector<Square> chain;
    for (; tiles.contains(square) && tiles[square] != emptyTile; square = square.next(way)) chain.push_back(square);
    if (chain.empty() || !tiles.contains(square)) return {};
    chain.push_back(square);
    std::ranges::reverse(chain);
    for (size_t i = 1; i < chain.size(); ++i) std::swap(tiles[chain[i - 1]], tiles[chain[i]]);
    return chain;
}

bool SlidingPicture::isSolved() const {
    return std::ranges::all_of(tiles, [this](const auto& cell) { return cell.second == slotNumber(cell.first); });
}
