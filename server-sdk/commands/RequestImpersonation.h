#pragma once

#include "server-sdk/commands/PlainCommand.h"

#include <string>

namespace VXN::Commands {

// Asks to act as a player. The answer comes on the response channel.
class RequestImpersonation : public PlainCommand {
public:
    explicit RequestImpersonation(Object* parent = nullptr) : PlainCommand(parent, "impersonation-request") {}

    bool SendWith(const std::string& player, const std::string& responseChannel, void* userData, bool force) {
        return SendParameters({{"player", player}, {"responseChannel", responseChannel}}, userData, force);
    }
};

} // namespace VXN::Commands
