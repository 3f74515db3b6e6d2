#include "server-sdk/commands/RegisterLeaderboard.h"

#include "server-sdk/Manager.h"
#include "server-sdk/context/LimitedLeaderboard.h"
#include "server-sdk/context/Settings.h"
#include "server-sdk/modules/Leaderboard.h"
#include "server-sdk/requests/ResponseData.h"

namespace VXN::Commands {

RegisterLeaderboard::RegisterLeaderboard(Object* parent) : PlainCommand(parent, "reg-lboard") {
    GetOnSuccessDispatcher().Register([this](Utils::ResponseData* response) { OnRegistered(*response); });
}

bool RegisterLeaderboard::SendWith(const Context::Leaderboard* leaderboard, const char* nick, bool force) {
    Json parameters = {{"lid", leaderboard->GetIdentifier()}};
    if (nick)
        parameters["nick"] = nick;
    else if (!GetSettings()->GetNick().empty())
        parameters["nick"] = GetSettings()->GetNick();
    return SendParameters(std::move(parameters), nullptr, force);
}

void RegisterLeaderboard::OnRegistered(const Utils::ResponseData& response) {
    const auto& leaderboards = GetManager()->FindModule<Modules::Leaderboard>()->GetFactory().GetObjects();
    const auto found = leaderboards.find(TextOf(response.GetCCRData(), "lid"));
    if (found == leaderboards.end()) return;
    if (auto* limited = dynamic_cast<Context::LimitedLeaderboard*>(found->second.get())) limited->SetRegistered(true);
}

} // namespace VXN::Commands
