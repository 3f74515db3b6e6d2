#pragma once

#include "server-sdk/commands/PlainCommand.h"

#include <string>

namespace VXN::Commands {

// Asks for the account's tokens, all or those of a type. Not in the manager's catalogue: who needs it creates it.
class GetTokens : public PlainCommand {
public:
    explicit GetTokens(Object* parent) : PlainCommand(parent, "get-tokens") {}

    bool SendWith(bool force) { return SendParameters(Json::object(), nullptr, force); }
    bool SendWith(const std::string& type, void* userData, bool force) {
        return SendParameters(type.empty() ? Json::object() : Json{{"type", type}}, userData, force);
    }
};

} // namespace VXN::Commands
