#pragma once

#include "Classes/Sessions/Scripts/Saved.h"

// A butterfly and a snake must change places. The positions 1, 3 and 4 are joined only through the middle one.
namespace capPuzzle {

inline constexpr int middle = 2;

struct Piece {
    const char *node, *solvedNode;
    Saved<int> position;
    int goal;

    bool isHome() const { return position == goal; }
};
inline constexpr Piece butterfly{"loc2_b", "loc2_b_4", {"BUTTERFLY_POS", 4}, 1}, snake{"loc1_s", "loc1_s_4", {"SNAKE_POS", 1}, 4};

inline bool isSolved() { return butterfly.isHome() && snake.isHome(); }

// The shortest way, from the start.
inline constexpr struct Step {
    int snake, butterfly, from, to;
} solution[]{{1, 4, 1, 2}, {2, 4, 2, 3}, {3, 4, 4, 2}, {3, 2, 2, 1}, {3, 1, 3, 2}, {2, 1, 2, 4}};

// Null where the pieces stand off that way.
inline const Step* nextStep() {
    for (const Step& step : solution)
        if (snake.position == step.snake && butterfly.position == step.butterfly) return &step;
    return nullptr;
}

} // namespace capPuzzle
