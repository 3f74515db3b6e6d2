#pragma once

#include "Classes/MiniGames/MGSessionLogic.h"
#include "tools/walker/Player.h"
#include "tools/walker/Sight.h"

#include <functional>
#include <optional>

namespace walker {

// Nothing where the puzzle is of another class.
using SolverMove = std::function<std::optional<bool>(Player&, const MGSessionLogic&)>;
void addSolver(SolverMove move);

// How a puzzle is won. Its function makes one move, by touches, from whatever state it finds, and is called again whenever the game is
// at rest, until the puzzle is won. It answers false while there is nothing to do but wait, best with player.because(...).
// It may read the screen and the puzzle's public state, and may let time pass; the puzzle lives until it returns.
//
//     const Solver<MGLamps> lamps{[](Player& player, const MGLamps& game) { return player.tap(game.firstDarkLamp()); }};
template <class Game> struct Solver {
    explicit Solver(bool (*move)(Player& player, const Game& game)) {
        addSolver([move](Player& player, const MGSessionLogic& puzzle) {
            const auto* game = dynamic_cast<const Game*>(&puzzle);
            return game ? std::optional(move(player, *game)) : std::nullopt;
        });
    }
};

// Within the verb `lose`, which only a game against somebody heeds.
bool isMeantToLose();

// Null in any other scene.
const MGSessionLogic* openPuzzle();

} // namespace walker
