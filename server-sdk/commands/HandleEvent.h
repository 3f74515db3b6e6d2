#pragma once

#include "server-sdk/commands/PlainCommand.h"

#include <string>
#include <vector>

namespace VXN::Commands {

// Reports the server's events as dealt with.
class HandleEvent : public PlainCommand {
public:
    explicit HandleEvent(Object* parent = nullptr) : PlainCommand(parent, "handle-event") {}

    bool SendWith(const std::vector<std::string>& eventIds, bool force) {
        return SendParameters({{"events", eventIds}}, nullptr, force);
    }
};

} // namespace VXN::Commands
