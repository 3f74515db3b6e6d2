#pragma once

#include "server-sdk/commands/PlainCommand.h"
#include "server-sdk/context/Settings.h"

#include <string>

namespace VXN::Commands {

// Sends a reward to another player.
class SendRewardTo : public PlainCommand {
public:
    using Identifier = Context::Settings::Identifier;

    explicit SendRewardTo(Object* parent = nullptr) : PlainCommand(parent, "send-reward-to") {}

    bool SendWith(Identifier kind, const std::string& identifier, const Json& reward, bool force);
};

} // namespace VXN::Commands
