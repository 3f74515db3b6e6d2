#pragma once

#include "server-sdk/commands/PlainCommand.h"

namespace VXN::Context {
class Leaderboard;
}

namespace VXN::Commands {

// Enters the player in a leaderboard, under the nick or else the one in the settings.
class RegisterLeaderboard : public PlainCommand {
public:
    explicit RegisterLeaderboard(Object* parent = nullptr);

    bool SendWith(const Context::Leaderboard* leaderboard, const char* nick, bool force);

private:
    void OnRegistered(const Utils::ResponseData& response);
};

} // namespace VXN::Commands
