#pragma once

#include <compare>
#include <span>
#include <string_view>
#include <vector>

// The rules of the USB hack: a token follows the arrows of the cells, as a program tells it, and must end on the lock.
namespace hack {

enum eCmdType { CMD_NONE, CMD_MOVE, CMD_MOVE_TWICE, CMD_ROTATE_RIGHT, CMD_ROTATE_LEFT, CMD_NOP, CMD_UNLOCK };
enum eDirection { DIR_NONE, DIR_UP, DIR_DOWN, DIR_LEFT, DIR_RIGHT };

// Rows count down the screen.
struct Place {
    int row = 0, col = 0;
    auto operator<=>(const Place&) const = default;
};

struct sCell {
    Place place;
    eDirection direction = DIR_NONE;
    bool isLock = false;
    std::vector<Place> connections = {}; // the ways out of it
    // Where its arrow points, with a way there or without.
    Place getTarget() const;
};

struct Board {
    std::vector<sCell> cells;
    Place playerPos;

    // Null where there is none.
    sCell* getCellOnMap(const Place& place);
    // One step, also of a double move; false, with nothing changed, where it can't be taken.
    bool execute(eCmdType step);
};

eDirection getDirection(std::string_view text);
eDirection applyRotation(eDirection direction, bool clockwise);
float getAngleByDirection(eDirection direction);

// A double move is followed by its second step, and the last command by the unlocking.
std::vector<eCmdType> getSteps(std::span<const eCmdType> program);
bool preexecuteSequence(Board board, std::span<const eCmdType> program);

} // namespace hack
