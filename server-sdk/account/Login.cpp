#include "server-sdk/account/Login.h"

#include "server-sdk/Manager.h"
#include "server-sdk/account/Commands.h"
#include "server-sdk/context/Error.h"
#include "server-sdk/context/SessionConnection.h"
#include "server-sdk/context/Settings.h"
#include "server-sdk/device/Seal.h"
#include "server-sdk/device/Utils.h"
#include "server-sdk/device/UtilsHelper.h"
#include "server-sdk/requests/ResponseData.h"

#include <charconv>
#include <utility>

namespace VXN::Plugins::SablewrightId {

using Context::Error;
using Utils::ResponseData;

namespace {

constexpr const char* IdKey = "VXN::LOGIN::VID";
constexpr const char* EmailKey = "VXN::LOGIN::EMAIL";
constexpr const char* ExpiryKey = "VXN::LOGIN::EXPIRE";
constexpr const char* CodeLengthKey = "VXN::LOGIN::CODE_LENGTH";
constexpr const char* ResidentKey = "VXN::LOGIN::RID";
constexpr const char* AutomaticKey = "VXN::LOGIN::AUTO_VERIFY";

constexpr int NotConfirmedYet = 102;
constexpr int TokenRefused = 1045;
constexpr float RetryPause = 60;

} // namespace

Login::Login(const Object* parent)
    : Object(parent), loginCommand_(GetManager()->FindCommand<Commands::Login>()),
      verifyCommand_(GetManager()->FindCommand<Commands::LoginVerify>()), residentCommand_(GetManager()->FindCommand<Commands::RIDVerify>()) {
    Load();
    Listen();
}

Login::~Login() {
    Save();
}

void Login::Listen() {
    const auto onSuccess = [this](Utils::ResponseListener* command, auto handler) {
        return command->GetOnSuccessDispatcher().RegisterSafe([this, handler](ResponseData* response) {
            if (!canceled_) handler(response);
        });
    };
    const auto onFail = [this](Utils::ResponseListener* command, auto handler) {
        return command->GetOnFailDispatcher().RegisterSafe([this, handler](ResponseData* response, Error* error) {
            if (!canceled_ && !response->WillRetry()) handler(response, error);
        });
    };
    registrations_ = {
        onSuccess(loginCommand_, [this](ResponseData* response) { OnLoginResult(response); }),
        onFail(loginCommand_, [this](ResponseData* response, Error* error) { onFailed_.Invoke(this, response, error); }),
        onSuccess(verifyCommand_, [this](ResponseData* response) { OnVerifyResult(response); }),
        onFail(verifyCommand_, [this](ResponseData* response, Error* error) { OnVerifyFail(response, error); }),
        onSuccess(residentCommand_, [this](ResponseData* response) { OnResidentResult(response, nullptr); }),
        onFail(residentCommand_, [this](ResponseData* response, Error* error) { OnResidentResult(response, error); }),
        GetManager()->GetOnUpdateDispatcher().RegisterSafe([this](float seconds) { OnUpdate(seconds); }),
        GetManager()->GetOnResumeDispatcher().RegisterSafe([this] { OnPlayerReturned(); }),
        GetSession()->GetOnStateChangeDispatcher().RegisterSafe([this](Context::Session::State state) {
            if (state == Context::Session::State::Failed && GetSession()->GetSessionConnection()->GetLastErrorCode() == TokenRefused) Logout(true);
        }),
        GetUtils()->GetHelper()->GetOnPushNotificationActionDispatcher().RegisterSafe(
            [this](const std::string& data, const std::string& action, bool) { OnPushAction(data, action); }),
    };
}

// --- What outlives the application

void Login::Load() {
    const Utils::Utils& utils = *GetUtils();
    verification_ = {
        .id = Utils::Unseal(utils, utils.LoadCache(IdKey)),
        .email = utils.LoadCache(EmailKey),
        .expiry = utils.GetHelper()->LoadFromCachell(ExpiryKey),
        .codeLength = static_cast<std::uint32_t>(utils.GetHelper()->LoadFromCachell(CodeLengthKey)),
        .automatic = utils.LoadCache(AutomaticKey) == "T",
    };
    residentVerified_ = utils.LoadCache(ResidentKey) == "T";
    if (CanVerify() && verification_.automatic) retryTimer_ = RetryPause;
}

void Login::Save() const {
    const Utils::Utils& utils = *GetUtils();
    // Once the link has been followed, the id alone logs its holder in.
    utils.SaveCache(IdKey, verification_.id.empty() ? "" : Utils::Seal(utils, verification_.id));
    utils.SaveCache(EmailKey, verification_.email);
    utils.SaveCache(ExpiryKey, std::to_string(verification_.expiry));
    utils.SaveCache(CodeLengthKey, std::to_string(verification_.codeLength));
    utils.SaveCache(ResidentKey, residentVerified_ ? "T" : "F");
    utils.SaveCache(AutomaticKey, verification_.automatic ? "T" : "F");
}

void Login::Clear() {
    verification_ = {};
    retryTimer_ = 0;
    canceled_ = verifyingAutomatically_ = residentVerified_ = false;
    Save();
}

// --- Logging in

void Login::SetScreenInfo(const std::string& screenId, const std::string& screenType) {
    loginCommand_->SetScreenInfo(screenId, screenType);
    verifyCommand_->SetScreenInfo(screenId, screenType);
}

void Login::SetRestore(bool restore) {
    loginCommand_->SetRestore(restore);
}

Commands::Login& Login::Begin() {
    Clear();
    verifyCommand_->SetScreenInfo("", "");
    return *loginCommand_;
}

bool Login::LoginWith(const std::string& email, bool registration, void* userData) {
    return Begin().SendWith(email, registration, userData, true);
}

bool Login::LoginWithGoogle(const std::string& idToken, bool registration, void* userData) {
    return Begin().SendWithGoogle(idToken, registration, userData, true);
}

bool Login::LoginWithFacebook(const std::string& accessToken, bool registration, void* userData) {
    return Begin().SendWithFacebook(accessToken, registration, userData, true);
}

bool Login::LoginWithApple(const std::string& identityToken, const std::string& authCode, bool registration, void* userData) {
    return Begin().SendWithApple(identityToken, authCode, registration, userData, true);
}

bool Login::LoginWithPassword(const std::string& email, const std::string& password, bool registration, void* userData) {
    return Begin().SendWithPassword(email, password, registration, userData, true);
}

bool Login::LoginWithUsername(const std::string& username, const std::string& password, bool registration, void* userData) {
    return Begin().SendWithUsername(username, password, registration, userData, true);
}

void Login::OnLoginResult(ResponseData* response) {
    const Json& result = response->GetCCRData();
    accountEmail_ = TextOf(result, "email", accountEmail_);
    residentVerified_ = BoolOf(result, "rid");

    if (MemberOf(result, "nidt").is_string()) {
        TakeToken(TextOf(result, "nidt"), response);
    } else if (MemberOf(result, "id").is_string() && MemberOf(result, "expires_at").is_number() && MemberOf(result, "code_digits").is_number()) {
        // Bounded, so that no answer can overflow the sum.
        const auto time = [&](const char* key, std::int64_t otherwise) {
            return std::clamp<std::int64_t>(NumberOf(result, key, otherwise), 0, std::int64_t{1} << 60);
        };
        const std::int64_t now = Now();
        verification_ = {TextOf(result, "id"), accountEmail_, time("expires_at", 0) + now - time("stamp", now),
                         NumberOf<std::uint32_t>(result, "code_digits"), BoolOf(result, "auto_verify")};
        onVerificationStarted_.Invoke(this, std::string(verification_.id), accountEmail_, GetVerificationExpirationDuration());
        if (verification_.automatic) retryTimer_ = RetryPause;
    } else if (TextOf(result, "status") == "deleted") {
        const Json& color = MemberOf(result, "color");
        onAccountDeleted_.Invoke(this, accountEmail_, TextOf(result, "pic"), TextOf(result, "nick"), TextOf(color, "primary"), TextOf(color, "accent"));
    }
    Save();
}

void Login::TakeToken(const std::string& token, ResponseData* response) {
    CloseVerification();
    if (Context::Settings::ValidateSablewrightIdentifierToken(token).empty()) {
        Error error(this, Domain, Error::Code::ValidationFailed, "Invalid token");
        return onFailed_.Invoke(this, response, &error);
    }
    GetSettings()->SetSablewrightIdentifierToken(token, true);
    onSucceeded_.Invoke(this, std::string(GetSettings()->GetSablewrightIdentifier()));
    onStateChange_.Invoke(this, State::LoggedIn);
}

// --- The verification

std::int64_t Login::Now() const {
    return static_cast<std::int64_t>(GetUtils()->GetHelper()->GetCurrentTimeStampInMillis(true));
}

std::uint64_t Login::GetVerificationExpirationDuration() const {
    const std::int64_t now = Now();
    return verification_.expiry > now ? static_cast<std::uint64_t>(verification_.expiry - now) : 0;
}

bool Login::Verify(std::uint32_t code, void* userData) {
    if (canceled_ || !CanVerify()) {
        LogWarning("%s", canceled_ ? "Sablewright ID: Cannot verify. Login canceled." : "Sablewright ID: Cannot verify");
        return false;
    }
    loginCommand_->SetScreenInfo("", "");
    return verifyCommand_->SendWith(verification_.id, code, userData, true);
}

void Login::VerifyAutomatically() {
    retryTimer_ = 0;
    verifyingAutomatically_ = true;
    if (verifyCommand_->SendWith(verification_.id, nullptr, true)) return;
    LogWarning("Sablewright ID: Failed to send verification automatically");
    if (GetManager()->TakesCommands()) return; // it leaves when the session opens
    verifyingAutomatically_ = false;
    retryTimer_ = RetryPause;
}

void Login::OnPlayerReturned() {
    if (!canceled_ && CanVerify() && retryTimer_ > 0) VerifyAutomatically();
}

void Login::OnUpdate(float seconds) {
    if (canceled_ || !CanVerify() || !verification_.automatic || verifyingAutomatically_) return;
    if (verification_.expiry < Now()) {
        onCanceled_.Invoke(this);
        if (CanVerify()) VerifyAutomatically(); // the link may have been followed at the last moment
        return CloseVerification();
    }
    if (retryTimer_ <= 0) return;
    retryTimer_ -= seconds;
    if (retryTimer_ <= 0) VerifyAutomatically();
}

void Login::OnPushAction(const std::string& data, const std::string& action) {
    std::uint64_t code = 0;
    if (canceled_ || action != "sablewright_id_verified" || std::from_chars(data.data(), data.data() + data.size(), code).ec != std::errc()) return;
    GetManager()->OnceCommandsAreTaken([this, code, alive = std::weak_ptr(registrations_.front())] {
        if (alive.lock() && !Verify(static_cast<std::uint32_t>(code), nullptr)) LogWarning("Sablewright ID: Failed to send verification");
    });
}

void Login::OnVerifyResult(ResponseData* response) {
    verifyingAutomatically_ = false;
    if (const Json& token = MemberOf(response->GetCCRData(), "nidt"); token.is_string()) TakeToken(token.get<std::string>(), response);
}

void Login::OnVerifyFail(ResponseData* response, Error* error) {
    if (!std::exchange(verifyingAutomatically_, false)) return onFailed_.Invoke(this, response, error);
    // Whatever else goes wrong on the way says nothing about the link.
    if (error->GetDomain() == Domain && static_cast<int>(error->GetCode()) != NotConfirmedYet) return;
    retryTimer_ = RetryPause;
    LogWarning("Sablewright ID: Token not verified, retry in 60 seconds");
}

void Login::CloseVerification() {
    verification_.id.clear();
    verification_.email.clear();
    GetUtils()->SaveCache(IdKey, "");
    GetUtils()->SaveCache(EmailKey, "");
}

void Login::Cancel() {
    if (std::exchange(canceled_, true)) return;
    CloseVerification();
    LogWarning("Sablewright ID: Canceled");
}

// --- The account

bool Login::IsLoggedIn() const {
    return !GetSettings()->GetSablewrightIdentifier().empty();
}

bool Login::Logout(bool reopen) {
    SetProfile()->ForgetProfile(); // or the next account would get it
    if (!IsLoggedIn()) return false;
    GetSettings()->SetSablewrightIdentifierToken("", reopen); // a session that is reopening does so again
    if (!reopen) return false;
    Clear();
    onStateChange_.Invoke(this, State::LoggedOut);
    return true;
}

bool Login::VerifyResidentIdentityCard(const std::string& cardNumber, void* userData) {
    if (!accountEmail_.empty()) return residentCommand_->SendWith(accountEmail_, cardNumber, userData, true);
    LogWarning("Sablewright ID: Email not received yet");
    return false;
}

void Login::OnResidentResult(ResponseData* response, Error* error) {
    residentVerified_ = !error;
    Save();
    if (error) onResidentFailed_.Invoke(this, response, error);
    else onResidentVerified_.Invoke(this);
}

Commands::SuggestProfile* Login::SuggestProfile() const { return GetManager()->FindCommand<Commands::SuggestProfile>(); }
Commands::GetProfile* Login::GetProfile() const { return GetManager()->FindCommand<Commands::GetProfile>(); }
Commands::SetProfile* Login::SetProfile() const { return GetManager()->FindCommand<Commands::SetProfile>(); }
Commands::AccountDelete* Login::AccountDelete() const { return GetManager()->FindCommand<Commands::AccountDelete>(); }

} // namespace VXN::Plugins::SablewrightId
