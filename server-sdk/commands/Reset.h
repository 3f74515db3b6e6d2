#pragma once

#include "server-sdk/commands/BaseCommand.h"

namespace VXN::Commands {

// Begins the player's progress anew.
class Reset : public BaseCommand {
public:
    explicit Reset(Object* parent = nullptr) : BaseCommand(parent, "reset", false) {}
};

} // namespace VXN::Commands
