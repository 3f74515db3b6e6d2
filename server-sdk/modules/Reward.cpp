#include "server-sdk/modules/Reward.h"

#include "server-sdk/context/DailyReward.h"

namespace VXN::Modules {

Reward::Reward(Object* parent) : FactoryDataModule(parent, "Reward", "rewards", {"rid", {}, {"code"}}) {
    GetFactory().AddConstructor([this](const Json& entry) -> std::unique_ptr<Context::Reward> {
        if (MemberOf(entry, "code") != Context::Reward::DailyCode)
            return std::make_unique<Context::Reward>(this, entry);
        return std::make_unique<Context::DailyReward>(this, entry);
    });
}

} // namespace VXN::Modules
