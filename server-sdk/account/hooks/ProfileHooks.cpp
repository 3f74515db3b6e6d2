#include "server-sdk/account/hooks/ProfileHooks.h"

#include "server-sdk/account/Commands.h"
#include "server-sdk/account/Login.h"
#include "server-sdk/context/Error.h"
#include "server-sdk/context/Session.h"
#include "server-sdk/context/SessionConnection.h"
#include "server-sdk/context/Settings.h"
#include "server-sdk/requests/RequestSender.h"

#include <algorithm>

namespace VXN::Plugins::SablewrightId {

using Context::Session;

namespace {

constexpr const char* NotLoggedIn = "Not logged in";

bool IsProfile(const Json& arguments) {
    const auto isTextOrAbsent = [&](const char* key) { return !arguments.contains(key) || arguments[key].is_string(); };
    const auto isSubscription = [](const Json& entry) { return MemberOf(entry, "id").is_string() && MemberOf(entry, "enable").is_boolean(); };
    const Json& subscriptions = MemberOf(arguments, "subscriptions");
    return arguments.is_object() && isTextOrAbsent("nick") && isTextOrAbsent("picture") && isTextOrAbsent("color") &&
           std::all_of(subscriptions.begin(), subscriptions.end(), isSubscription);
}

} // namespace

SuggestProfileHook::SuggestProfileHook(Login& login) : login_(login) { AnswerFrom(*login.SuggestProfile()); }

void SuggestProfileHook::Call(CallPtr call) {
    if (!enabled_) return Refuse(std::move(call), "Account suggestion disabled");
    if (login_.GetSettings()->GetDeviceIdentifier().empty()) return Refuse(std::move(call), "No device identifier");
    enabled_ = false;
    Send(std::move(call), [this](void* userData) { return login_.SuggestProfile()->Send(userData, true); });
}

GetProfileHook::GetProfileHook(Login& login) : login_(login) {
    AnswerFrom(*login.GetProfile());
    registrations_.push_back(login.GetSession()->GetOnStateChangeDispatcher().RegisterSafe([this](Session::State state) {
        if (state == Session::State::Connected) SendWaiting();
        if (state == Session::State::Failed) FailWaiting();
    }));
}

void GetProfileHook::Call(CallPtr call) {
    if (!login_.IsLoggedIn()) return Refuse(std::move(call), NotLoggedIn);
    void* address = Keep(std::move(call));
    if (login_.GetProfile()->Send(address, true)) return;
    waiting_.push_back(address);

    Session& session = *login_.GetSession();
    const auto lastError = static_cast<Context::Error::Code>(session.GetSessionConnection()->GetLastErrorCode());
    if (session.GetState() == Session::State::Failed && lastError == Context::Error::Code::ActiveOtherPlayer) session.Reopen(false);
}

void GetProfileHook::SendWaiting() {
    for (void* address : std::exchange(waiting_, {})) {
        CallPtr call = Take(address);
        if (!call) continue;
        if (!login_.IsLoggedIn()) Refuse(std::move(call), NotLoggedIn);
        else Send(std::move(call), [this](void* userData) { return login_.GetProfile()->Send(userData, true); });
    }
}

void GetProfileHook::FailWaiting() {
    const Json error = {{"msg", NotSent}, {"code", login_.GetSession()->GetSessionConnection()->GetLastErrorCode()},
                        {"domain", Utils::RequestSender::Domains::Basic}};
    for (void* address : std::exchange(waiting_, {}))
        if (const CallPtr call = Take(address)) call->ReplyError(error);
}

SetProfileHook::SetProfileHook(Login& login) : login_(login) { AnswerFrom(*login.SetProfile()); }

void SetProfileHook::Call(CallPtr call) {
    const Json arguments = call->GetArgs();
    Commands::SetProfile& command = *login_.SetProfile();
    if (!IsProfile(arguments) || !PassScreenInfo(arguments, command)) return RefuseArguments(std::move(call));
    if (arguments.contains("nick")) command.SetNick(TextOf(arguments, "nick"));
    if (arguments.contains("picture")) command.SetPicture(TextOf(arguments, "picture"));
    if (arguments.contains("color")) command.SetColor(TextOf(arguments, "color"));
    for (const Json& entry : MemberOf(arguments, "subscriptions")) command.SetSubscription(TextOf(entry, "id"), BoolOf(entry, "enable"));
    Send(std::move(call), [&](void* userData) { return command.Send(userData, true); });
}

DeleteAccountHook::DeleteAccountHook(Login& login) : login_(login) { AnswerFrom(*login.AccountDelete()); }

void DeleteAccountHook::Call(CallPtr call) {
    const Json arguments = call->GetArgs();
    const Json& verification = MemberOf(arguments, "verify");
    Commands::AccountDelete& command = *login_.AccountDelete();
    const bool confirms = arguments.contains("verify");
    if (confirms && !(MemberOf(verification, "id").is_string() && IsCode(MemberOf(verification, "code")))) return RefuseArguments(std::move(call));
    if (!PassScreenInfo(arguments, command)) return RefuseArguments(std::move(call));
    Send(std::move(call), [&](void* userData) {
        if (!confirms) return command.SendWith(userData, true);
        return command.SendWith(TextOf(verification, "id"), NumberOf<std::uint32_t>(verification, "code"), userData, true);
    });
}

} // namespace VXN::Plugins::SablewrightId
