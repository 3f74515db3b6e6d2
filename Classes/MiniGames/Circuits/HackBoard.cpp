#include "Classes/MiniGames/Circuits/HackBoard.h"

#include <algorithm>

namespace hack {

namespace {

// In the order of eDirection.
constexpr struct {
    std::string_view text;
    Place step;
    float angle;
    eDirection toTheRight, toTheLeft;
} directions[] = {
    {"", {0, 0}, 0, DIR_NONE, DIR_NONE},        {"up", {-1, 0}, 0, DIR_RIGHT, DIR_LEFT}, {"down", {1, 0}, 180, DIR_LEFT, DIR_RIGHT},
    {"left", {0, -1}, 270, DIR_UP, DIR_DOWN},   {"right", {0, 1}, 90, DIR_DOWN, DIR_UP},
};

} // namespace

eDirection getDirection(std::string_view text) {
    for (const eDirection direction : {DIR_UP, DIR_DOWN, DIR_LEFT, DIR_RIGHT})
        if (directions[direction].text == text) return direction;
    return DIR_NONE;
}

eDirection applyRotation(eDirection direction, bool clockwise) { return clockwise ? directions[direction].toTheRight : directions[direction].toTheLeft; }
float getAngleByDirection(eDirection direction) { return directions[direction].angle; }

Place sCell::getTarget() const { return {place.row + directions[direction].step.row, place.col + directions[direction].step.col}; }

sCell* Board::getCellOnMap(const Place& place) {
    const auto cell = std::ranges::find(cells, place, &sCell::place);
    return cell == cells.end() ? nullptr : &*cell;
}

bool Board::execute(eCmdType step) {
    sCell* cell = getCellOnMap(playerPos);
    if (!cell) return false;
    if (step == CMD_UNLOCK) return cell->isLock;
    if (step == CMD_MOVE || step == CMD_MOVE_TWICE) {
        const Place target = cell->getTarget();
        if (!getCellOnMap(target) || std::ranges::count(cell->connections, target) == 0) return false;
        playerPos = target;
    } else if ((step == CMD_ROTATE_RIGHT || step == CMD_ROTATE_LEFT) && !cell->isLock) {
        cell->direction = applyRotation(cell->direction, step == CMD_ROTATE_RIGHT);
    }
    return true;
}

std::vector<eCmdType> getSteps(std::span<const eCmdType> program) {
    std::vector<eCmdType> steps;
    for (const eCmdType command : program) {
        steps.push_back(command);
        if (command == CMD_MOVE_TWICE) steps.push_back(CMD_MOVE);
    }
    steps.push_back(CMD_UNLOCK);
    return steps;
}

bool preexecuteSequence(Board board, std::span<const eCmdType> program) {
    return std::ranges::all_of(getSteps(program), [&](eCmdType step) { return board.execute(step); });
}

} // namespace hack
