// The maker's player account, and the end of a player.
#include "Classes/Server/VXNCommunicator.h"

#include "Classes/Data/DataHelper.h"
#include "Classes/Director/GameDirector.h"
#include "Classes/Gui/GuiManager.h"
#include "corvel/files/BProfileManager.h"
#include "corvel/game/BGameManager.h"
#include "engine/core/Trace.h"
#include "server-sdk/Manager.h"
#include "server-sdk/account/Commands.h"
#include "server-sdk/account/Login.h"
#include "server-sdk/account/Views.h"
#include "server-sdk/commands/Deactivate.h"
#include "server-sdk/context/Error.h"
#include "server-sdk/requests/ResponseData.h"

namespace Account = VXN::Plugins::SablewrightId;
using Account::Login;
using VXN::Context::Error;
using VXN::Utils::ResponseData;

namespace {

constexpr int accountUnknown = 1000;

BValue accountValue(const VXN::Json& json) {
    BValue value;
    dataHelper::VXNJsonToBValue(json, value);
    return value;
}

std::string accountText(const BValue& record, std::string_view key) {
    return record.at(key).checkType(BValue::STRING) ? record.at(key).getString() : std::string();
}

void logLoginSteps(Login& login) {
    login.GetOnLoginFailedDispatcher().Register([](Login*, ResponseData*, Error*) { engine::trace("Sablewright ID: FAILED"); });
    login.GetOnLoginCanceledDispatcher().Register([](Login*) { engine::trace("Sablewright ID: CANCELED"); });
    login.GetOnLoginVerificationStartedDispatcher().Register([](Login* verifying, const std::string&, const std::string&, std::uint64_t left) {
        engine::trace("Sablewright ID: VERIFICATION STARTED (%s, %s, %lld)", "***", "***", static_cast<long long>(left));
        engine::trace("Sablewright ID: RID (%s)", verifying->ShoudVerifyResidentIdentityCard() ? "VERIFIED" : "UNVERIFIED");
    });
}

// For the settings.
void rememberAccount(const std::string& email, const std::string& nick, const std::string& avatar) {
    BProfileManager& device = *BGameManager::getInstance()->getProfileManager();
    device.setString("email_swid", email);
    device.setString("nick_swid", nick);
    device.setString("avatar_swid", avatar);
    device.flushData();
}

} // namespace

void VXNCommunicator::createAccount() {
    login_ = std::make_unique<Login>(manager_.get());
    logLoginSteps(*login_);
    login_->GetOnLoginSucceededDispatcher().Register([this](Login*, const std::string& account) {
        engine::trace("Sablewright ID: OK (%s)", account.c_str());
        tell(&ServerCommunicatorListener::onSablewrightIdConnected);
        accountInited_ = true;
    });
    login_->GetOnLoginStateChangeDispatcher().Register([this](Login*, Login::State state) {
        engine::trace("Sablewright ID: state %d", static_cast<int>(state));
        onLoginStateChange(state == Login::State::LoggedIn);
    });
    // A page has asked for the profile.
    login_->GetProfile()->GetOnSuccessDispatcher().Register([this](ResponseData* response) {
        if (!login_->IsLoggedIn()) return;
        if (response->GetCCRData().is_object()) {
            onSablewrightIdInfoUpdated(accountValue(response->GetCCRData()));
            accountInited_ = true;
        }
        tell(&ServerCommunicatorListener::onSablewrightIdConnected);
        tell(&ServerCommunicatorListener::onSablewrightIdInfoUpdated);
    });

    accountViews_ = std::make_unique<Account::Views>(*login_);
    accountViews_->GetOnOpenStateChangeDispatcher().Register([](bool open) { GameDirector::getInstance().onSWIDViewStateSwitched(open); });

    auto* deactivate = manager_->FindCommand<VXN::Commands::Deactivate>();
    deactivate->GetOnSuccessDispatcher().Register([this](ResponseData* response) {
        const std::string token = VXN::TextOf(response->GetCCRData(), "token");
        if (!token.empty()) return tell(&ServerCommunicatorListener::onDeactivateTokenReceived, token);
        if (!onDeactivationAnswer_) return;
        login_->Logout(false);
        forgetAccount();
        std::exchange(onDeactivationAnswer_, nullptr)(true);
    });
    deactivate->GetOnFailDispatcher().Register([this](ResponseData* response, Error*) {
        if (onDeactivationAnswer_ && !response->WillRetry()) std::exchange(onDeactivationAnswer_, nullptr)(false);
    });
}

