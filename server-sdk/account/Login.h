#pragma once

#include "server-sdk/Dispatcher.h"
#include "server-sdk/Object.h"

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace VXN::Context {
class Error;
}
namespace VXN::Utils {
class ResponseData;
}

namespace VXN::Plugins::SablewrightId {

namespace Commands {
class AccountDelete;
class GetProfile;
class Login;
class LoginVerify;
class RIDVerify;
class SetProfile;
class SuggestProfile;
} // namespace Commands

// Logs the player in to the maker's account and out again. Most logins open a verification first: the server mails a code
// and a link, and gives the account's token for either. An open verification outlives the application.
// Goes before the manager does.
class Login : public Object {
public:
    enum class State { LoggedIn = 0, LoggedOut = 1 };
    // The response is null for a token that came by other ways.
    using OnFailure = Utils::Dispatcher<Login*, Utils::ResponseData*, Context::Error*>;
    using OnAccountDeleted = Utils::Dispatcher<Login*, const std::string& /* e-mail */, std::string /* picture */, std::string /* nick */,
                                               std::string /* primary colour */, std::string /* accent colour */>;
    using OnVerificationStarted =
        Utils::Dispatcher<Login*, const std::string& /* its id */, const std::string& /* e-mail */, std::uint64_t /* milliseconds left */>;

    explicit Login(const Object* parent);
    ~Login() override;

    void Load();
    void Save() const;
    void Clear() override;

    // --- Each begins anew, and returns whether sending has started. The user data comes back with the response.
    void SetScreenInfo(const std::string& screenId, const std::string& screenType);
    void SetRestore(bool restore);
    bool LoginWith(const std::string& email, bool registration, void* userData);
    bool LoginWithGoogle(const std::string& idToken, bool registration, void* userData);
    bool LoginWithFacebook(const std::string& accessToken, bool registration, void* userData);
    bool LoginWithApple(const std::string& identityToken, const std::string& authCode, bool registration, void* userData);
    bool LoginWithPassword(const std::string& email, const std::string& password, bool registration, void* userData);
    bool LoginWithUsername(const std::string& username, const std::string& password, bool registration, void* userData);

    // --- The verification. One that has expired is still open: the server has the last word.
    bool CanVerify() const { return !verification_.id.empty() && verification_.expiry != 0; }
    bool Verify(std::uint32_t code, void* userData);
    std::uint64_t GetVerificationExpirationDuration() const;
    std::uint32_t GetVerificationCodeLength() const { return verification_.codeLength; }
    void OnVerificationFinished(const std::string& token) { TakeToken(token, nullptr); }
    // Perhaps from the mail, where he has followed the link.
    void OnPlayerReturned();
    // Nothing is heard of this login any more.
    void Cancel();

    bool IsLoggedIn() const;
    // Listeners only hear of it where the session reopens, which is the result.
    bool Logout(bool reopen);

    bool ShoudVerifyResidentIdentityCard() const { return !residentVerified_; }
    bool VerifyResidentIdentityCard(const std::string& cardNumber, void* userData);

    // The manager's own.
    Commands::SuggestProfile* SuggestProfile() const;
    Commands::GetProfile* GetProfile() const;
    Commands::SetProfile* SetProfile() const;
    Commands::AccountDelete* AccountDelete() const;

    OnAccountDeleted& GetOnLoginAccountDeletedDispatcher() { return onAccountDeleted_; }
    Utils::Dispatcher<Login*, const std::string& /* the account */>& GetOnLoginSucceededDispatcher() { return onSucceeded_; }
    OnVerificationStarted& GetOnLoginVerificationStartedDispatcher() { return onVerificationStarted_; }
    // An automatic verification has expired.
    Utils::Dispatcher<Login*>& GetOnLoginCanceledDispatcher() { return onCanceled_; }
    OnFailure& GetOnLoginFailedDispatcher() { return onFailed_; }
    Utils::Dispatcher<Login*, State>& GetOnLoginStateChangeDispatcher() { return onStateChange_; }
    Utils::Dispatcher<Login*>& GetOnVerifyRIDSucceededDispatcher() { return onResidentVerified_; }
    OnFailure& GetOnVerifyRIDFailedDispatcher() { return onResidentFailed_; }

private:
    struct Verification {
        std::string id, email;
        std::int64_t expiry = 0; // milliseconds on the device's clock
        std::uint32_t codeLength = 0;
        bool automatic = false; // the link in the mail will do; nobody has to type the code
    };

    void Listen();
    Commands::Login& Begin();
    std::int64_t Now() const;
    void OnLoginResult(Utils::ResponseData* response);
    void OnVerifyResult(Utils::ResponseData* response);
    void OnVerifyFail(Utils::ResponseData* response, Context::Error* error);
    void OnResidentResult(Utils::ResponseData* response, Context::Error* error);
    void OnUpdate(float seconds);
    void OnPushAction(const std::string& data, const std::string& action);
    void VerifyAutomatically();
    void TakeToken(const std::string& token, Utils::ResponseData* response);
    void CloseVerification();

    OnAccountDeleted onAccountDeleted_;
    Utils::Dispatcher<Login*, const std::string&> onSucceeded_;
    OnVerificationStarted onVerificationStarted_;
    Utils::Dispatcher<Login*> onCanceled_, onResidentVerified_;
    OnFailure onFailed_, onResidentFailed_;
    Utils::Dispatcher<Login*, State> onStateChange_;

    Commands::Login* loginCommand_;
    Commands::LoginVerify* verifyCommand_;
    Commands::RIDVerify* residentCommand_;
    std::vector<std::shared_ptr<void>> registrations_;

    Verification verification_;
    float retryTimer_ = 0; // seconds to the next automatic try; 0 for none
    bool verifyingAutomatically_ = false, residentVerified_ = false, canceled_ = false;
    std::string accountEmail_;
};

} // namespace VXN::Plugins::SablewrightId
