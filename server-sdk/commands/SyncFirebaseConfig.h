#pragma once

#include "server-sdk/commands/PlainCommand.h"

namespace VXN::Commands {

// Tells the server which remote configuration the game runs with.
class SyncFirebaseConfig : public PlainCommand {
public:
    explicit SyncFirebaseConfig(Object* parent = nullptr) : PlainCommand(parent, "sync-firebase-config") {}

    bool SendWith(const Json& tags, bool force) { return SendParameters({{"tags", tags}}, nullptr, force); }
};

} // namespace VXN::Commands
