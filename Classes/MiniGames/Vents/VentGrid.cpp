/*
 * Reads a layout from three-letter codes into cells and answers where a cell kind lies and where a
 * step leads. Cells left unread stay NONE, which getVentData reports like a position off the grid.
 */
#include "Classes/MiniGames/Vents/VentGrid.h"

#include <algorithm>

VentGrid::VentGrid(int rows, int columns, const std::vector<std::vector<std::string>>& codes)
    : columns_(std::max(columns, 0)), rows_(static_cast<size_t>(std::max(rows, 0)), std::vector<sVentScreenData>(static_cast<size_t>(columns_))) {
    for (size_t y = 0; y < std::min(rows_.size(), codes.size()); ++y)
        for (size_t x = 0; x < std::min(rows_[y].size(), codes[y].size()); ++x) rows_[y][x] = readVentData(codes[y][x]);
}

VentGrid::sVentScreenData VentGrid::readVentData(std::string_view code) {
    constexpr std::string_view kinds = "SEVIWFG"; // in the order of eVentType
    if (code.size() < 3 || kinds.find(code[0]) == std::string_view::npos) return {};
    const auto type = static_cast<eVentType>(kinds.find(code[0]));
    // "V1G" is a regular cell: G gives 6, so forward (2) and right (4) are open, and back is too,
    // as in each kind but the start.
    const int ways = code[2] >= 'B' && code[2] <= 'H' ? code[2] - 'A' : 0;
    return {type, std::string(1, code[1]), {(ways & 2) != 0, (ways & 4) != 0, type != START, (ways & 1) != 0}, code[2] == 'A'};
}

const VentGrid::sVentScreenData* VentGrid::getVentData(sPosition position) const {
    if (!isInBounds(position)) return nullptr;
    const sVentScreenData& cell = rows_[static_cast<size_t>(position.y)][static_cast<size_t>(position.x)];
    return cell.type == NONE ? nullptr : &cell;
}

// Answers 0, 0 when the grid has no such cell.
VentGrid::sPosition VentGrid::findPosition(eVentType type) const {
    sPosition found;
    for (size_t y = 0; y < rows_.size(); ++y)
        for (size_t x = 0; x < rows_[y].size(); ++x)
            if (rows_[y][x].type == type) found = {static_cast<int>(x), static_cast<int>(y)};
    return found;
}

VentGrid::Stand VentGrid::step(const Stand& from, eDirections turn) const {
    // Facing RIGHT (1) and turning LEFT (3) gives 4 % 4, TOP, so 3, 4 leads to 3, 3.
    const eDirections facing = getRotatedDirection(from.rotation, turn);
    const sPosition next{from.position.x + (facing == RIGHT) - (facing == LEFT), from.position.y + (facing == BOTTOM) - (facing == TOP)};
    return {isInBounds(next) ? next : findPosition(START), facing};
}
