#pragma once

#include "engine/core/Geometry.h"

#include <array>
#include <compare>
#include <string>

// Places and ways on a board of squares.
namespace squares {

enum class Way { Left, Right, Up, Down };
inline constexpr std::array ways{Way::Left, Way::Right, Way::Up, Way::Down};

// As the names of nodes and tracks have it.
inline std::string sideName(Way way) { return std::array{"left", "right", "top", "bottom"}[static_cast<size_t>(way)]; }

// Of a swipe; an exact diagonal is vertical.
inline Way wayOf(const engine::Vec2& swipe) {
    if (std::abs(swipe.x) > std::abs(swipe.y)) return swipe.x > 0 ? Way::Right : Way::Left;
    return swipe.y > 0 ? Way::Up : Way::Down;
}

// Rows count from the bottom.
struct Square {
    int row = 0, col = 0;

    auto operator<=>(const Square&) const = default;
    Square next(Way way) const { return {row + (way == Way::Up) - (way == Way::Down), col + (way == Way::Right) - (way == Way::Left)}; }
    bool isWithin(int rows, int cols) const { return row >= 0 && row < rows && col >= 0 && col < cols; }
    std::string name() const { return std::to_string(row) + "_" + std::to_string(col); }
};

} // namespace squares
