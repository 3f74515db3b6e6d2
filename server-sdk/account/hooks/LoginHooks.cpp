#include "server-sdk/account/hooks/LoginHooks.h"

#include "server-sdk/account/Login.h"

namespace VXN::Plugins::SablewrightId {

LoginStepHook::LoginStepHook(Login& login) : login_(login) {
    registrations_ = {
        login.GetOnLoginFailedDispatcher().RegisterSafe([this](Login*, auto* response, auto* error) { ReplyFailure(response, *error); }),
        login.GetOnLoginSucceededDispatcher().RegisterSafe([this](Login*, const std::string&) { FinishAll(); }),
    };
}

LoginWithHook::LoginWithHook(Login& login) : LoginStepHook(login) {
    const auto onCodeMailed = [this](Login*, const std::string&, const std::string&, std::uint64_t millisecondsLeft) {
        ReplyToAll({{"state", "verify"}, {"codeLength", static_cast<double>(login_.GetVerificationCodeLength())},
                    {"expirationDuration", static_cast<double>(millisecondsLeft)}});
    };
    const auto onDeleted = [this](Login*, const std::string& email, std::string picture, std::string nick, std::string primary, std::string accent) {
        ReplyToAll({{"state", "deleted"}, {"email", email}, {"pic", picture}, {"nick", nick}, {"primaryColor", primary}, {"accentColor", accent}});
    };
    registrations_.push_back(login.GetOnLoginVerificationStartedDispatcher().RegisterSafe(onCodeMailed));
    registrations_.push_back(login.GetOnLoginAccountDeletedDispatcher().RegisterSafe(onDeleted));
}

void LoginWithHook::Call(CallPtr call) {
    const Json arguments = call->GetArgs();
    if (!MemberOf(arguments, "email").is_string() || !PassScreenInfo(arguments, login_)) return RefuseArguments(std::move(call));
    if (BoolOf(arguments, "restore")) login_.SetRestore(true);
    Send(std::move(call), [&](void* userData) { return login_.LoginWith(TextOf(arguments, "email"), false, userData); });
}

void VerifyHook::Call(CallPtr call) {
    const Json arguments = call->GetArgs();
    if (!IsCode(MemberOf(arguments, "code")) || !PassScreenInfo(arguments, login_)) return RefuseArguments(std::move(call));
    Send(std::move(call), [&](void* userData) { return login_.Verify(NumberOf<std::uint32_t>(arguments, "code"), userData); });
}

void LogoutHook::Call(std::unique_ptr<JavascriptHookInvocation>) { login_.Logout(true); }
void CancelVerifyHook::Call(std::unique_ptr<JavascriptHookInvocation>) { login_.Cancel(); }

} // namespace VXN::Plugins::SablewrightId
