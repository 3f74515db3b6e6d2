#pragma once

#include "server-sdk/account/hooks/PendingCallsHook.h"

namespace VXN::Plugins::SablewrightId {

class Login;

// A step of logging in: a failure goes to the call that caused it, and a success ends all calls without a word.
class LoginStepHook : public PendingCallsHook {
protected:
    explicit LoginStepHook(Login& login);

    Login& login_;
};

// {"email", "restore", "eventData"}. Answers that a code was mailed, or that the account is deleted.
class LoginWithHook : public LoginStepHook {
public:
    explicit LoginWithHook(Login& login);
    void Call(CallPtr call) override;
};

// {"code", "eventData"}
class VerifyHook : public LoginStepHook {
public:
    explicit VerifyHook(Login& login) : LoginStepHook(login) {}
    void Call(CallPtr call) override;
};

class LogoutHook : public JavascriptHook {
public:
    explicit LogoutHook(Login& login) : login_(login) {}
    void Call(std::unique_ptr<JavascriptHookInvocation> call) override;

private:
    Login& login_;
};

class CancelVerifyHook : public JavascriptHook {
public:
    explicit CancelVerifyHook(Login& login) : login_(login) {}
    void Call(std::unique_ptr<JavascriptHookInvocation> call) override;

private:
    Login& login_;
};

} // namespace VXN::Plugins::SablewrightId
