#pragma once

#include "server-sdk/commands/BaseCommand.h"

#include <string>

namespace VXN::Commands {

// Ends the player's account, in two steps: the server answers the first with a token that confirms the second.
class Deactivate : public BaseCommand {
public:
    explicit Deactivate(Object* parent = nullptr) : BaseCommand(parent, "deactivate", false) {}

    bool IsPrivate() const override { return true; }
    bool RequestDeactivation(bool force) { return Send(force); }
    bool VerifyDeactivation(const std::string& token, bool force) {
        return token.empty() ? Send(force) : Send(Json{{"token", token}}, force);
    }
};

} // namespace VXN::Commands
