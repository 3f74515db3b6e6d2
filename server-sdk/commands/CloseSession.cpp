#include "server-sdk/commands/CloseSession.h"

#include "server-sdk/context/Session.h"
#include "server-sdk/requests/ResponseData.h"

namespace VXN::Commands {

CloseSession::CloseSession(Object* parent) : BaseCommand(parent, "close-session", false) {
    GetOnSuccessDispatcher().Register([this](Utils::ResponseData* response) { OnSuccess(*response); });
}

void CloseSession::OnSuccess(const Utils::ResponseData& response) {
    if (!response.IsActive()) return LogTrace("CloseSession::OnSuccess('<green>skip</>')");
    GetSession()->Suspend();
}

} // namespace VXN::Commands
