#include "server-sdk/context/SessionConnection.h"

#include "server-sdk/Manager.h"
#include "server-sdk/ManagerListener.h"
#include "server-sdk/commands/CloseSession.h"
#include "server-sdk/commands/OpenSession.h"
#include "server-sdk/commands/Refresh.h"
#include "server-sdk/context/SessionData.h"
#include "server-sdk/context/Settings.h"
#include "server-sdk/device/Utils.h"
#include "server-sdk/device/UtilsHelper.h"
#include "server-sdk/requests/RequestBuilder.h"
#include "server-sdk/requests/RequestSender.h"
#include "server-sdk/requests/ResponseData.h"

#include <algorithm>
#include <chrono>
#include <cmath>
#include <thread>
#include <tuple>

namespace VXN::Context {

using State = Session::State;

namespace {

constexpr const char* PlayerKey = "VXN::SESSION::PID";
constexpr const char* OldPlayerKey = "VXN::SESSION::OLD_PID";
constexpr const char* FeaturesKey = "VXN::SESSION::FEATURES";

// The server lets go of a session five seconds after its last request.
constexpr float SettlingTime = 5;

float Seconds(std::uint64_t milliseconds) {
    return static_cast<float>(milliseconds) / 1000;
}

bool ReopensAtOnce(const Error& error) {
    const int code = static_cast<int>(error.GetCode());
    return error.GetDomain() == Utils::RequestSender::Domains::Basic &&
           (code == 1000 || code == 1003 || code == 1012 || code == 1013);
}

} // namespace

SessionConnection::SessionConnection(Session* session) : Object(session), session_(session) {
    Manager& manager = *GetManager();
    GetUtils()->GetHelper()->GetOnInternetChangeDispatcher().Register(
        [this](bool connected) { OnInternetChanged(connected); });
    session->GetOnStartDispatcher().Register([this](Utils::RequestSender* sender) { OnStart(sender); });
    manager.GetOnUpdateDispatcher().Register([this](float seconds) { OnUpdate(seconds); });
    manager.GetOnPauseDispatcher().Register([this] { OnPause(); });
    manager.GetOnResumeDispatcher().Register([this] { OnResume(); });
    manager.FindCommand<Commands::OpenSession>()->GetOnSuccessDispatcher().Register(
        [this](Utils::ResponseData* response) { OnOpenSessionSuccess(response); });

    oldPlayerIdentifier_ = GetUtils()->LoadCache(OldPlayerKey);
    if (const std::string features = GetUtils()->LoadCache(FeaturesKey); !features.empty())
        UpdateFeatures(this, features);
}

SessionConnection::~SessionConnection() {
    GetUtils()->CloseBackgroundTask(session_->GetBackgroundTask());
}

void SessionConnection::SetAutoConnectTime(std::uint64_t milliseconds) {
    autoConnectTime_ = milliseconds;
    LogInfo("SessionConnection::SetAutoConnectTime('<green>%llums</>')", static_cast<unsigned long long>(milliseconds));
}

void SessionConnection::SetRefreshPeriod(std::uint64_t milliseconds) {
    refreshPeriod_ = milliseconds;
    LogInfo("SessionConnection::SetRefreshPeriod('<green>%llums</>')", static_cast<unsigned long long>(milliseconds));
}

void SessionConnection::SetDelay(std::uint64_t milliseconds) {
    delay_ = milliseconds;
    LogInfo("SessionConnection::SetDelay('<green>%llums</>')", static_cast<unsigned long long>(milliseconds));
}

void SessionConnection::AutoConnectAfter(std::uint64_t milliseconds) {
    SetAutoConnectCountdown(Seconds(milliseconds));
}

void SessionConnection::SetAutoConnectCountdown(float seconds) {
    autoConnectCountdown_ = seconds;
    LogInfo("SessionConnection::AutoConnectAfter('<green>Auto connect after %.2fs</>')", static_cast<double>(seconds));
}

void SessionConnection::OnOpenSessionSuccess(Utils::ResponseData* response) {
    if (!response->IsActive()) return LogTrace("SessionConnection::OnOpenSessionSuccess('<green>skip</>')");
    const Json& result = response->GetCCRData(0);
    ApplyOpenSession(response->GetData(), result);

    const std::string player = TextOf(result, "pid");
    if (TextOf(result, "sid").empty() || player.empty()) {
        session_->ChangeState(State::Failed);
        SetAutoConnectCountdown(Seconds(autoConnectTime_));
        return;
    }
    SetPlayerIdentifier(player, false);
    if (!lastConnectedPlayer_.empty() && lastConnectedPlayer_ != player) session_->ChangeState(State::Cleared);
    if (session_->IsSuspended()) session_->Resume();
    session_->GetSessionData()->OnSuccess(response);
    session_->ChangeState(State::Connected);
    lastConnectedPlayer_ = player;
    LogInfo("SessionConnection::OnSuccess('<green>Successfully connected</>')");
}

void SessionConnection::ApplyOpenSession(const Json& data, const Json& result) {
    Settings& settings = *GetSettings();
    settings.SetSandbox(data.contains("sandbox"), false);
    if (const Json& options = MemberOf(result, "co"); options.is_array()) settings.SetClientOptions(options);
    if (const Json& nick = MemberOf(result, "nick"); nick.is_string())
        settings.UpdateNickFromServer(nick.get<std::string>());
    else
        settings.ResetNickFromServer();
    if (const Json& cdns = MemberOf(result, "cdns"); cdns.is_object())
        for (const auto& [name, address] : cdns.items())
            if (address.is_string()) settings.SetCDN(name, address.get<std::string>());

    using Setter = bool (Settings::*)(const std::string&, bool);
    constexpr std::tuple<const char*, Settings::Identifier, Setter> identifiers[] = {
        {"fbid", Settings::Identifier::FBID, &Settings::SetFacebookIdentifier},
        {"hid", Settings::Identifier::HID, &Settings::SetHuaweiIdentifier},
        {"gid", Settings::Identifier::GID, &Settings::SetGooglePlayIdentifier},
        {"cid", Settings::Identifier::CID, &Settings::SetAmazonCirclesIdentifier},
    };
    for (const auto& [key, kind, set] : identifiers)
        if (const Json& identifier = MemberOf(result, key);
            identifier.is_string() && settings.GetIdentifierState(kind) != Settings::IdentifierState::Disconnected)
            (settings.*set)(identifier.get<std::string>(), false);

    if (const Json& features = MemberOf(result, "feat"); features.is_string()) {
        GetUtils()->SaveCache(FeaturesKey, features.get<std::string>());
        UpdateFeatures(this, features.get<std::string>());
    }
}

void SessionConnection::SetPlayerIdentifier(const std::string& identifier, bool keepAsLastConnected) {
    playerIdentifier_ = identifier;
    if (keepAsLastConnected) lastConnectedPlayer_ = identifier;
    LogInfo("SessionConnection::SetPlayerIdentifier('<green>%s</>'%s)", identifier.c_str(),
            keepAsLastConnected ? ", '<green>old</>'" : "");
    if (identifier.empty()) return;

    GetUtils()->SaveCache(PlayerKey, identifier);
    using Known = Session::PlayerIdentifierState;
    const Known known = oldPlayerIdentifier_.empty()        ? Known::NewPlayer
                        : oldPlayerIdentifier_ == identifier ? Known::SamePlayer
                                                             : Known::OtherPlayer;
    session_->GetOnPlayerIdentifierStateChangeDispatcher().Invoke(known, identifier);
    oldPlayerIdentifier_ = identifier;
    GetUtils()->SaveCache(OldPlayerKey, identifier);
}

void SessionConnection::OnStart(Utils::RequestSender* sender) {
    sender->GetOnSuccessDispatcher().Register([this](Utils::ResponseData* response) { OnRequestSuccess(response); });
    sender->GetOnFailDispatcher().Register(
        [this](Utils::ResponseData* response, Error* error) { OnRequestFail(response, error); });
}

void SessionConnection::OnRequestSuccess(Utils::ResponseData* response) {
    if (!response->IsActive()) return LogTrace("SessionConnection::OnRequestSuccess('<green>skip</>')");
    refreshCountdown_ = Seconds(refreshPeriod_);
    lastRequestEnd_ = GetUtils()->GetHelper()->GetStableDeviceTime();
    LogInfo("SessionConnection::OnRequestSuccess('<green>Will send refresh after %.2fs</>')",
            static_cast<double>(refreshCountdown_));
}

void SessionConnection::OnRequestFail(Utils::ResponseData* response, Error* error) {
    if (!response->IsActive() || response->WillRetry())
        return LogTrace("SessionConnection::OnRequestFail('<green>skip</>')");
    lastRequestEnd_ = GetUtils()->GetHelper()->GetStableDeviceTime();

    const bool basic = error->GetDomain() == Utils::RequestSender::Domains::Basic;
    const bool playsElsewhere = error->GetCode() == Error::Code::ActiveOtherPlayer || error->GetCode() == Error::Code::ActiveOnOtherDevice;
    if (basic && playsElsewhere) return OnActiveOtherPlayer(*error);
    if (basic && error->GetCode() == Error::Code::PlayerBanned) {
        LogInfo("SessionConnection::OnFail('<red>Error::Code::PlayerBanned</>')");
        lastErrorCode_ = static_cast<int>(Error::Code::PlayerBanned);
    }
    ExecuteDefaultOnFail(*error);
}

void SessionConnection::OnActiveOtherPlayer(const Error& error) {
    LogInfo("SessionConnection::OnFail('<red>Error::Code::ActiveOtherPlayer</>')");
    lastErrorCode_ = static_cast<int>(Error::Code::ActiveOtherPlayer);
    session_->ChangeState(State::Failed);
    if (const Json& wait = MemberOf(error.GetRootData(), "sessEndsIn"); wait.is_number())
        SetAutoConnectCountdown(Seconds(ToNumber<std::uint64_t>(wait)));
    else if (error.GetCode() == Error::Code::ActiveOnOtherDevice)
        SetAutoConnectCountdown(Seconds(autoConnectTime_));
    GetManagerListener()->OnActiveAnotherPlayer();
}

void SessionConnection::ExecuteDefaultOnFail(const Error& error) {
    const bool connected = session_->GetState() == State::Connected;
    if (connected && !error.IsHandledInternally()) {
        // The game may wait for a success before it saves again, and this request may have been the refresh.
        refreshCountdown_ = std::min(Seconds(refreshPeriod_), SettlingTime);
        return;
    }

    LogInfo("SessionConnection::OnFail('<red>%d</>')", static_cast<int>(error.GetCode()));
    if (connected) session_->Clear();
    const bool basic = error.GetDomain() == Utils::RequestSender::Domains::Basic;
    lastErrorCode_ = basic ? static_cast<int>(error.GetCode()) : 0;
    SetPlayerIdentifier("", true);
    SetAutoConnectCountdown(Seconds(autoConnectTime_));
    LogInfo("SessionConnection::OnFail('<green>Will try reconnect after %.2fs</>')",
            static_cast<double>(autoConnectCountdown_));
    RunOnMainThread([this, atOnce = ReopensAtOnce(error)](Object*) {
        session_->ChangeState(State::Failed);
        if (atOnce) SetAutoConnectCountdown(0);
    });
}

void SessionConnection::OnUpdate(float seconds) {
    if (session_->GetState() == State::Connected) {
        if (session_->IsSuspended()) {
            LogInfo("SessionConnection::OnUpdate('<green>Try to reopen session after susspend..</>')");
            session_->Resume();
            ContinueSession();
        }
        if (refreshCountdown_ < 0) return;
        refreshCountdown_ -= seconds;
        if (refreshCountdown_ >= 0) return;
        LogInfo("SessionConnection::OnUpdate('<green>Try to send refresh command..</>')");
        ContinueSession();
    } else if (session_->GetState() == State::Failed) {
        if (autoConnectCountdown_ > 0) autoConnectCountdown_ -= seconds;
        if (autoConnectCountdown_ > 0 || session_->IsReopenPending()) return;
        LogInfo("SessionConnection::OnUpdate('<green>Try to reopen session..</>')");
        session_->Reopen(lastErrorCode_ == static_cast<int>(Error::Code::ActiveOtherPlayer));
    }
}

void SessionConnection::ContinueSession() {
    refreshCountdown_ = -1;
    session_->Send(0);
    const Utils::RequestSender* sender = session_->GetRequestSender();
    if (!sender->IsSendingRequest() && !sender->HasPendingRequests())
        GetManager()->FindCommand<Commands::Refresh>()->Send(true);
}

void SessionConnection::OnInternetChanged(bool connected) {
    if (!connected) return;
    if (session_->GetState() == State::Connected) refreshCountdown_ = 0;
    const bool waits = lastErrorCode_ == static_cast<int>(Error::Code::PlayerBanned) ||
                       lastErrorCode_ == static_cast<int>(Error::Code::ActiveOtherPlayer);
    if (session_->GetState() != State::Failed || waits) return;
    LogInfo("SessionConnection::OnInternetChanged('<green>Try to reconnect</>')");
    session_->Reopen(true);
}

// What is left of the time after the last request, after which the server may let go of the session.
float SessionConnection::SettlingTimeLeft() const {
    const std::uint64_t now = GetUtils()->GetHelper()->GetStableDeviceTime();
    return std::clamp(SettlingTime - Seconds(now - std::min(now, lastRequestEnd_)), 0.f, SettlingTime);
}

void SessionConnection::OnPause() {
    if (session_->GetState() != State::Connected) return;
    const Utils::RequestSender& sender = *session_->GetRequestSender();
    const bool waiting = session_->GetRequestBuilder()->GetCommandsCount() || sender.HasPendingRequests();
    const float wait = waiting && !sender.IsSendingRequest() ? 0 : SettlingTimeLeft();
    LogInfo("BackgroundTask::Execute('<green>%0.2fs</>')", static_cast<double>(wait));
    session_->GetBackgroundTask()->SetWaitTime(static_cast<std::uint64_t>(wait * 1000));
    GetUtils()->ExecuteBackgroundTask(session_->GetBackgroundTask());
}

void SessionConnection::OnResume() {
    if (session_->GetState() == State::Connected) {
        LogInfo("BackgroundTask::Execute OnResume close");
        GetUtils()->CloseBackgroundTask(session_->GetBackgroundTask());
    }
    if (session_->GetState() != State::Failed) return;
    const bool waits = lastErrorCode_ == static_cast<int>(Error::Code::PlayerBanned) ||
                       lastErrorCode_ == static_cast<int>(Error::Code::ActiveOtherPlayer);
    SetAutoConnectCountdown(std::trunc(waits ? SettlingTimeLeft() : std::min(autoConnectCountdown_, SettlingTime)));
}

// Runs on the platform's thread while the game stands still. It drives the SDK in the main thread's place.
void SessionConnection::OnExecute(std::function<void()> done) {
    const std::lock_guard driving(GetManager()->GetDrivingLock());
    LogInfo("SessionConnection::OnExecute()");
    if (GetManager()->IsPaused() && GetUtils()->GetHelper()->IsConnectedToInternet() &&
        session_->GetState() == State::Connected && !session_->IsReopenPending()) {
        refreshCountdown_ = 0;
        GetManager()->FindCommand<Commands::CloseSession>()->Send(true);
        Drain();
    }
    if (GetManager()->IsPaused() && session_->GetRequestSender()) {
        LogInfo("SessionConnection::OnExecute() perform cleanup");
        session_->GetRequestSender()->CleanupAfterBackgroundTask();
        LogInfo("SessionConnection::OnExecute() stop transport");
        session_->GetRequestSender()->StopTransport();
    } else {
        LogInfo("SessionConnection::OnExecute() skip clean, don't stop transport");
    }
    if (done) done();
    LogInfo("SessionConnection::OnExecute() finished");
}

void SessionConnection::Drain() {
    using Clock = std::chrono::steady_clock;
    const auto end = Clock::now() + std::chrono::milliseconds(GetSettings()->ShouldUseWebSocket() ? 3900 : 4900);
    const Utils::RequestSender& sender = *session_->GetRequestSender();
    while (GetManager()->IsPaused() && !session_->IsSuspended()) {
        if (!session_->GetRequestBuilder()->GetCommandsCount() && !sender.HasPendingRequests() &&
            !sender.IsSendingRequest())
            return;
        GetManager()->GetOnPausedUpdateDispatcher().Invoke(0.05f);
        GetManager()->GetPausedTasksDispatcher().Invoke(this);
        std::this_thread::sleep_for(std::chrono::milliseconds(50));
        if (Clock::now() > end)
            return LogWarning("SessionConnection::OnExecute. Too many iterations. Interrupting.");
    }
}

Json SessionConnection::GetDiagnosticsData() const {
    return {{"delay", delay_},           {"refr", refreshPeriod_},        {"refrLeft", refreshCountdown_},
            {"pid", playerIdentifier_}, {"opid", oldPlayerIdentifier_}, {"lerrc", lastErrorCode_}};
}

} // namespace VXN::Context
