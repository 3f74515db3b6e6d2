#pragma once

#include "Classes/MiniGames/Square.h"

#include <map>
#include <vector>

// Rigid plates in a frame, which fall until they rest. One that lies in its own cells on a firm base locks.
class PlateStack {
public:
    using Square = squares::Square;
    using Cells = std::vector<Square>; // from the bottom row up, each from the left
    struct Plate {
        Cells targetCells, currentCells; // piece by piece; it lies nowhere while it is out of the frame
        bool locked = false;

        bool isInPlace() const { return currentCells == targetCells; }
    };

    // 0 for a free cell.
    int occupant(Square cell) const;
    // Those in the frame, as a scan from the bottom left meets them.
    std::vector<int> fromTheBottom() const;
    bool isSupported(const Cells& cells) const;
    bool isSolved() const;

    // Both answer the plates that it happened to.
    std::vector<int> settle();
    std::vector<int> lockPlacedPlates();

    std::map<int, Plate> plates;
};
