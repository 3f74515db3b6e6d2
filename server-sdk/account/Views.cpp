#include "server-sdk/account/Views.h"

#include "server-sdk/account/AndroidViews.h"
#include "server-sdk/account/Login.h"
#include "server-sdk/account/hooks/InformationHooks.h"
#include "server-sdk/account/hooks/LoginHooks.h"
#include "server-sdk/account/hooks/ProfileHooks.h"

namespace VXN::Plugins::SablewrightId {

Views::Views(Login& login) : Object(&login), platform_(std::make_unique<AndroidViews>(login)) {
    RegisterDefaultHooks(login);
    RegisterStateListeners(login);
}

Views::~Views() = default;

void Views::RegisterHook(const std::string& name, std::unique_ptr<JavascriptHook> hook) {
    platform_->RegisterHook(name, std::move(hook));
}

void Views::RegisterDefaultHooks(Login& login) {
    auto suggestions = std::make_unique<SuggestProfileHook>(login);
    suggestions_ = suggestions.get();
    RegisterHook("login-with", std::make_unique<LoginWithHook>(login));
    RegisterHook("logout", std::make_unique<LogoutHook>(login));
    RegisterHook("verify", std::make_unique<VerifyHook>(login));
    RegisterHook("cancel-verify", std::make_unique<CancelVerifyHook>(login));
    RegisterHook("suggest-profile", std::move(suggestions));
    RegisterHook("get-profile", std::make_unique<GetProfileHook>(login));
    RegisterHook("set-profile", std::make_unique<SetProfileHook>(login));
    RegisterHook("get-client-data", std::make_unique<GetClientDataHook>(login));
    RegisterHook("get-support-info", std::make_unique<GetSupportInfoHook>(login, supportUrl_, supportInfo_));
    RegisterHook("log-event", std::make_unique<LogEventHook>(login));
    RegisterHook("delete-account", std::make_unique<DeleteAccountHook>(login));
}

void Views::RegisterStateListeners(Login& login) {
    registrations_ = {
        login.GetOnLoginSucceededDispatcher().RegisterSafe([this](Login*, const std::string&) { ShowProfile(false); }),
        GetOnOpenStateChangeDispatcher().RegisterSafe([this](bool open) {
            if (!open) suggestions_->SetEnabled(true);
        }),
        login.GetOnLoginStateChangeDispatcher().RegisterSafe([this](Login*, Login::State state) {
            if (state == Login::State::LoggedIn) return ShowProfile(false);
            suggestions_->SetEnabled(false); // it would suggest the account that was just left
            ShowLogin(false);
        }),
    };
}

} // namespace VXN::Plugins::SablewrightId
