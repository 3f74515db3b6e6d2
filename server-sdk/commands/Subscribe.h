#pragma once

#include "server-sdk/commands/PlainCommand.h"

#include <string>

namespace VXN::Commands {

// Opens a channel: its events come over the websocket, addressed to the id.
class Subscribe : public PlainCommand {
public:
    explicit Subscribe(Object* parent = nullptr) : PlainCommand(parent, "subscribe") {}

    bool SendWith(const std::string& id, const std::string& channel, const Json& args, void* userData, bool force) {
        return SendParameters({{"id", id}, {"channel", channel}, {"args", args}}, userData, force);
    }
};

} // namespace VXN::Commands
