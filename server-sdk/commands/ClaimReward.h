#pragma once

#include "server-sdk/commands/PlainCommand.h"

#include <vector>

namespace VXN::Commands {

// Takes what the server gives. Each reward is its "id", with "data" if there is any.
class ClaimReward : public PlainCommand {
public:
    explicit ClaimReward(Object* parent = nullptr) : PlainCommand(parent, "claim-reward") {}

    bool SendWith(const std::vector<Json>& rewards, bool force) {
        return SendParameters({{"rewards", rewards}}, nullptr, force);
    }
};

} // namespace VXN::Commands
