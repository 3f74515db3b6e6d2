#include "Classes/MiniGames/Arcade/MGCardsPuzzle.h"
#include "Classes/MiniGames/Arcade/MGFourInARow.h"
#include "Classes/MiniGames/Arcade/MGMemory.h"
#include "Classes/MiniGames/Arcade/MGPianoPuzzle.h"
#include "Classes/MiniGames/Arrangement/MGTablePlan.h"
#include "tools/walker/Sight.h"
#include "tools/walker/puzzles/Solver.h"

#include <climits>

namespace walker {

namespace {

const Solver<MGPianoPuzzle> piano{[](Player& player, const MGPianoPuzzle& game) {
    const int key = game.getAwaitedKey();
    return key > 0 && !game.isKeyPressed(key) ? player.tap("cr_" + std::to_string(key)) : player.because("the piano plays");
}};

// Plays as the dealer does. Rounds that begin with 21 need no move, and several may follow each other.
const Solver<MGCardsPuzzle> twentyOne{[](Player& player, const MGCardsPuzzle& game) {
    if (!player.game().passUntil([&] { return game.isAwaitingPlayer() || game.isMGComplete(); }, 120)) return player.because("the round doesn't go on");
    return game.isMGComplete() || player.tap(game.getPlayerPoints() < cards::dealerStandsOn ? "cr_hit" : "cr_stand");
}};

// Seats them the other way round than the skip does.
const Solver<MGTablePlan> seating{[](Player& player, const MGTablePlan& game) {
    if (!std::ranges::all_of(game.getTokens(), &MGTablePlan::sDragNodeInfo::isAtRest)) return player.because("a card slides");
    for (const auto& card : game.getTokens())
        if (const int seat = MGTablePlan::getWinSeat(card.number, true); card.seat != seat)
            return player.drag("cr_" + card.node->getName(), "cr_dest_" + std::to_string(seat));
    return player.because("all are seated");
}};

// Turns the partner of the open tile, or else any.
const Solver<MGMemory> pairs{[](Player& player, const MGMemory& game) {
    if (!game.isAwaitingTap()) return player.because("the tiles turn");
    const auto& cells = game.getCells();
    const auto open = std::ranges::find_if(cells, &MGMemory::sCell::opened);
    const auto next = std::ranges::find_if(cells, [&](const MGMemory::sCell& cell) {
        return !cell.opened && cell.picture != MGMemory::removed && (open == cells.end() || cell.picture == open->picture);
    });
    player.tapAt(sight::middleOf(*next->tile));
    return true;
}};

constexpr int rowsFromMiddle[]{3, 2, 4, 1, 5, 0, 6};

// Looks so many pieces ahead, for a win or else for the middle of the board. Answers the worth for that side, and its row.
std::pair<int, int> bestDrop(FourBoard& board, FourBoard::ePlayerType side, int depth, int alpha, int beta) {
    std::pair best(alpha, -1);
    for (const int row : rowsFromMiddle) {
        const auto cell = board.getLowestEmptyCell(row);
        if (!cell || best.first >= beta) continue;
        board.setOwner(*cell, side);
        int worth = 6 - std::abs(row - 3) - std::abs(cell->cell - 3);
        if (board.getBestCombination(side).isWinning()) worth = 1000 + 50 * depth;
        else if (depth > 1 && !board.checkForDraw()) worth -= bestDrop(board, FourBoard::opponentOf(side), depth - 1, worth - beta, worth - best.first).first;
        board.setOwner(*cell, FourBoard::NONE);
        if (worth > best.first) best = {worth, row};
    }
    return best;
}

// The row that leaves Kat the most, and wins only where no other is left.
int worstDrop(FourBoard& board) {
    std::pair worst(INT_MIN, -1);
    for (const int row : rowsFromMiddle) {
        const auto cell = board.getLowestEmptyCell(row);
        if (!cell) continue;
        board.setOwner(*cell, FourBoard::RADOZ);
        const bool wins = board.getBestCombination(FourBoard::RADOZ).isWinning();
        const int worth = wins ? -20000 : bestDrop(board, FourBoard::opponentOf(FourBoard::RADOZ), 3, -10000, 10000).first;
        board.setOwner(*cell, FourBoard::NONE);
        if (worth >= worst.first) worst = {worth, row};
    }
    return worst.second;
}

const Solver<MGFourInARow> fourInARow{[](Player& player, const MGFourInARow& game) {
    if (!game.isPlayersTurn()) return player.because("it is Kat's turn");
    FourBoard board = game.getBoard();
    const int row = isMeantToLose() ? worstDrop(board) : bestDrop(board, FourBoard::RADOZ, 6, -10000, 10000).second;
    const engine::Vec2 pile = sight::middleOf(*game.getNode("cr_tile_drag"));
    player.touch(engine::TouchPhase::Began, pile);
    // The piece hangs a little off the finger.
    const engine::Vec2 finger = pile + sight::middleOf(*game.getNode("field/" + std::to_string(row) + "/0")) - sight::middleOf(*game.getDragPiece());
    player.touch(engine::TouchPhase::Moved, finger);
    player.game().pass(0.2);
    player.touch(engine::TouchPhase::Ended, finger);
    return true;
}};

} // namespace

} // namespace walker
