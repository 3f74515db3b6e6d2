#pragma once

#include "server-sdk/commands/PlainCommand.h"

#include <string>

namespace VXN::Commands {

// Makes an account's token invalid. Not in the manager's catalogue: who needs it creates it.
class RevokeToken : public PlainCommand {
public:
    explicit RevokeToken(Object* parent) : PlainCommand(parent, "revoke-token") {}

    bool SendWith(const std::string& token, bool closeSessions, void* userData, bool force) {
        return SendParameters({{"token", token}, {"closeSessions", closeSessions}}, userData, force);
    }
};

} // namespace VXN::Commands
