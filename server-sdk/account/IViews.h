#pragma once

#include "server-sdk/Dispatcher.h"

#include <cstdint>
#include <memory>
#include <string>

namespace VXN::Plugins::SablewrightId {

class JavascriptHook;

// The account's web pages. The flag is for the platform that shows them.
class IViews {
public:
    virtual ~IViews() = default;

    // The profile of whoever is logged in, else the login.
    virtual void ShowDefault(bool flag) = 0;
    virtual void ShowLogin(bool flag) = 0;
    virtual void ShowLogin(const char* errorDomain, std::uint32_t errorCode, bool flag) = 0;
    virtual void ShowProfile(bool flag) = 0;
    virtual void ShowVerify(const char* text, bool flag) = 0;
    virtual void ShowFaq(bool flag) = 0;
    // Pages of other platforms.
    virtual void ShowFbMigration(const char* text, bool flag) {}
    virtual void ShowFacebookLogin(bool flag) {}
    virtual void ShowGoogleLogin(bool flag) {}

    // The first of a name stays.
    virtual void RegisterHook(const std::string& name, std::unique_ptr<JavascriptHook> hook) = 0;
    virtual Utils::Dispatcher<bool>& GetOnOpenStateChangeDispatcher() = 0;
};

} // namespace VXN::Plugins::SablewrightId
