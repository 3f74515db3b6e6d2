#pragma once

#include "server-sdk/commands/BaseCommand.h"

namespace VXN::Commands {

// Asks for the list of content packs.
class UpdateDLC : public BaseCommand {
public:
    explicit UpdateDLC(Object* parent = nullptr) : BaseCommand(parent, "update-dlc", false) {}
};

} // namespace VXN::Commands
