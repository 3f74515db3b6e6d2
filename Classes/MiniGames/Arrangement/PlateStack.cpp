#include "Classes/MiniGames/Arrangement/PlateStack.h"

#include <algorithm>
#include <utility>

using squares::Way;

int PlateStack::occupant(Square cell) const {
    for (const auto& [id, plate] : plates)
        if (std::ranges::count(plate.currentCells, cell) > 0) return id;
    return 0;
}

std::vector<int> PlateStack::fromTheBottom() const {
    std::vector<int> ids;
    for (const auto& [id, plate] : plates)
        if (!plate.currentCells.empty()) ids.push_back(id);
    std::ranges::sort(ids, {}, [this](int id) { return plates.at(id).currentCells.front(); });
    return ids;
}

bool PlateStack::isSupported(const Cells& cells) const {
    return std::ranges::any_of(cells, [this](Square cell) {
        const int below = occupant(cell.next(Way::Down));
        return cell.row == 0 || (below && plates.at(below).locked);
    });
}

bool PlateStack::isSolved() const {
    return !plates.empty() && std::ranges::all_of(plates, [](const auto& entry) { return entry.second.locked; });
}

// An overhang may rest on a plate that begins higher up, so they all sink a row at a time until none can.
std::vector<int> PlateStack::settle() {
    std::vector<int> fallen;
    for (bool moved = true; std::exchange(moved, false);)
        for (const int id : fromTheBottom()) {
            Cells lower = plates[id].currentCells;
            for (Square& cell : lower) --cell.row;
            if (std::ranges::any_of(lower, [&](Square cell) { return cell.row < 0 || (occupant(cell) && occupant(cell) != id); })) continue;
            plates[id].currentCells = lower;
            moved = true;
            if (std::ranges::count(fallen, id) == 0) fallen.push_back(id);
        }
    return fallen;
}

std::vector<int> PlateStack::lockPlacedPlates() {
    std::vector<int> newlyLocked;
    for (bool changed = true; std::exchange(changed, false);)
        for (auto& [id, plate] : plates)
            if (!plate.locked && plate.isInPlace() && isSupported(plate.currentCells)) {
                changed = plate.locked = true;
                newlyLocked.push_back(id);
            }
    return newlyLocked;
}