void VXNCommunicator::initSablewrightID() {
    if (!manager_ || profileCommand_) return;
    profileCommand_ = std::make_unique<Account::Commands::GetProfile>(manager_.get());
    profileCommand_->GetOnSuccessDispatcher().Register([this](ResponseData* response) {
        if (!login_->IsLoggedIn() || !response->GetCCRData().is_object()) return;
        onSablewrightIdInfoUpdated(accountValue(response->GetCCRData()));
        accountInited_ = true;
        tell(&ServerCommunicatorListener::onSablewrightIdInfoUpdated);
    });
    profileCommand_->GetOnFailDispatcher().Register([this](ResponseData*, Error* error) {
        accountInfo_.clear();
        if (login_ && error->GetDomain() == Account::Domain && static_cast<int>(error->GetErrorCode()) == accountUnknown) login_->Logout(true);
    });
}

void VXNCommunicator::onLoginStateChange(bool loggedIn) {
    accountInited_ = loggedIn;
    profileAskedAgain_ = false;
    if (!loggedIn) {
        forgetAccount();
        return tell(&ServerCommunicatorListener::onSablewrightIdInfoUpdated);
    }
    queryGetPlayerProfileVXN();
    tell(&ServerCommunicatorListener::onSablewrightIdConnected);

    // These have invited the player to log in.
    GuiManager& gui = GuiManager::getInstance();
    if (gui.isWindowOpen("WND_SABLEWRIGHT_ID_WELCOME")) {
        gui.setShowNextStartingWindowAfterSWIDWelcome(false);
        gui.addCloseWndAction("WND_SABLEWRIGHT_ID_WELCOME");
    }
    if (gui.isWindowOpen("WND_NO_ENERGY")) gui.addCloseWndAction("WND_NO_ENERGY");
}

// --- The profile

void VXNCommunicator::queryGetPlayerProfileVXN() {
    if (!profileCommand_ || !login_->IsLoggedIn()) return;
    // The session reopens for a login, and takes no command before it is through.
    manager_->OnceCommandsAreTaken([this] {
        if (login_->IsLoggedIn()) profileCommand_->Send(true);
    });
}

void VXNCommunicator::onSablewrightIdInfoUpdated(const BValue& info) {
    accountInfo_ = info;
    const std::string email = parseSWIDEmail(), nick = parseSWIDNickName(), avatar = parseSWIDAvatarURL();
    if (email.empty() && nick.empty() && avatar.empty()) {
        accountInfo_.clear();
        // A new account may not be filled in yet; one that stays empty isn't asked for ever.
        if (!std::exchange(profileAskedAgain_, true)) queryGetPlayerProfileVXN();
        return;
    }
    profileAskedAgain_ = false;
    rememberAccount(email, nick, avatar);
}

// Whoever plays next must not find them.
void VXNCommunicator::forgetAccount() {
    accountInfo_.clear();
    rememberAccount({}, {}, {});
}

std::string VXNCommunicator::parseSWIDEmail() const { return accountText(accountInfo_, "email"); }
std::string VXNCommunicator::parseSWIDNickName() const { return accountText(accountInfo_, "nick"); }

// That of the active picture, else of the last.
std::string VXNCommunicator::parseSWIDAvatarURL() const {
    const BValue& pictures = accountInfo_.at("pictures");
    if (!pictures.checkType(BValue::VECTOR)) return accountText(accountInfo_, "picture");
    std::string url;
    for (const BValue& picture : pictures.getValueVector()) {
        if (picture.at("url").checkType(BValue::STRING)) url = picture.at("url").getString();
        if (picture.at("active") == BValue(true)) break;
    }
    return url;
}

// --- The pages. The progress leaves first: behind them the session may become another player's.

void VXNCommunicator::showSablewrightIdView() {
    if (!accountViews_) return;
    handOverProgress();
    GuiManager::getInstance().setSWIDState(SWIDS_ACCOUNT);
    accountViews_->ShowDefault(true);
}

void VXNCommunicator::showSablewrightProfile() {
    if (!accountViews_) return;
    handOverProgress();
    GuiManager::getInstance().setSWIDState(SWIDS_PROFILE);
    accountViews_->ShowProfile(true);
}

void VXNCommunicator::showSablewrightFaq() {
    if (!accountViews_) return;
    handOverProgress();
    GuiManager::getInstance().setSWIDState(SWIDS_FAQ);
    accountViews_->ShowFaq(true);
}

// --- The end of a player: the server answers the request with a token, which confirms it

void VXNCommunicator::requestPlayerDeactivation() {
    if (manager_) manager_->OnceCommandsAreTaken([this] { manager_->FindCommand<VXN::Commands::Deactivate>()->RequestDeactivation(true); });
}

void VXNCommunicator::deactivatePlayer(const std::string& token, std::function<void(bool accepted)> onAnswer) {
    if (!manager_ || token.empty() || !manager_->TakesCommands()) return onAnswer(false);
    onDeactivationAnswer_ = std::move(onAnswer);
    manager_->FindCommand<VXN::Commands::Deactivate>()->VerifyDeactivation(token, true);
}
