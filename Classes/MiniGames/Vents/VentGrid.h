#pragma once

#include <array>
#include <string>
#include <string_view>
#include <vector>

// One layout of the vents that the player crawls through. Row 0 is at the top.
class VentGrid {
public:
    // On the grid, and in the player's view, where TOP is forward and BOTTOM back. The numbers are saved.
    enum eDirections { TOP, RIGHT, BOTTOM, LEFT };
    enum eVentType { NONE = -1, START, EXIT, REGULAR, GATE_SWITCH, WINDOW, FAN, GATE };
    static constexpr std::array allDirections{TOP, RIGHT, BOTTOM, LEFT};

    struct sPosition {
        int x = 0, y = 0;
        bool operator==(const sPosition&) const = default;
        // "3_4", the column first.
        std::string key() const { return std::to_string(x) + "_" + std::to_string(y); }
    };
    struct sVentScreenData {
        eVentType type = NONE;
        std::string id;
        std::array<bool, 4> directions{}; // in the player's view
        bool isDeadEnd = false;
    };
    // Where the player is, and which way they face.
    struct Stand {
        sPosition position;
        eDirections rotation = TOP;
    };

    // Rows of codes; what they lack of the size lies outside the vents.
    VentGrid(int rows, int columns, const std::vector<std::vector<std::string>>& codes);

    // Three letters: the kind, the id, and "A" plus 1 for a way to the left, 2 forward, 4 to the right.
    static sVentScreenData readVentData(std::string_view code);
    static eDirections getRotatedDirection(eDirections facing, eDirections turn) { return static_cast<eDirections>((int{facing} + int{turn}) % 4); }

    // Null outside the vents.
    const sVentScreenData* getVentData(sPosition position) const;
    // Of the last such cell.
    sPosition findPosition(eVentType type) const;
    // After a turn and a step. Off the grid lies the start.
    Stand step(const Stand& from, eDirections turn) const;
    const std::vector<std::vector<sVentScreenData>>& getRows() const { return rows_; }

private:
    bool isInBounds(sPosition at) const { return at.x >= 0 && at.x < columns_ && at.y >= 0 && at.y < static_cast<int>(rows_.size()); }

    int columns_;
    std::vector<std::vector<sVentScreenData>> rows_;
};
