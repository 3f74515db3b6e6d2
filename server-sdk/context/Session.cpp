#include "server-sdk/context/Session.h"

#include "server-sdk/Manager.h"
#include "server-sdk/commands/OpenSession.h"
#include "server-sdk/context/SessionConnection.h"
#include "server-sdk/context/SessionData.h"
#include "server-sdk/context/Settings.h"
#include "server-sdk/device/BackgroundTask.h"
#include "server-sdk/device/Utils.h"
#include "server-sdk/network/WebSocket.h"
#include "server-sdk/requests/RequestBuilder.h"
#include "server-sdk/requests/RequestBuildersHolder.h"
#include "server-sdk/requests/RequestSender.h"
#include "server-sdk/requests/ResponseBuilder.h"

#include <algorithm>

namespace VXN::Context {

using Utils::RequestBuilder;

namespace {

float DelayOf(const SessionConnection& connection) {
    return static_cast<float>(connection.GetDelay()) / 1000;
}

} // namespace

const char* NameOf(Session::State state) {
    constexpr const char* names[] = {"Idle", "Restoring", "Connecting", "Connected", "Failed", "Clear Pending", "Cleared"};
    return names[static_cast<int>(state)];
}

Session::Session(const Object* parent, Utils::RequestBuildersHolder* attached)
    : Object(parent), buildersHolder_(std::make_unique<Utils::RequestBuildersHolder>(parent)) {
    buildersHolder_->AddHolder(attached);
}

Session::~Session() = default;

void Session::Setup(Object* parent) {
    Object::Setup(parent);
    buildersHolder_->Setup(parent);
    webSocket_ = std::make_unique<Utils::WebSocket>();
    webSocket_->Setup(parent);
    sessionData_ = std::make_unique<SessionData>(this);
    sessionConnection_ = std::make_unique<SessionConnection>(this);
    backgroundTask_ = std::make_unique<Utils::BackgroundTask>(this);
    backgroundTask_->SetListener(sessionConnection_.get());
    GetManager()->GetOnUpdateDispatcher().Register([this](float seconds) { OnUpdate(seconds); });
}

void Session::ChangeState(State state) {
    if (state_ == state) return;
    state_ = state;
    LogInfo("Session::ChangeState('<%s>%s</>')", state == State::Failed ? "red" : "green", NameOf(state));
    onStateChange_.Invoke(state);
}

bool Session::Start(Server* server) {
    if (requestSender_) {
        LogWarning("Session::Start('<red>already started</>')");
        return false;
    }
    server_ = server;
    Utils::RequestTransport* transport = GetUtils();
    if (GetSettings()->ShouldUseWebSocket()) {
        webSocket_->Start();
        transport = webSocket_.get();
    }
    requestSender_ = std::make_unique<Utils::RequestSender>(this, server, transport, buildersHolder_.get());
    ChangeState(State::Restoring);
    // Before anything is sent: even what an earlier run left can fail, and the game has to hear of it.
    onStart_.Invoke(requestSender_.get());
    countsAnew_ = true;
    requestSender_->GetStateSaver()->Restore([this] { Open(); });
    return true;
}

void Session::Open() {
    // Only now: what the last session had left was still numbered by it.
    if (std::exchange(countsAnew_, false)) sessionData_->ClearIndex();
    // In a batch of its own: the current one may hold contents of blobs, which go with the first commands.
    auto opening = std::make_unique<RequestBuilder>(this, DelayOf(*sessionConnection_));
    RequestBuilder* builder = opening.get();
    buildersHolder_->AddBuilder(std::move(opening));
    builder->Add(GetManager()->FindCommand<Commands::OpenSession>(), nullptr, nullptr);
    ChangeState(State::Connecting);
    ForceSend(true);
    // Who plays is for the server to say.
    builder->SetPlayerIdentifier("");
}

bool Session::Stop() {
    LogInfo("Session::Stop()");
    if (reopenPending_) {
        LogWarning("Session::Stop('<red>Cannot stop, reopen pending..')");
        return false;
    }
    if (!requestSender_) {
        LogWarning("Session::Stop('<red>not started</>')");
        return false;
    }
    Clear();
    RunOnMainThread([this](Object*) {
        if (!requestSender_) return; // asked twice
        LogInfo("Session::Stop('<green>Started</>')");
        ChangeState(State::Idle);
        requestSender_->GetStateSaver()->Clear();
        requestSender_.reset();
    });
    return true;
}

void Session::Clear() {
    LogInfo("Session::Clear()");
    if (state_ == State::ClearPending) return LogWarning("Session::Clear('<red>Clear already pending</>')");
    ChangeState(State::ClearPending);
    RunOnMainThread([this](Object*) {
        LogInfo("Session::Clear('<green>Started</>')");
        if (requestSender_) {
            ForceSend(true);
            requestSender_->ClearRequestBuilders();
        }
        if (currentBuilder_) currentBuilder_->Clear();
        for (const auto& response : responseBuilders_) response->SetActive(false);
        ExecuteResponseBuilders();
        sessionConnection_->SetPlayerIdentifier("", true);
        countsAnew_ = true;
        ChangeState(State::Cleared);
    });
}

bool Session::Reopen(bool clear) {
    LogInfo("Session::Reopen(%s)", clear ? "'<green>clear-session</>'" : "");
    if (reopenPending_) {
        LogWarning("Session::Reopen('<red>Cannot reopen, already pending..')");
        return false;
    }
    if (!requestSender_) {
        LogWarning("Session::Reopen('<green>session not started</>')");
        return false;
    }

    reopenPending_ = true;
    if (state_ == State::Restoring || state_ == State::Connecting) {
        LogWarning("Session::Reopen('<red>Cannot reopen right now.. %s')", NameOf(state_));
        const auto again = [this, clear](Object*) {
            if (!std::exchange(reopenPending_, false)) return;
            LogWarning("Session::Reopen('<red>Try reopen again..</>')");
            Reopen(clear);
        };
        onStateChange_.Register([this, again](State) { RunOnMainThread(again); }, true);
        return false;
    }
    if (clear) Clear();
    RunOnMainThread([this, clear](Object*) {
        if (!std::exchange(reopenPending_, false) || !requestSender_) return;
        if (!clear) ForceSend(true); // what has been collected leaves before the session changes
        LogInfo("Session::Reopen('<green>started</>')");
        if (!requestSender_->GetStateSaver()->HasRestorable()) return Open();
        ChangeState(State::Restoring);
        requestSender_->GetStateSaver()->Restore([this] { Open(); });
    });
    return true;
}

void Session::Suspend() {
    LogInfo("Session::Suspend()");
    suspended_ = true;
}

void Session::Resume() {
    LogInfo("Session::Resume()");
    suspended_ = false;
}

bool Session::CanSend() const {
    if (state_ != State::Connected) {
        LogWarning("Session::Send('<red>Cannot send. Not connected</>')");
        return false;
    }
    if (suspended_) LogWarning("Session::Send('<red>Cannot send. Session suspended</>')");
    return !suspended_;
}

bool Session::SendWithArgs(unsigned long long delayMs, bool force) {
    if (!CanSend()) return false;
    if (!delayMs) return SendNow(force);
    const float delay = static_cast<float>(delayMs) / 1000;
    secondsUntilSend_ = secondsUntilSend_ > 0 ? std::min(secondsUntilSend_, delay) : delay;
    return true;
}

bool Session::Send(std::unique_ptr<RequestBuilder> builder) {
    buildersHolder_->AddBuilder(std::move(builder));
    return CanSend() && SendNow(true);
}

bool Session::SendNow(bool force) {
    if (!ForceSend(force)) return false;
    LogInfo("Session::Send('<green>Force sending</>')");
    return true;
}

bool Session::ForceSend(bool force) {
    bool sent = false;
    for (auto& builder : buildersHolder_->PopBuilders(false)) {
        if (!builder->GetCommandsCount()) {
            buildersHolder_->AddBuilder(std::move(builder));
            continue;
        }
        if (force && GetSettings()->IsSandbox() && sessionConnection_->GetRefreshPeriodLeftInSeconds() > 0)
            builder->SetForceEnabled();
        if (builder.get() == currentBuilder_) currentBuilder_ = nullptr;
        requestSender_->Send(std::move(builder));
        sent = true;
    }
    return sent;
}

RequestBuilder* Session::GetRequestBuilder() {
    const auto maximum = static_cast<int>(GetSettings()->GetMaxCommandsInBatch());
    if (currentBuilder_ && (!maximum || currentBuilder_->GetCommandsCount() < maximum)) return currentBuilder_;
    auto builder = std::make_unique<RequestBuilder>(this, DelayOf(*sessionConnection_));
    currentBuilder_ = builder.get();
    buildersHolder_->AddBuilder(std::move(builder));
    return currentBuilder_;
}

void Session::AddResponseBuilder(std::unique_ptr<Utils::ResponseBuilder> builder) {
    responseBuilders_.push_back(std::move(builder));
}

void Session::ExecuteResponseBuilders() {
    for (const auto& response : std::exchange(responseBuilders_, {})) {
        try {
            response->Execute();
        } catch (const Json::exception& error) {
            // A listener that trusted the server must not keep the others from their answers.
            LogError("Session::ExecuteResponseBuilders('<red>%s</>')", error.what());
        }
    }
}

void Session::OnUpdate(float seconds) {
    ExecuteResponseBuilders();
    if (suspended_ || secondsUntilSend_ <= 0) return;
    secondsUntilSend_ -= seconds;
    if (secondsUntilSend_ <= 0 && CanSend()) SendNow(true);
}

void Session::SetServerType(Server::Type type) {
    if (type == serverType_) return;
    LogInfo("Session::SetServerType('<red>%s</>')", Context::NameOf(type));
    const Server::Type old = std::exchange(serverType_, type);
    if (old != Server::NoType) onServerChange_.Invoke(old, type);
}

std::string Session::GetPlayerIdentifier(bool fromCache) const {
    const std::string player = sessionConnection_ ? sessionConnection_->GetPlayerIdentifier() : std::string();
    return player.empty() && fromCache ? GetUtils()->LoadCache("VXN::SESSION::PID") : player;
}

Json Session::GetDiagnosticsData() const {
    return {
        {"susp", suspended_},
        {"state", static_cast<int>(state_)},
        {"reopen", reopenPending_},
        {"respBlds", HasPendingResponseBuilders()},
        {"connInfo", sessionConnection_->GetDiagnosticsData()},
        {"data", sessionData_->GetDiagnosticsData()},
    };
}

} // namespace VXN::Context
