#pragma once

#include "server-sdk/commands/PlainCommand.h"

#include <string>

namespace VXN::Commands {

class Unsubscribe : public PlainCommand {
public:
    explicit Unsubscribe(Object* parent = nullptr) : PlainCommand(parent, "unsubscribe") {}

    bool SendWith(const std::string& id, const std::string& channel, bool force) {
        return SendParameters({{"id", id}, {"channel", channel}}, nullptr, force);
    }
};

} // namespace VXN::Commands
