#pragma once

#include "server-sdk/commands/PlainCommand.h"

#include <string>

namespace VXN::Commands {

// Lets another device act as this player, or doesn't.
class ImpersonationResponse : public PlainCommand {
public:
    explicit ImpersonationResponse(Object* parent = nullptr) : PlainCommand(parent, "impersonation-response") {}

    bool SendWith(const std::string& requestId, const std::string& code, bool allowed, void* userData, bool force) {
        return SendParameters({{"requestId", requestId}, {"code", code}, {"allowed", allowed}}, userData, force);
    }
};

} // namespace VXN::Commands
