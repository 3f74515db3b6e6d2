#pragma once

#include "server-sdk/commands/PlainCommand.h"

namespace VXN::Context {
class Leaderboard;
}

namespace VXN::Commands {

// Asks for a leaderboard's entries.
class GetLeaderboard : public PlainCommand {
public:
    // Where the entries begin, when not at a place by number.
    enum class Start { Top = 0, Player = 1 };

    explicit GetLeaderboard(Object* parent = nullptr) : PlainCommand(parent, "get-lboard") {}

    bool SendWith(const Context::Leaderboard* leaderboard, bool force, bool withName);
    bool SendWith(const Context::Leaderboard* leaderboard, Start start, int count, bool acp, bool force, bool withName);
    bool SendWith(const Context::Leaderboard* leaderboard, int start, int count, bool acp, bool force, bool withName);
};

} // namespace VXN::Commands
