#include "server-sdk/device/UtilsHelper.h"

#include "server-sdk/Manager.h"
#include "server-sdk/commands/HandleMessage.h"
#include "server-sdk/context/Settings.h"
#include "server-sdk/device/Utils.h"

#include <charconv>
#include <chrono>
#include <cstdlib>
#include <ctime>

namespace VXN::Utils {

namespace {

constexpr const char* ServerStampKey = "VXN::MANAGER::STAMP";
constexpr const char* LocalStampKey = "VXN::SESSION::LOCAL_STAMP";
constexpr std::uint64_t Hour = 3600000;

std::uint64_t WallClock() {
    using namespace std::chrono;
    return static_cast<std::uint64_t>(duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count());
}

} // namespace

UtilsHelper::UtilsHelper(Utils* utils) : utils_(utils) {
    serverStamp_ = static_cast<std::uint64_t>(LoadFromCachell(ServerStampKey));
    localStamp_ = static_cast<std::uint64_t>(LoadFromCachell(LocalStampKey));

    const std::uint64_t estimate = GetCurrentServerTimeStampInMillis(), now = WallClock(), stable = GetStableDeviceTime();
    const std::uint64_t difference = now > estimate ? now - estimate : estimate - now;
    // After a restart of the device the old stamp says nothing about the time that has passed.
    if (difference > Hour && stable < localStamp_) {
        serverStamp_ = now;
        localStamp_ = stable;
    }
}

UtilsHelper::~UtilsHelper() = default;

void UtilsHelper::Init() {
    utils_->LogInfo("UtilsHelper::Init()");
    Manager& manager = *utils_->GetManager();
    utils_->UpdateNetworkStatus(false);
    const auto update = [this] { utils_->UpdateNetworkStatus(utils_->GetManager()->IsPaused()); };
    manager.GetOnResumeDispatcher().Register(update);
    manager.GetOnPauseDispatcher().Register(update);

    onPushNotificationAction_.Register([this](const std::string& message, const std::string& action, bool local) {
        const bool isLoginCode = action == "sablewright_id_verified"; // the account's own affair, which nobody else may read
        utils_->LogInfo("OnPushNotificationAction('<green>%s</>', '<green>%s</>', local=<green>%d</>)",
                        isLoginCode ? "***" : message.c_str(), action.c_str(), local);
        if (local || isLoginCode) return;
        // The tap may be what has brought the player back, after so long that the session opens anew.
        utils_->GetManager()->OnceCommandsAreTaken([this, message, action] {
            utils_->GetManager()->FindCommand<Commands::HandleMessage>()->HandlePushNotificationMessage(message, action);
        });
    });
    const auto ask = [this] { utils_->CheckPushNotificationActions(); };
    utils_->RunOnMainThread([ask](Object*) { ask(); });
    manager.GetOnResumeDispatcher().Register(ask);
}

void UtilsHelper::UpdateServerTime(std::uint64_t serverTime) {
    utils_->LogInfo("UtilsHelper::UpdateServerTime('<green>%llu</>')", static_cast<unsigned long long>(serverTime));
    serverStamp_ = serverTime;
    localStamp_ = GetStableDeviceTime();
    utils_->SaveCache(ServerStampKey, std::to_string(serverStamp_));
    utils_->SaveCache(LocalStampKey, std::to_string(localStamp_));
}

void UtilsHelper::UpdateLastServerUpdateTime(std::uint64_t time) {
    utils_->LogInfo("UtilsHelper::UpdateLastServerUpdateTime('<green>%llu</>')", static_cast<unsigned long long>(time));
    lastServerUpdateStamp_ = time;
}

std::uint64_t UtilsHelper::GetStableDeviceTime() const {
    const std::uint64_t upTime = utils_->GetUpTime();
    return upTime ? upTime : WallClock();
}

std::uint64_t UtilsHelper::GetCurrentServerTimeStampInMillis() const {
    return serverStamp_ ? serverStamp_ + GetStableDeviceTime() - localStamp_ : 0;
}

std::uint64_t UtilsHelper::GetCurrentTimeStampInMillis(bool deviceOnly) const {
    const std::uint64_t serverTime = deviceOnly ? 0 : GetCurrentServerTimeStampInMillis();
    return serverTime ? serverTime : WallClock();
}

std::int64_t UtilsHelper::GetDeviceTimeOffset() const {
    const std::uint64_t serverTime = GetCurrentServerTimeStampInMillis();
    if (!serverTime || !utils_->GetSession() || !utils_->GetSession()->GetServer()) return 0;
    return static_cast<std::int64_t>(serverTime - WallClock());
}

int UtilsHelper::GetDeviceTimeState() const {
    const Context::Server* server = utils_->GetSession() ? utils_->GetSession()->GetServer() : nullptr;
    if (!server) return 3;
    if (!serverStamp_) return 4;
    if (server->IsSecure()) return 2;
    return std::llabs(GetDeviceTimeOffset()) > static_cast<std::int64_t>(24 * Hour) ? 1 : 0;
}

int UtilsHelper::GetUTCOffset() {
    const std::time_t now = std::time(nullptr);
    std::tm local = {};
    localtime_r(&now, &local);
    return static_cast<int>(local.tm_gmtoff / 60);
}

std::int64_t UtilsHelper::LoadFromCachell(const std::string& key, std::int64_t otherwise) const {
    const std::string text = utils_->LoadCache(key);
    if (text.empty()) return otherwise;
    std::int64_t number = 0;
    std::from_chars(text.data(), text.data() + text.size(), number);
    return number;
}

std::int32_t UtilsHelper::LoadFromCachei(const std::string& key, std::int32_t otherwise) const {
    return static_cast<std::int32_t>(LoadFromCachell(key, otherwise));
}

long UtilsHelper::LoadFromCachel(const std::string& key, long otherwise) const {
    return static_cast<long>(LoadFromCachell(key, otherwise));
}

void UtilsHelper::SetConnected(bool connected) {
    connectionState_ = connected ? InternetConnectionState::Online : InternetConnectionState::Offline;
    utils_->RunOnMainThread([this, connected](Object*) { AnnounceConnection(connected); });
}

void UtilsHelper::AnnounceConnection(bool connected) {
    reachabilityCallbacks_.Invoke(connected);
    const auto state = connected ? InternetConnectionState::Online : InternetConnectionState::Offline;
    if (std::exchange(announcedState_, state) == state) return;
    utils_->LogInfo("UtilsHelper::InternetConnectionChanged('%s')",
                    connected ? "<green>online</>" : "<red>offline</>");
    onInternetChange_.Invoke(connected);
}

void UtilsHelper::CheckInternetConnection(std::function<void(bool)> callback) {
    reachabilityCallbacks_.Register(std::move(callback), true);
    CheckInternetConnection();
}

void UtilsHelper::CheckInternetConnection() {
    if (utils_->GetSettings()->GetCheckInternetConnectionWithPinger()) {
        // May be asked for on any thread, but the pinger lives on the main one.
        return utils_->RunOnMainThread([this](Object*) { CheckInternetConnectionWithPinger(nullptr); });
    }
    if (connectionState_ == InternetConnectionState::Offline)
        return utils_->LogInfo("UtilsHelper::CheckInternetConnection skip check as not connected to internet");
    if (checkInProgress_.exchange(true)) return;
    utils_->CheckInternetConnection([this](bool reachable) {
        checkInProgress_ = false;
        utils_->RunOnMainThread([this, reachable](Object*) { reachabilityCallbacks_.Invoke(reachable); });
    });
}

void UtilsHelper::CheckInternetConnectionWithPinger(PingerCallback callback, std::uint32_t timeout, std::uint32_t fast,
                                                    std::uint32_t medium) {
    if (callback) pingerCallbacks_.Register(std::move(callback), true);
    CreatePinger();
    pinger_->SetTimeout(timeout);
    pinger_->SetFastConnectionSpeedCriteria(fast);
    pinger_->SetMediumConnectionSpeedCriteria(medium);
    const Context::Server* server = utils_->GetSession()->GetServer();
    if (server && pinger_->PingNow(server->GetAddress(), static_cast<std::int32_t>(server->GetPort())))
        utils_->LogInfo("UtilsHelper::CheckInternetConnectionWithPinger ping performed");
}

void UtilsHelper::CreatePinger() {
    if (pinger_) return;
    const std::vector<CHostPinger::Host> hosts = {
        {"www.wikipedia.org", 443}, {"www.debian.org", 443}, {"www.mozilla.org", 443}};
    pinger_ = std::make_unique<CHostPinger>(hosts, utils_);
    Manager& manager = *utils_->GetManager();
    manager.GetOnResumeDispatcher().Register([this] { pinger_->Resume(); });
    manager.GetOnPauseDispatcher().Register([this] { pinger_->Pause(); });
    manager.GetOnUpdateDispatcher().Register([this](float) { pinger_->Update(); });
    manager.GetOnPausedUpdateDispatcher().Register([this](float) { pinger_->Update(); });
    pinger_->AddListener(this);
}

InternetConnectionState UtilsHelper::GetNetworkConnectionState() const {
    return pinger_ ? pinger_->GetConnectionState() : InternetConnectionState::Undetermined;
}

InternetConnectionSpeed UtilsHelper::GetNetworkConnectionSpeed() const {
    return pinger_ ? pinger_->GetConnectionSpeed() : InternetConnectionSpeed::None;
}

std::vector<CHostPinger::Host> UtilsHelper::GetLatestPingerSummary() const {
    return pinger_ ? pinger_->GetLatestSummary() : std::vector<CHostPinger::Host>();
}

void UtilsHelper::OnInternetConnectionChecked(InternetConnectionState state) {
    utils_->LogInfo("UtilsHelper::OnInternetConnectionChecked '%d'", static_cast<int>(state));
    OnConnectionStateChanged(state);
    utils_->RunOnMainThread([this](Object*) {
        if (pinger_) pingerCallbacks_.Invoke(pinger_->GetConnectionState(), pinger_->GetConnectionSpeed());
    });
}

void UtilsHelper::OnConnectionStateChanged(InternetConnectionState state) {
    if (state == InternetConnectionState::Undetermined) return;
    const bool connected = state == InternetConnectionState::Online;
    utils_->LogInfo("UtilsHelper::OnConnectionStateChanged became '%s'", connected ? "Connected" : "Disconnected");
    SetConnected(connected);
}

} // namespace VXN::Utils
