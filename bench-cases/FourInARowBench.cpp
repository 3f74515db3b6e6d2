/*
 * Times FourBoard's choice of a cell against a hand-written search over a plain array. Both are
 * filled from one picture, so they start from the same position. The search drops a piece of each
 * side into each row, measures the longest line on the whole board and takes the piece out again.
 */
#include "bench-cases/Bench.h"

#include "Classes/MiniGames/Arcade/FourBoard.h"

#include <algorithm>
#include <array>

// The computer's slowest move, where it can neither win nor need block, beside a bare search that tries each row for each side.
static const bench::Case opponent([] {
    constexpr int rows = 7, cells = 6, moves = 500;
    // Rows stand side by side and cells count downwards: cells 0 and 1 are empty everywhere, so a
    // piece dropped into any row lands in cell 1.
    constexpr const char* picture[cells] = {".......", ".......", "OOXXOOX", "XXOOXXO", "OOXXOOX", "XXOOXXO"};
    FourBoard board(rows, cells);
    std::array<std::array<char, cells>, rows> plain{};
    for (int row = 0; row < rows; ++row)
        for (int cell = 0; cell < cells; ++cell)
            if (const char piece = plain[row][cell] = picture[cell][row]; piece != '.') board.setOwner({row, cell}, piece == 'X' ? FourBoard::AI : FourBoard::RADOZ);

    const auto longestLine = [&](char side) {
        int longest = 0;
        for (int row = 0; row < rows; ++row)
            for (int cell = 0; cell < cells; ++cell)
                for (const auto& [across, down] : {std::pair{1, 0}, {0, 1}, {1, 1}, {1, -1}}) {
                    int length = 0;
                    // The step across is never negative, so x needs no lower bound, while y can
                    // leave at either end.
                    for (int x = row, y = cell; x < rows && y >= 0 && y < cells && plain[x][y] == side; x += across, y += down) ++length;
                    longest = std::max(longest, length);
                }
        return longest;
    };
    const auto bareSearch = [&] {
        for (int move = 0; move < moves; ++move)
            for (const char side : {'X', 'O'})
                for (auto& row : plain) {
                    row[1] = side;
                    bench::use(longestLine(side));
                    row[1] = '.';
                }
    };
    const auto think = [&] {
        for (int move = 0; move < moves; ++move) bench::use(board.getCellForAIPieceDrop(0)->row);
    };
    bench::compare("four in a row, the computer's move", 3, think, bareSearch);
});
