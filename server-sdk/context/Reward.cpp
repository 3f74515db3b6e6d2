#include "server-sdk/context/Reward.h"

#include "server-sdk/Manager.h"
#include "server-sdk/commands/ClaimReward.h"

#include <utility>

namespace VXN::Context {

Reward* Reward::CombineWithData(const Json& data, const Reward* other) {
    Json claim = {{"id", other->GetIdentifier()}};
    if (!data.is_null()) claim["data"] = data;
    claims_.push_back(std::move(claim));
    return this;
}

bool Reward::ClaimWithData(const Json& data, bool force) {
    CombineWithData(data, this);
    return GetManager()->FindCommand<Commands::ClaimReward>()->SendWith(std::exchange(claims_, {}), force);
}

} // namespace VXN::Context
