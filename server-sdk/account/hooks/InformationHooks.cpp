#include "server-sdk/account/hooks/InformationHooks.h"

#include "server-sdk/account/Login.h"
#include "server-sdk/context/Server.h"
#include "server-sdk/context/Session.h"
#include "server-sdk/context/Settings.h"
#include "server-sdk/requests/RequestSender.h"

namespace VXN::Plugins::SablewrightId {

void GetClientDataHook::Call(std::unique_ptr<JavascriptHookInvocation> call) {
    const Context::Server* server = login_.GetSession()->GetServer();
    call->Reply({{"serverType", static_cast<int>(server ? server->GetType() : Context::Server::Type::Unspecified)},
                 {"gameNick", login_.GetSettings()->GetNick()},
                 {"verifyCodeLength", static_cast<double>(login_.GetVerificationCodeLength())},
                 {"verifyExpirationDuration", static_cast<double>(login_.GetVerificationExpirationDuration())},
                 {"socialAccountsEnabled", false}});
}

void GetSupportInfoHook::Call(std::unique_ptr<JavascriptHookInvocation> call) {
    call->Reply({{"code", login_.GetSettings()->GetSablewrightIdentifier()}, {"url", url_ ? url_() : ""}, {"info", info_ ? info_() : ""}});
}

void LogEventHook::Call(std::unique_ptr<JavascriptHookInvocation> call) {
    if (const Json event = call->GetArgs(); event.is_object()) login_.GetSession()->GetRequestSender()->LogEvent(event);
}

} // namespace VXN::Plugins::SablewrightId
