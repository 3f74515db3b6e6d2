#include "Classes/MiniGames/Circuits/MGElectricPanel.h"
#include "Classes/MiniGames/Circuits/MGHatchLock.h"
#include "Classes/MiniGames/Circuits/MGSecuritySwitchers.h"
#include "Classes/MiniGames/Circuits/MGUSBHack.h"
#include "engine/scene/Node.h"
#include "tools/walker/puzzles/Solver.h"

#include <algorithm>

using engine::Node;
using engine::Vec2;
using walker::sight::middleOf;

namespace walker {

namespace {

// For things that hang up and to the left of the finger by half their size.
bool hangOn(Player& player, const Node& thing, const Node& target) {
    const Vec2 half = thing.getContentSize().toVec() / 2;
    player.slide(std::array{middleOf(thing), target.getParent()->convertToWorldSpace(target.getPosition() + Vec2(half.x, -half.y))});
    player.game().pass(0.4);
    return true;
}

const Solver<MGElectricPanel> electricPanel{[](Player& player, const MGElectricPanel& game) {
    for (const auto& [id, adapter] : game.getAdapters())
        if (!adapter.correctCells.empty() && !game.isAdapterInCorrcetCell(adapter))
            return hangOn(player, *adapter.node, *game.getNode("cell_" + std::to_string(adapter.correctCells.front())));
    return player.tap("cr_switcher");
}};

const Solver<MGHatchLock> hatchLock{[](Player& player, const MGHatchLock& game) {
    if (game.isTurningByItself()) return player.because("the gears are turning");
    for (const auto& point : game.getAttachPoints()) {
        if (point.finSize == MGHatchLock::staysEmpty || game.getGearOn(point)) continue;
        for (const auto& gear : game.getGears())
            if (gear.touchable && !gear.attachPoint && gear.size == point.finSize) return hangOn(player, *gear.node, *point.node);
    }
    std::vector<Vec2> halfTurn;
    for (float angle = 0; angle < 3.2f; angle += 0.2f) halfTurn.push_back(middleOf(*game.getNode("gear_85")) + Vec2(std::cos(angle), std::sin(angle)) * 70);
    player.slide(halfTurn, 1.5);
    return true;
}};

// Runs the first program as it is, which frees the tiles; from then on only those that win.
const Solver<MGUSBHack> usbHack{[](Player& player, const MGUSBHack& game) {
    if (game.isRunning() || !game.getCurLevelInfo()) return player.because("a program is running");
    const auto& [board, panel] = *game.getCurLevelInfo();
    const std::vector<hack::eCmdType> program = panel.getExecutionSequence();
    if (game.getCatcherEnabled("cr_bbt") || hack::preexecuteSequence(board, program)) return player.tap("cr_button");

    const auto& slots = panel.getAllCmds();
    std::vector<hack::eCmdType> wanted;
    for (const auto& slot : slots) wanted.push_back(slot.type);
    std::ranges::sort(wanted);
    while (!hack::preexecuteSequence(board, std::span(wanted).first(program.size()))) {
        // The order of the spares doesn't matter.
        std::reverse(wanted.begin() + std::ssize(program), wanted.end());
        if (!std::ranges::next_permutation(wanted).found) return player.because("no program opens the lock");
    }
    const auto wrong = std::ranges::mismatch(slots, wanted, {}, &CommandPanel::sCmd::type);
    const auto right = std::ranges::find(wrong.in1, slots.end(), *wrong.in2, &CommandPanel::sCmd::type);
    player.slide(std::array{middleOf(*right->node), middleOf(*wrong.in1->node)});
    player.game().pass(0.3);
    return true;
}};

// To the left with a tap, to the right with a drag.
const Solver<MGSecuritySwitchers> switchers{[](Player& player, const MGSecuritySwitchers& game) {
    const auto wrong = std::ranges::find_if(game.getSwitchers(), [](const auto& switcher) { return switcher.side != switcher.finalSide; });
    if (wrong == game.getSwitchers().end()) return player.because("every switch stands right");
    if (wrong->finalSide == MGSecuritySwitchers::SIDE_LEFT) player.tapAt(middleOf(*wrong->slider));
    else player.slide(std::array{middleOf(*wrong->slider), middleOf(*wrong->indRight)});
    return true;
}};

} // namespace

} // namespace walker
