#pragma once

#include "server-sdk/commands/BaseCommand.h"

namespace VXN::Commands {

class CloseSession : public BaseCommand {
public:
    explicit CloseSession(Object* parent = nullptr) : BaseCommand(parent, "close-session", false) {}
};

} // namespace VXN::Commands
