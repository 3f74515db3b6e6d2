#pragma once

#include "server-sdk/account/hooks/PendingCallsHook.h"

// Each sends one command, and hands the server's result to the page as it is.
namespace VXN::Plugins::SablewrightId {

class Login;

// A profile for a new account; once, until it is enabled again.
class SuggestProfileHook : public PendingCallsHook {
public:
    explicit SuggestProfileHook(Login& login);
    void Call(CallPtr call) override;
    void SetEnabled(bool enabled) { enabled_ = enabled; }

private:
    Login& login_;
    bool enabled_ = true;
};

// The profile page asks while the session is still reopening for the login, so its calls wait for the session.
class GetProfileHook : public PendingCallsHook {
public:
    explicit GetProfileHook(Login& login);
    void Call(CallPtr call) override;

private:
    void SendWaiting();
    void FailWaiting();

    Login& login_;
    std::vector<void*> waiting_;
};

// {"nick", "picture", "color", "subscriptions": [{"id", "enable"}], "eventData"}, all optional.
class SetProfileHook : public PendingCallsHook {
public:
    explicit SetProfileHook(Login& login);
    void Call(CallPtr call) override;

private:
    Login& login_;
};

// First without arguments, which mails a code; then with {"verify": {"id", "code"}}.
class DeleteAccountHook : public PendingCallsHook {
public:
    explicit DeleteAccountHook(Login& login);
    void Call(CallPtr call) override;

private:
    Login& login_;
};

} // namespace VXN::Plugins::SablewrightId
