#pragma once

#include <deque>
#include <optional>
#include <set>

namespace walker {

// The first move of a shortest way to the goal; none where there is no way, or no need of one.
// `moves(state, offer)` calls `offer(move, next state)` for each move that can be made.
template <class Move, class State, class Moves, class Goal> std::optional<Move> firstMove(const State& start, Moves moves, Goal isGoal) {
    std::set<State> seen{start};
    for (std::deque<std::pair<State, std::optional<Move>>> open{{start, std::nullopt}}; !open.empty(); open.pop_front()) {
        const auto& current = open.front();
        if (isGoal(current.first)) return current.second;
        moves(current.first, [&](const Move& move, const State& next) {
            if (seen.insert(next).second) open.emplace_back(next, current.second.value_or(move));
        });
    }
    return std::nullopt;
}

} // namespace walker
