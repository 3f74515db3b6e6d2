#pragma once

#include "server-sdk/commands/BaseCommand.h"

namespace VXN::Commands {

// Keeps its parameters: a plain Send repeats the last ones.
class PlainCommand : public BaseCommand {
public:
    PlainCommand(Object* parent, const char* name) : BaseCommand(parent, name, false) {}

    const Json& BuildData() override { return data_; }

protected:
    bool SendParameters(Json parameters, void* userData, bool force) {
        data_ = std::move(parameters);
        return Send(userData, force);
    }
};

} // namespace VXN::Commands
