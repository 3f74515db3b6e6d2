#pragma once

#include "server-sdk/commands/BaseCommand.h"

namespace VXN::Commands {

// A sign of life. It also fetches what the server has for the player.
class Refresh : public BaseCommand {
public:
    explicit Refresh(Object* parent = nullptr) : BaseCommand(parent, "refresh", Type::Unique, false) {}

    bool SendAfter(unsigned long delayMs);
};

} // namespace VXN::Commands
