#include "Classes/MiniGames/Arcade/MGCardsPuzzle.h"
#include "Classes/MiniGames/Arcade/MGPianoPuzzle.h"
#include "tools/walker/puzzles/Solver.h"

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

} // namespace

} // namespace walker
