#include "Classes/Server/VXNCommunicator.h"

#include "Classes/Data/DataManager.h"
#include "Classes/Director/GameDirector.h"
#include "Classes/Gui/GuiManager.h"
#include "Classes/Inventory/InventorySystem.h"
#include "corvel/files/AppSettings.h"
#include "corvel/game/BSystem.h"
#include "engine/files/Files.h"
#include "server-sdk/Manager.h"
#include "server-sdk/account/Commands.h"
#include "server-sdk/account/Login.h"
#include "server-sdk/account/Views.h"
#include "server-sdk/context/SessionConnection.h"
#include "server-sdk/context/Settings.h"
#include "server-sdk/device/BaseConsole.h"
#include "server-sdk/device/Utils.h"
#include "server-sdk/device/UtilsHelper.h"
#include "server-sdk/requests/RequestSender.h"

#include <thread>

using VXN::Context::Server;

namespace {

constexpr std::uint32_t requestTimeout = 15000, reconnectPause = 10000; // milliseconds
constexpr int sdkLogLevel = 3;
constexpr int supportGameId = 78;

Server::Type getVXNServerType(eServerType type) {
    switch (type) {
    case SRV_LOCALHOST: return Server::Type::Localhost;
    case SRV_DEVELOPMENT: return Server::Type::Development;
    case SRV_STAGING: return Server::Type::Staging;
    default: return Server::Type::Production;
    }
}

} // namespace

VXNCommunicator::VXNCommunicator() {
    commands_.setVXNCmdsManagerListener(this);
    storage_.setCmdsManager(&commands_);
    pointsChecker_.setCmdsManager(&commands_);
}

VXNCommunicator::~VXNCommunicator() {
    listener_ = nullptr;
    commands_.setVXNCmdsManagerListener(nullptr);
    enableSending(false);
    pointsChecker_.setActive(false);
    if (!manager_) return;
    {
        // Waits for the last batch, if the platform's thread is sending it.
        const std::lock_guard driving(manager_->GetDrivingLock());
        accountViews_.reset();
        login_.reset();
        manager_->GetSession()->Stop();
    }
    manager_.reset(); // first: it holds on to the commands that are on their way
    commands_.removeCmds();
}

// --- Setting up

void VXNCommunicator::init() {
    if (manager_) return;
    manager_ = std::make_unique<VXN::Manager>(static_cast<VXN::ManagerListener*>(this));
    configureSdk();
    pointsChecker_.setVXNPointCheckerListener(this);
    filesLoader_.setVXNDlcFilesLoaderListener(this);
    filesLoader_.initWithVXNObject(manager_.get());
    createAccount();
    listenToServerData();
    listenToSession();
    commands_.init(manager_.get());
    metricsSender_.init(manager_.get());
    engine::Files::get().addSearchPath(getDlcDirectoryPath());
}

void VXNCommunicator::configureSdk() {
    VXN::Context::Settings& settings = *manager_->GetSettings();
    auto servers = DataManager::getInstance().getGameMainInfo().servers;
    if (ownServer_) servers = {{serverType_, *ownServer_}};
    for (const auto& [type, info] : servers) {
        auto* server = new Server(info.domain, static_cast<std::uint32_t>(info.port), getVXNServerType(type));
        server->SetSecure(info.secure);
        settings.AddServer(server);
    }
    settings.SetSecretKey(appSetting("server_key"));
    settings.SetGameLanguage(gameLanguage_);
    settings.SetTimeout(requestTimeout);
    if (const std::string& token = GameDirector::getInstance().getNotificationsToken(); !token.empty()) settings.SetRemoteNotificationsToken(token);
    if (BSystem::getInstance()->getSystemValue(SV_DEVICE_BRAND) == "Amazon") settings.SetAmazon(true);
}

void VXNCommunicator::startCommunicateWithGCInfoOnce(const std::string& playerId, const std::string&) {
    if (manager_ && !playerId.empty()) manager_->GetSettings()->SetGooglePlayIdentifier(playerId, true);
    startCommunicateOnce();
}

void VXNCommunicator::startCommunicateOnce() {
    if (!manager_) return;
    manager_->GetConsole()->SetLogLevel(sdkLogLevel);
    manager_->GetSession()->GetSessionConnection()->SetAutoConnectTime(reconnectPause);
    if (Server* server = manager_->GetSettings()->GetServer(getVXNServerType(serverType_))) manager_->Start(server);
}

void VXNCommunicator::setPlayerGCInfo(const std::string& playerId, const std::string&) {
    if (!manager_ || playerId.empty() || manager_->GetSettings()->GetGooglePlayIdentifier() == playerId) return;
    handOverProgress();
    commands_.setupEnableSendCommnads(false);
    storage_.enableSendProgressToServer(false);
    manager_->GetSettings()->SetGooglePlayIdentifier(playerId, true);
}

void VXNCommunicator::setGameLanguage(const std::string& language) {
    gameLanguage_ = language;
    if (manager_) manager_->GetSettings()->SetGameLanguage(language);
}

void VXNCommunicator::setNotificationsToken(const std::string& token) {
    if (manager_) manager_->GetSettings()->SetRemoteNotificationsToken(token);
}

// --- Running

void VXNCommunicator::update(float seconds) {
    if (manager_) manager_->OnUpdate(seconds);
}

void VXNCommunicator::onPause() {
    if (!manager_ || manager_->IsPaused()) return;
    handOverProgress();
    // A page of the account needs its connection.
    if (GuiManager::getInstance().getSWIDState() == SWIDS_NONE) manager_->OnPause();
}

