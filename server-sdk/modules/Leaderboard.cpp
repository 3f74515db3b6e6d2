#include "server-sdk/modules/Leaderboard.h"

#include "server-sdk/context/LimitedLeaderboard.h"

namespace VXN::Modules {

Leaderboard::Leaderboard(Object* parent)
    : CachedDataModule(parent, "Leaderboard", "lboards", {"lid", {"name"}, {}}, "lcid", "VXN::LEADERBOARDS") {
    GetFactory().AddConstructor([this](const Json& entry) -> std::unique_ptr<Context::Leaderboard> {
        if (MemberOf(entry, "reg").is_null()) return std::make_unique<Context::Leaderboard>(this, entry);
        return std::make_unique<Context::LimitedLeaderboard>(this, entry);
    });
}

} // namespace VXN::Modules
