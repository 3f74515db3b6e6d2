#include "server-sdk/account/Commands.h"

#include "server-sdk/Manager.h"
#include "server-sdk/commands/OpenSession.h"
#include "server-sdk/context/Settings.h"

#include <utility>

namespace VXN::Plugins::SablewrightId::Commands {

void AccountCommand::SetScreenInfo(const std::string& screenId, const std::string& screenType) {
    screenId_ = screenId;
    screenType_ = screenType;
}

void AccountCommand::AddUnlessEmpty(const char* key, const std::string& text) {
    if (!text.empty()) data_[key] = text;
}

void AccountCommand::TakeScreenInfo() {
    if (!screenId_.empty()) data_["eventData"]["screenId"] = std::exchange(screenId_, {});
    if (!screenType_.empty()) data_["eventData"]["screenType"] = std::exchange(screenType_, {});
}

// --- Logging in

bool Login::SendWith(const std::string& email, bool registration, void* userData, bool force) {
    return SendCredentials({{"email", email}}, registration, userData, force);
}

bool Login::SendWithGoogle(const std::string& idToken, bool registration, void* userData, bool force) {
    return SendCredentials({{"google_id_token", idToken}}, registration, userData, force);
}

bool Login::SendWithFacebook(const std::string& accessToken, bool registration, void* userData, bool force) {
    return SendCredentials({{"facebook_access_token", accessToken}}, registration, userData, force);
}

bool Login::SendWithApple(const std::string& identityToken, const std::string& authCode, bool registration, void* userData, bool force) {
    if (identityToken.empty() || authCode.empty()) return SendCredentials({}, registration, userData, force);
    return SendCredentials({{"apple_identifier_token", identityToken}, {"apple_auth_code", authCode}}, registration, userData, force);
}

bool Login::SendWithPassword(const std::string& email, const std::string& password, bool registration, void* userData, bool force) {
    return SendCredentials({{"email", email}, {"password", password}}, registration, userData, force);
}

bool Login::SendWithUsername(const std::string& username, const std::string& password, bool registration, void* userData, bool force) {
    return SendCredentials({{"username", username}, {"password", password}}, registration, userData, force);
}

bool Login::SendCredentials(Credentials credentials, bool registration, void* userData, bool force) {
    credentials_ = std::move(credentials);
    registration_ = registration;
    return Send(userData, force);
}

const Json& Login::BuildData() {
    data_ = {{"session", GetManager()->FindCommand<VXN::Commands::OpenSession>()->BuildData()}};
    for (const auto& [key, text] : std::exchange(credentials_, {})) AddUnlessEmpty(key.c_str(), text);
    if (std::exchange(registration_, false)) data_["registration"] = true;
    if (std::exchange(restore_, false)) data_["restore"] = true;
    TakeScreenInfo();
    return data_;
}

bool LoginVerify::SendWith(const std::string& verificationId, std::uint32_t code, void* userData, bool force) {
    verificationId_ = verificationId;
    code_ = code;
    return Send(userData, force);
}

const Json& LoginVerify::BuildData() {
    data_ = {{"id", verificationId_}};
    if (code_) data_["code"] = std::exchange(code_, 0);
    TakeScreenInfo();
    return data_;
}

bool RIDVerify::SendWith(const std::string& email, const std::string& cardNumber, void* userData, bool force) {
    email_ = email;
    cardNumber_ = cardNumber;
    return Send(userData, force);
}

const Json& RIDVerify::BuildData() {
    return data_ = {{"email", email_}, {"rid", cardNumber_}};
}

// --- The profile

const Json& SuggestProfile::BuildData() {
    const Context::Settings& settings = *GetSettings();
    return data_ = {{"device", settings.GetDeviceIdentifier()}, {"platform", settings.GetPlatform()}, {"language", settings.GetGameLanguage()}};
}

const Json& GetProfile::BuildData() {
    const Context::Settings& settings = *GetSettings();
    return data_ = {{"id", settings.GetSablewrightIdentifierToken()}, {"platform", settings.GetPlatform()}, {"language", settings.GetGameLanguage()}};
}

void SetProfile::ForgetProfile() {
    nick_.clear();
    color_.clear();
    picture_.clear();
    subscriptions_.clear();
}

const Json& SetProfile::BuildData() {
    data_ = {{"id", GetSettings()->GetSablewrightIdentifierToken()}};
    AddUnlessEmpty("nick", nick_);
    AddUnlessEmpty("color", color_);
    AddUnlessEmpty("picture", picture_);
    for (const auto& [id, enable] : subscriptions_) data_["subscriptions"].push_back({{"id", id}, {"enable", enable}});
    TakeScreenInfo();
    return data_;
}

bool AccountDelete::SendWith(void* userData, bool force) {
    verification_ = nullptr;
    return Send(userData, force);
}

bool AccountDelete::SendWith(const std::string& verificationId, std::uint32_t code, void* userData, bool force) {
    verification_ = Json::object();
    if (!verificationId.empty()) verification_["id"] = verificationId;
    if (code) verification_["code"] = code;
    return Send(userData, force);
}

const Json& AccountDelete::BuildData() {
    data_ = {{"id", GetSettings()->GetSablewrightIdentifierToken()}};
    if (verification_.is_object()) data_["verify"] = std::exchange(verification_, nullptr);
    TakeScreenInfo();
    return data_;
}

} // namespace VXN::Plugins::SablewrightId::Commands