void VXNCommunicator::onResume() {
    if (manager_ && manager_->IsPaused()) {
        manager_->OnResume();
    } else if (login_) { // to a page of the account
        login_->OnPlayerReturned();
        manager_->GetUtils()->CheckPushNotificationActions(); // its code may have come by one
    }
    pointsChecker_.checkPointsInfo();
}

bool VXNCommunicator::handOverProgress() {
    if (isSessionOpen() && isProgressCurrent()) {
        enableSending(true); // whatever failed earlier
        forceSendRequest({}, {});
        if (errorExists_) enableSending(false);
        return true;
    }
    if (awaitingPlayerData_ || pendingPlayer_ || manager_->GetSession()->GetPlayerIdentifier(true) != lastPlayerId_) return false;
    commands_.keepOnDevice([this] {
        storage_.enableSendProgressToServer(true);
        storage_.sendSaveProgressCmds();
        pointsChecker_.sendRemoval();
    });
    return false;
}

void VXNCommunicator::finishSending(float atMostSeconds) {
    if (!manager_) return;
    if (manager_->IsPaused()) manager_->OnResume();
    if (!handOverProgress()) return;

    constexpr std::chrono::milliseconds step(2);
    const VXN::Utils::RequestSender& sender = *manager_->GetSession()->GetRequestSender();
    const auto end = std::chrono::steady_clock::now() + std::chrono::duration<float>(atMostSeconds);
    while (isSessionOpen() && (sender.IsSendingRequest() || sender.HasPendingRequests()) && std::chrono::steady_clock::now() < end) {
        std::this_thread::sleep_for(step);
        manager_->OnUpdate(0.1f); // hurries the pauses between tries
    }
}

void VXNCommunicator::forceSendRequest(const Answer& onComplete, const Answer& onError) {
    commands_.sendForcedCommand("custom_refresh", {}, onComplete, onError);
}

void VXNCommunicator::updateFirebaseRemoteConfigTags(BValue tags) {
    commands_.sendForcedCommand("firebase-remote-config", tags);
}

void VXNCommunicator::LogEvent(const std::string& type, const std::string& className, const std::string& object, const std::string& modifier,
                               const std::string& action, int value) {
    metricsSender_.addMetric(type, className, object, modifier, action, value);
}

// --- Content files

std::pair<int64_t, int64_t> VXNCommunicator::getDlcFileTotalAndCurrentSize(const std::string& file) {
    return filesLoader_.getDlcFileTotalAndCurrentSize(file);
}

void VXNCommunicator::onFileLoadProgress(const std::string& file, int64_t downloaded, int64_t total) {
    tell(&ServerCommunicatorListener::onDlcFileLoadProgress, file, downloaded, total);
}

void VXNCommunicator::onFileLoadError(const std::string& file, eServerDlcError error) {
    tell(&ServerCommunicatorListener::onDlcFileLoadError, file, error);
}

// --- The clock and the connection

int64_t VXNCommunicator::getCurrentTime() {
    return manager_ ? static_cast<int64_t>(manager_->GetUtils()->GetHelper()->GetCurrentTimeStampInMillis(false) / 1000) : 0;
}

int64_t VXNCommunicator::getDeviceTimeOffsetInSeconds() const {
    if (!manager_) return 0;
    const VXN::Utils::UtilsHelper& clock = *manager_->GetUtils()->GetHelper();
    return std::abs(static_cast<int64_t>(clock.GetCurrentTimeStampInMillis(true) / 1000) - static_cast<int64_t>(clock.GetLastServerStampInMillis() / 1000));
}

bool VXNCommunicator::isServerCommunicatorConnectedToInternet() {
    return manager_ && manager_->GetUtils()->GetHelper()->IsConnectedToInternet();
}

// --- Facts

std::string VXNCommunicator::getDeviceID() { return manager_ ? manager_->GetSettings()->GetDeviceIdentifier() : ""; }
std::string VXNCommunicator::getOSVersion() { return manager_ ? manager_->GetSettings()->GetOSVersion() : ""; }
std::string VXNCommunicator::getDeviceModel() { return manager_ ? manager_->GetSettings()->GetDeviceModel() : ""; }
std::string VXNCommunicator::getPlayerID() { return manager_ ? manager_->GetSession()->GetPlayerIdentifier(false) : ""; }

std::string VXNCommunicator::getGameVersion(bool withBuild) {
    if (!manager_) return {};
    const VXN::Context::Settings& settings = *manager_->GetSettings();
    return settings.GetGameVersion() + (withBuild ? '(' + std::to_string(settings.GetGameBuild()) + ')' : "");
}

std::string VXNCommunicator::getPlatform() {
    constexpr const char* names[] = {"", "ANDROID", "IOS", "MACOS", "Windows Store", "Windows Phone", "Amazon", "", "PC"};
    const auto platform = static_cast<size_t>(manager_ ? manager_->GetSettings()->GetPlatform() : 0);
    return platform < std::size(names) ? names[platform] : "";
}

bool VXNCommunicator::isPlayerFromATestGroup() {
    const std::string id = getPlayerID();
    return !id.empty() && id.back() >= '0' && id.back() <= '7';
}

std::string VXNCommunicator::getPlayerSpecialOffersTestGroup() {
    const std::string id = getPlayerID();
    return !id.empty() && id.back() >= '0' && id.back() <= '3' ? "A" : "B";
}

std::string VXNCommunicator::getSupportUrl() {
    if (!manager_) return {};
    std::string url = manager_->GetSupportURL(supportGameId, {{"ENERGY", std::to_string(InventorySystem::getInstance().getEnergy())},
                                                              {"CHAPTER", GameDirector::getInstance().getPlayerChapterString()}});
    std::erase(url, '+'); // blanks
    return url;
}
