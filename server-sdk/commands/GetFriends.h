#pragma once

#include "server-sdk/commands/PlainCommand.h"
#include "server-sdk/context/Settings.h"

#include <string>
#include <vector>

namespace VXN::Commands {

// Asks about the players behind a list of identifiers of one kind.
class GetFriends : public PlainCommand {
public:
    using Identifier = Context::Settings::Identifier;

    explicit GetFriends(Object* parent = nullptr) : PlainCommand(parent, "get-friends") {}

    bool SendWith(Identifier kind, const std::vector<std::string>& identifiers, bool force);
    bool SendWith(Identifier kind, const std::vector<std::string>& identifiers, const std::vector<std::string>& flags,
                  bool force);
};

} // namespace VXN::Commands
