#include "tools/walker/puzzles/Solver.h"

#include "Classes/Sessions/GameSession.h"
#include "tools/walker/Walkthrough.h"

namespace walker {

namespace {

constexpr int mostMoves = 1000;

bool losing = false;

std::vector<SolverMove>& solvers() {
    static std::vector<SolverMove> all;
    return all;
}

bool isUnsolved() { return openPuzzle() && !openPuzzle()->isMGComplete(); }

bool move(Player& player) {
    const engine::RefPtr<GameSession> held(sight::session());
    for (const SolverMove& solver : solvers())
        if (const std::optional<bool> moved = solver(player, *openPuzzle())) return *moved;
    return player.because("no solver knows " + sight::sceneID());
}

// Until it has opened, a puzzle counts as complete.
bool awaitPuzzle(Player& player) { return player.await("a puzzle", [] { return openPuzzle() && openPuzzle()->isAnimatedSceneAppearanceEnded(); }); }

// A return match takes the end of a lost game back.
bool awaitWayOut(Player& player, const std::string& puzzle) {
    return player.await("the way out of " + puzzle, [&] { return !sight::sceneID().empty() && sight::sceneID() != puzzle; }) &&
           player.await(puzzle + "@END", [&] { return losing || ScriptWords::after(puzzle + "@END"); });
}

// With a number, it stops after so many moves.
const Verb solve{"solve", "[MOVES]", [](Player& player, const Verb::Words& words) {
    if (!awaitPuzzle(player)) return false;
    const std::string puzzle = sight::sceneID();
    if (!isUnsolved()) return player.tap("btn_back"); // won in the last moment before a restart
    for (int moves = words.empty() ? mostMoves : std::atoi(words[0].c_str()); moves > 0 && isUnsolved(); --moves)
        if (!player.attempt("a move in " + puzzle, [&] { return !isUnsolved() || move(player); })) return false;
    return (!words.empty() && isUnsolved()) || awaitWayOut(player, puzzle);
}};

const Verb lose{"lose", "", [](Player& player, const Verb::Words&) {
    losing = true;
    const bool isOver = solve.perform(player, {});
    losing = false;
    return isOver;
}};

const Verb skip{"skip", "", [](Player& player, const Verb::Words&) {
    if (!awaitPuzzle(player)) return false;
    const std::string puzzle = sight::sceneID();
    // The scene is locked behind the question, so the game isn't at rest there.
    const bool isNew = player.ignoring.insert("WND_QUESTION_DIALOG").second;
    const bool paid = player.tap("btn_skip") && player.await("the skip to be paid", [&] {
        if (!isUnsolved() || openPuzzle()->isMGSkipping()) return true;
        player.game().pass(0.5);
        // A question that a second tap has shut is asked for again.
        engine::Node* button = sight::find("btn_yes");
        if (!button && sight::locks().empty()) button = sight::find("btn_skip");
        if (button && sight::takesTouches(*button)) player.tapNode(*button);
        return false;
    });
    if (isNew) player.ignoring.erase("WND_QUESTION_DIALOG");
    return paid && awaitWayOut(player, puzzle);
}};

} // namespace

void addSolver(SolverMove move) { solvers().push_back(std::move(move)); }

bool isMeantToLose() { return losing; }

const MGSessionLogic* openPuzzle() { return sight::session() ? dynamic_cast<const MGSessionLogic*>(sight::session()->getSessionLogic()) : nullptr; }

} // namespace walker
