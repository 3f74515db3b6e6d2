/*
 * Finds where pieces land, measures lines and picks the computer's drop. The search looks one move
 * ahead: it tries a piece in each open row of a copied board and compares the best line that
 * results. Lines are measured by counting equal cells from a point along an axis, and the same
 * count over empty cells gives the landing place and the room for growth.
 */
#include "Classes/MiniGames/Arcade/FourBoard.h"

#include "engine/core/Random.h"

using Cell = FourBoard::sCellPosition;

std::optional<Cell> FourBoard::getLowestEmptyCell(int row) const {
    // Pieces lie at the bottom without gaps, so the empty cells form one run from the top. Four
    // empty cells mean that the piece lands in cell 3.
    const int empty = countRun({row, 0}, {0, 1}, 1, NONE);
    return empty > 0 ? std::optional(Cell{row, empty - 1}) : std::nullopt;
}

bool FourBoard::checkForDraw() const {
    for (int row = 0; row < rows_; ++row)
        if (holds({row, 0}, NONE)) return false;
    return true;
}

// Stops at the edge of the board as well, because holds is false outside it; gives 0 if the first
// cell already differs.
int FourBoard::countRun(Cell from, Cell axis, int direction, ePlayerType side) const {
    int count = 0;
    while (holds(from.along(axis, count * direction), side)) ++count;
    return count;
}

FourBoard::sCombinationInfo FourBoard::getBestCombination(ePlayerType side) const {
    constexpr Cell axes[] = {{1, 0}, {0, 1}, {1, 1}, {1, -1}};
    sCombinationInfo best;
    for (int row = 0; row < rows_; ++row) {
        for (Cell first{row, 0}; first.cell < cellsInRow_; ++first.cell) {
            if (ownerOf(first) != side) continue;
            for (const Cell& axis : axes) {
                // A line is measured only from its first piece, so three in a row count once and
                // not again as two. A lone piece is no line.
                if (!holds(first.along(axis, 1), side) || holds(first.along(axis, -1), side)) continue;
                const int size = countRun(first, axis, 1, side);
                // Two pieces with one empty cell at one end and a blocked other end reach only 3
                // and are passed over.
                const int room = countRun(first.along(axis, size), axis, 1, NONE) + countRun(first.along(axis, -1), axis, -1, NONE);
                if (const sCombinationInfo line{first, axis, size, size + room}; line.maxSize >= 4 && line.isBetterThan(best)) best = line;
            }
        }
    }
    return best;
}

// --- The computer

std::optional<Cell> FourBoard::getCellForAIFirstTurn() const {
    const std::optional<Cell> middle = getLowestEmptyCell(holds({3, cellsInRow_ - 1}, NONE) ? 3 : 2);
    return middle ? middle : getRandomCellForPieceDrop();
}

std::optional<Cell> FourBoard::getCellForAIPieceDrop(float randomProbability) const {
    if (engine::randomFloat() < randomProbability) return getRandomCellForPieceDrop();
    const auto [own, ownLine] = predictBestDrop(AI);
    if (ownLine.isWinning()) return own;
    if (const auto [threat, line] = predictBestDrop(RADOZ); line.isWinning()) return threat;
    // There is no own drop when no open row yields a line of two that could grow to four.
    return own ? own : getRandomCellForPieceDrop();
}

std::optional<Cell> FourBoard::getRandomCellForPieceDrop() const {
    // Full rows are drawn again; the check for a draw keeps a full board from looping forever.
    std::optional<Cell> cell;
    while (!cell && !checkForDraw()) cell = getLowestEmptyCell(engine::randomInt(0, rows_ - 1));
    return cell;
}

std::pair<std::optional<Cell>, FourBoard::sCombinationInfo> FourBoard::predictBestDrop(ePlayerType side) const {
    FourBoard trial = *this;
    std::optional<Cell> bestCell;
    sCombinationInfo best;
    for (int row = 0; row < rows_ && !best.isWinning(); ++row) {
        const std::optional<Cell> cell = getLowestEmptyCell(row);
        if (!cell) continue;
        trial.setOwner(*cell, side);
        // An equal line doesn't replace the earlier one, so ties go to the lower row number.
        if (const sCombinationInfo line = trial.getBestCombination(side); line.isBetterThan(best)) {
            best = line;
            bestCell = cell;
        }
        // The piece is taken back so that the next row is tried on the real position.
        trial.setOwner(*cell, NONE);
    }
    return {bestCell, best};
}
