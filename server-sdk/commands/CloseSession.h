#pragma once

#include "server-sdk/commands/BaseCommand.h"

namespace VXN::Commands {

// Ends the session on the server. Nothing is sent from then on until the game returns.
class CloseSession : public BaseCommand {
public:
    explicit CloseSession(Object* parent = nullptr);

private:
    void OnSuccess(const Utils::ResponseData& response);
};

} // namespace VXN::Commands
