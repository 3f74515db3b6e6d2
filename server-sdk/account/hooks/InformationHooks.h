#pragma once

#include "server-sdk/account/JavascriptHook.h"

#include <functional>

// These need no server, and answer at once.
namespace VXN::Plugins::SablewrightId {

class Login;

// What shapes the login pages.
class GetClientDataHook : public JavascriptHook {
public:
    explicit GetClientDataHook(Login& login) : login_(login) {}
    void Call(std::unique_ptr<JavascriptHookInvocation> call) override;

private:
    Login& login_;
};

class GetSupportInfoHook : public JavascriptHook {
public:
    using Provider = std::function<std::string()>;

    // The providers outlive the hook, and may be set later.
    GetSupportInfoHook(Login& login, const Provider& url, const Provider& info) : login_(login), url_(url), info_(info) {}
    void Call(std::unique_ptr<JavascriptHookInvocation> call) override;

private:
    Login& login_;
    const Provider &url_, &info_;
};

// The arguments are an event for the server's metrics.
class LogEventHook : public JavascriptHook {
public:
    explicit LogEventHook(Login& login) : login_(login) {}
    void Call(std::unique_ptr<JavascriptHookInvocation> call) override;

private:
    Login& login_;
};

} // namespace VXN::Plugins::SablewrightId
