#pragma once

#include <optional>
#include <vector>

// The board of four in a row, and how the computer plays on it. A row is what pieces fall down; its cells count from the top.
class FourBoard {
public:
    enum ePlayerType { NONE, RADOZ, AI }; // saved

    struct sCellPosition {
        int row = 0, cell = 0;
        sCellPosition along(const sCellPosition& axis, int steps) const { return {row + axis.row * steps, cell + axis.cell * steps}; }
    };
    // A line of two or more pieces of one side. With the empty cells at both its ends it could grow to maxSize.
    struct sCombinationInfo {
        sCellPosition first, axis;
        int size = 0, maxSize = 0;

        bool isWinning() const { return size >= 4; }
        bool isBetterThan(const sCombinationInfo& other) const { return size != other.size ? size > other.size : maxSize > other.maxSize; }
    };

    FourBoard() = default;
    FourBoard(int rows, int cellsInRow) : rows_(rows), cellsInRow_(cellsInRow), owners_(static_cast<size_t>(rows * cellsInRow), NONE) {}

    static ePlayerType opponentOf(ePlayerType side) { return side == AI ? RADOZ : AI; }
    int rows() const { return rows_; }
    int cellsInRow() const { return cellsInRow_; }
    size_t indexOf(sCellPosition at) const { return static_cast<size_t>(at.row * cellsInRow_ + at.cell); }
    ePlayerType ownerOf(sCellPosition at) const { return owners_[indexOf(at)]; }
    void setOwner(sCellPosition at, ePlayerType side) { owners_[indexOf(at)] = side; }

    // Where a piece comes to rest; nowhere in a full row.
    std::optional<sCellPosition> getLowestEmptyCell(int row) const;
    bool checkForDraw() const;
    // Of the lines that can still become four; of size 0 where there is none.
    sCombinationInfo getBestCombination(ePlayerType side) const;

    // --- The computer's moves; none on a full board
    std::optional<sCellPosition> getCellForAIFirstTurn() const;
    // Unless it plays at random, it wins, or else blocks, or else builds its best line.
    std::optional<sCellPosition> getCellForAIPieceDrop(float randomProbability) const;

private:
    bool holds(sCellPosition at, ePlayerType side) const {
        return at.row >= 0 && at.row < rows_ && at.cell >= 0 && at.cell < cellsInRow_ && ownerOf(at) == side;
    }
    int countRun(sCellPosition from, sCellPosition axis, int direction, ePlayerType side) const;
    std::optional<sCellPosition> getRandomCellForPieceDrop() const;
    // The first drop that gives the side four, or else its best line; and that line.
    std::pair<std::optional<sCellPosition>, sCombinationInfo> predictBestDrop(ePlayerType side) const;

    int rows_ = 0, cellsInRow_ = 0;
    std::vector<ePlayerType> owners_;
};
