#pragma once

#include "server-sdk/commands/BaseCommand.h"

#include <cstdint>
#include <map>
#include <string>

namespace VXN::Plugins::SablewrightId {

inline constexpr const char* Domain = "Sablewright ID"; // of the account's errors

} // namespace VXN::Plugins::SablewrightId

// What the player's account asks of the server. None of them outlives the application, and a second sending replaces
// one that hasn't left yet. Credentials go with one request and are forgotten.
namespace VXN::Plugins::SablewrightId::Commands {

class AccountCommand : public VXN::Commands::BaseCommand {
public:
    // The page from which the player asks; for the next request only.
    void SetScreenInfo(const std::string& screenId, const std::string& screenType);
    bool IsPrivate() const override { return true; }

protected:
    AccountCommand(Object* parent, const char* name) : BaseCommand(parent, name, Type::Unique, false) {}

    void AddUnlessEmpty(const char* key, const std::string& text);
    void TakeScreenInfo();

private:
    std::string screenId_, screenType_;
};

class Login : public AccountCommand {
public:
    explicit Login(Object* parent = nullptr) : AccountCommand(parent, "sablewright-id-login") {}

    // Brings a deleted account back; for the next request only.
    void SetRestore(bool restore) { restore_ = restore; }

    bool SendWith(const std::string& email, bool registration, void* userData, bool force);
    bool SendWithGoogle(const std::string& idToken, bool registration, void* userData, bool force);
    bool SendWithFacebook(const std::string& accessToken, bool registration, void* userData, bool force);
    bool SendWithApple(const std::string& identityToken, const std::string& authCode, bool registration, void* userData, bool force);
    bool SendWithPassword(const std::string& email, const std::string& password, bool registration, void* userData, bool force);
    bool SendWithUsername(const std::string& username, const std::string& password, bool registration, void* userData, bool force);

    const Json& BuildData() override;

private:
    using Credentials = std::map<std::string, std::string>;

    bool SendCredentials(Credentials credentials, bool registration, void* userData, bool force);

    Credentials credentials_;
    bool registration_ = false, restore_ = false;
};

class LoginVerify : public AccountCommand {
public:
    explicit LoginVerify(Object* parent = nullptr) : AccountCommand(parent, "sablewright-id-login-verify") {}

    // Without a code the player must have followed the link in the mail.
    bool SendWith(const std::string& verificationId, void* userData, bool force) { return SendWith(verificationId, 0, userData, force); }
    bool SendWith(const std::string& verificationId, std::uint32_t code, void* userData, bool force);

    const Json& BuildData() override;

private:
    std::string verificationId_;
    std::uint32_t code_ = 0;
};

// Checks the number of a resident identity card.
class RIDVerify : public AccountCommand {
public:
    explicit RIDVerify(Object* parent = nullptr) : AccountCommand(parent, "sablewright-id-rid-verify") {}

    bool SendWith(const std::string& email, const std::string& cardNumber, void* userData, bool force);

    const Json& BuildData() override;

private:
    std::string email_, cardNumber_;
};

class SuggestProfile : public AccountCommand {
public:
    explicit SuggestProfile(Object* parent = nullptr) : AccountCommand(parent, "sablewright-id-profile-suggest") {}

    const Json& BuildData() override;
};

class GetProfile : public AccountCommand {
public:
    explicit GetProfile(Object* parent = nullptr) : AccountCommand(parent, "sablewright-id-profile-get") {}

    const Json& BuildData() override;
};

// What is set goes with every later request too, until the player logs out.
class SetProfile : public AccountCommand {
public:
    explicit SetProfile(Object* parent = nullptr) : AccountCommand(parent, "sablewright-id-profile-set") {}

    void SetNick(const std::string& nick) { nick_ = nick; }
    void SetColor(const std::string& color) { color_ = color; }
    void SetPicture(const std::string& picture) { picture_ = picture; }
    void SetSubscription(const std::string& id, bool enable) { subscriptions_[id] = enable; }
    void ForgetProfile();

    const Json& BuildData() override;

private:
    std::string nick_, color_, picture_;
    std::map<std::string, bool> subscriptions_;
};

class AccountDelete : public AccountCommand {
public:
    explicit AccountDelete(Object* parent = nullptr) : AccountCommand(parent, "sablewright-id-account-delete") {}

    // The first opens a verification, the second confirms it.
    bool SendWith(void* userData, bool force);
    bool SendWith(const std::string& verificationId, std::uint32_t code, void* userData, bool force);

    const Json& BuildData() override;

private:
    Json verification_;
};

} // namespace VXN::Plugins::SablewrightId::Commands
