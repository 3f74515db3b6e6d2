#include "server-sdk/requests/RequestSender.h"

#include "server-sdk/Manager.h"
#include "server-sdk/ManagerListener.h"
#include "server-sdk/commands/OpenSession.h"
#include "server-sdk/context/Blob.h"
#include "server-sdk/context/SessionData.h"
#include "server-sdk/context/Settings.h"
#include "server-sdk/device/BaseConsole.h"
#include "server-sdk/device/Utils.h"
#include "server-sdk/device/UtilsHelper.h"
#include "server-sdk/requests/Codec.h"
#include "server-sdk/requests/Request.h"
#include "server-sdk/requests/RequestBuilder.h"
#include "server-sdk/requests/RequestTransport.h"
#include "server-sdk/requests/ResponseBuilder.h"

#include <algorithm>
#include <chrono>
#include <mutex>
#include <thread>

namespace VXN::Utils {

using Code = Context::Error::Code;
using SessionState = Context::Session::State;

namespace {

const char* MessageOf(Code code) {
    switch (code) {
    case Code::Timeout: return "Internal error: Timeout.";
    case Code::NoInternetConnection: return "Internal error: No internet connection.";
    case Code::CannotConnect: return "Internal error: Cannot connect.";
    case Code::UnresolvedHost: return "Internal error: Unresolved host.";
    case Code::RequestCanceled: return "Internal error: Request canceled.";
    case Code::WebSocketClosed: return "Internal error: WebSocket closed unexpectedly";
    default: return "Internal error: Unknown.";
    }
}

bool IsMaintenance(const Context::Error& refusal) {
    const int code = static_cast<int>(refusal.GetCode());
    return (refusal.GetDomain() == RequestSender::Domains::Basic && code == 1029) ||
           (refusal.GetDomain() == RequestSender::Domains::Player && code == 5006);
}

// The session ended before the batch came, which the server hasn't looked at.
bool IsSessionOver(const Context::Error& refusal) {
    return refusal.GetDomain() == RequestSender::Domains::Basic && static_cast<int>(refusal.GetCode()) == 1003;
}

// The game must be updated first. What was played in the old one is sent by the new.
bool IsForcedUpdate(const Context::Error& refusal) {
    return refusal.GetDomain() == RequestSender::Domains::Basic && static_cast<int>(refusal.GetCode()) == 1006;
}

// Nobody gets through, or not this game, or not now: the server hasn't looked at the batch.
bool IsForNow(const Context::Error& refusal) {
    const int code = static_cast<int>(refusal.GetCode());
    const bool basic = refusal.GetDomain() == RequestSender::Domains::Basic;
    return IsMaintenance(refusal) || (basic && (code == 1006 || code == 1010 || code == 1011));
}

} // namespace

void FailIntervalLimitData::Next() {
    ++count;
    remaining = interval = std::min(2.f * static_cast<float>(count), 30.f);
}

bool FailIntervalLimitData::IsLimited(float seconds) {
    if (remaining <= 0) return false;
    remaining = std::max(remaining - seconds, 0.f);
    return remaining > 0;
}

// How a request ended: an answer, or an error in its place.
struct RequestSender::Outcome {
    Json answer;
    Code code = Code::None;
    std::string message;
};

// Filled on the transport's threads, emptied by the sender, which may be gone by then.
struct RequestSender::Inbox {
    void Add(Outcome outcome) {
        const std::lock_guard adding(lock);
        outcomes.push_back(std::move(outcome));
    }
    std::vector<Outcome> Take() {
        const std::lock_guard taking(lock);
        return std::exchange(outcomes, {});
    }

    std::mutex lock;
    std::vector<Outcome> outcomes;
};

// Checks and decodes an answer. Runs on the transport's thread.
RequestSender::Outcome RequestSender::Read(const Request& request, const std::string& body, const std::string& hash) {
    if (body.empty()) return {{}, Code::ValidationDataNull, "Internal error: Validation data is null."};
    const std::string expected = request.GetUtils()->GetHashWithSecret(body);
    if (expected.empty() || hash != expected)
        return {{}, Code::ValidationFailed, "Internal error: Validation failed."};

    const Codec& codec = *request.GetCodec();
    request.LogTrace("Codec::%s::response_size: %d", codec.GetName(), static_cast<int>(body.size()));
    int error = 0;
    Json answer = codec.Decode(body, error);
    if (error) {
        request.LogError("RequestSender::OnRequestSuccess. Decompression failed with code %d", error);
        return {{}, Code::DecompressionFailed, "Internal error: Response decompression failed."};
    }
    if (answer.is_null() || answer.is_discarded())
        return {{}, Code::JsonMalformed, "Internal error: JSON malformed."};
    if (!MemberOf(answer, "status").is_string())
        return {{}, Code::StatusNotDefined, "Internal error: Status not defined."};
    if (!MemberOf(answer, "data").is_object())
        return {{}, Code::DataNotDefined, "Internal error: Data not defined."};
    const std::string status = TextOf(answer, "status");
    if (status != "ok" && status != "fail")
        return {{}, Code::StatusNotRecognized, "Internal error: Status not recognized."};
    return {std::move(answer), Code::None, {}};
}

RequestSender::RequestSender(const Object* parent, Context::Server* server, RequestTransport* transport,
                             RequestBuildersHolder* holder)
    : Object(parent), events_(this, "VXN::EVENTS"), playerData_(this, "VXN::PLAYER_DATA"),
      adjustData_(this, "VXN::ADJUST_DATA"), server_(server), transport_(transport),
      eventsBlob_(std::make_unique<Context::Blob>(this, "evnt", true, false)) {
    CreateRequest();
    for (const Code code : {Code::Timeout, Code::NoInternetConnection, Code::CannotConnect, Code::UnresolvedHost,
                            Code::Unknown})
        GetOnErrorDispatcher(code, Domains::Internal).Register([this](ResponseData* response, Context::Error* error) {
            onServerNotResponding_.Invoke(response, error);
        });
    stateSaver_ = std::make_unique<StateSaver>(this, holder);

    Manager& manager = *GetManager();
    registrations_ = {
        manager.GetOnUpdateDispatcher().RegisterSafe([this](float seconds) { OnUpdate(seconds); }),
        manager.GetOnPausedUpdateDispatcher().RegisterSafe([this](float seconds) { OnPausedUpdate(seconds); }),
        manager.GetOnPauseDispatcher().RegisterSafe(
            [this] { pausedAt_ = GetUtils()->GetHelper()->GetStableDeviceTime(); }),
        manager.GetOnResumeDispatcher().RegisterSafe([this] {
            // Time spent in the background doesn't count against a request.
            const std::uint64_t now = GetUtils()->GetHelper()->GetStableDeviceTime();
            if (pausedAt_) sentAt_ += now - std::max(pausedAt_, std::min(sentAt_, now));
            LogInfo("RequestSender::OnResume reset no connection in pause flag");
            noConnectionInPause_ = false;
            HandleOutcomes(); // what was cut short there goes again at once
            failWait_.Clear();
            pausedAt_ = 0;
        }),
        GetUtils()->GetHelper()->GetOnInternetChangeDispatcher().RegisterSafe(
            [this](bool connected) { OnInternetChange(connected); }),
    };
}

RequestSender::~RequestSender() = default;

void RequestSender::CreateRequest() {
    inbox_ = std::make_shared<Inbox>();
    request_ = std::make_shared<Request>(this, server_);
    request_->GetOnSuccessDispatcher().Register(
        [inbox = inbox_, request = request_.get()](const std::string& body, const std::string& hash) {
            inbox->Add(Read(*request, body, hash));
        });
    request_->GetOnFailDispatcher().Register(
        [inbox = inbox_](const std::string&, Code code) { inbox->Add({{}, code, MessageOf(code)}); });
}

RequestSender::OnError& RequestSender::GetOnErrorDispatcher(Code code, const std::string& domain) {
    auto& dispatcher = errorDispatchers_[domain][code];
    if (!dispatcher) dispatcher = std::make_unique<OnError>();
    return *dispatcher;
}

void RequestSender::ChangeState(State state) {
    constexpr const char* names[] = {"Idle", "Pending", "Sending"};
    state_ = state;
    LogInfo("RequestSender::ChangeState('<green>%s</>')", names[static_cast<int>(state)]);
    onStateChange_.Invoke(state);
}

bool RequestSender::Send(std::unique_ptr<RequestBuilder> builder) {
    builder->SetPlayerIdentifier(GetSession()->GetPlayerIdentifier(false));
    builder->GetData()->ValidateCcd();
    stateSaver_->ReplaceKept(*builder);
    queue_.push_back(std::move(builder));
    stateSaver_->Save(StateSaver::SaveType::Immediate);
    ChangeState(current_ ? State::Sending : State::Pending);
    return true;
}

std::vector<RequestBuilder*> RequestSender::GetRequestBuilders() const {
    std::vector<RequestBuilder*> builders;
    if (current_) builders.push_back(current_.get());
    for (const auto& builder : queue_) builders.push_back(builder.get());
    return builders;
}

void RequestSender::OnUpdate(float seconds) {
    HandleOutcomes();
    CheckPendingRequests(seconds);
    stateSaver_->OnUpdate(seconds);
}

void RequestSender::OnPausedUpdate(float seconds) {
    OnUpdate(seconds);
    GetUtils()->CleanFinishedThreads();
}

void RequestSender::CheckPendingRequests(float seconds) {
    if (GetSettings()->ShouldUseWebSocket() && noConnectionInPause_) {
        if (!current_) return;
        LogInfo("RequestSender::CheckPendingRequests noConnectionInPause. Send the current builder again later");
        transport_->CancelRequest(request_.get());
        CreateRequest();
        current_->Repeat(Code::NoInternetConnection);
        queue_.push_front(std::move(current_));
        return stateSaver_->Save(StateSaver::SaveType::Immediate);
    }
    if (suspended_ || failWait_.IsLimited(seconds)) return;
    if (current_) return CheckTimeout();
    if (queue_.empty() || GetSession()->GetState() == SessionState::ClearPending) return;
    // An answer may change what the next request says. In the background it has to wait for the game's return,
    // but the last commands don't.
    if (GetSession()->HasPendingResponseBuilders() && !GetManager()->IsPaused()) return;

    RequestBuilder& first = *queue_.front();
    const bool onlineAgain =
        first.GetLastErrorCode() == Code::NoInternetConnection && GetUtils()->GetHelper()->IsConnectedToInternet();
    if ((first.IsReady() || onlineAgain) && IsTransportReady()) return SendFirst();
    first.OnUpdate(seconds);
}

// A channel that doesn't come up within the time-out gets the request anyway, which then fails for a reason.
bool RequestSender::IsTransportReady() {
    if (!GetSettings()->ShouldUseWebSocket() || transport_->IsReady()) return true;
    const std::uint64_t now = GetUtils()->GetHelper()->GetStableDeviceTime();
    GetUtils()->UpdateNetworkStatus(true);
    if (GetUtils()->GetHelper()->IsConnectedToInternet()) transport_->Start();
    if (!transportWaitingSince_) transportWaitingSince_ = now;
    return now - transportWaitingSince_ > GetSettings()->GetTimeout();
}

std::uint64_t RequestSender::TimeSinceSending() const {
    const std::uint64_t now = GetUtils()->GetHelper()->GetStableDeviceTime();
    return now - std::min(now, sentAt_);
}

void RequestSender::CheckTimeout() {
    if (pausedAt_ || GetSession()->IsSuspended() || TimeSinceSending() <= GetSettings()->GetTimeout()) return;
    if (!GetSettings()->ShouldUseWebSocket()) {
        // The transfer ends with a time-out of its own.
        if (request_->Cancel()) GetUtils()->UpdateNetworkStatus(true);
        return;
    }

    transport_->CancelRequest(request_.get());
    GetUtils()->UpdateNetworkStatus(true);
    if (!GetUtils()->GetHelper()->IsConnectedToInternet())
        return Failed(Code::NoInternetConnection, MessageOf(Code::NoInternetConnection));
    if (!GetSettings()->GetCheckInternetConnectionWithPinger())
        return Failed(Code::Timeout, "Internal error: Forced timeout.");
    AskPingerAfterTimeout();
}

void RequestSender::AskPingerAfterTimeout() {
    LogInfo("RequestSender::CheckPendingRequests timed out, check connection with pinger");
    sentAt_ = GetUtils()->GetHelper()->GetStableDeviceTime(); // asks again should no answer come
    GetUtils()->GetHelper()->CheckInternetConnectionWithPinger(
        [inbox = std::weak_ptr(inbox_)](InternetConnectionState state, InternetConnectionSpeed) {
            const auto waiting = inbox.lock();
            if (!waiting) return;
            if (state == InternetConnectionState::Online)
                waiting->Add({{}, Code::Timeout, "Internal error: Forced timeout."});
            else
                waiting->Add({{}, Code::NoInternetConnection, MessageOf(Code::NoInternetConnection)});
        });
}

void RequestSender::SendFirst() {
    transportWaitingSince_ = 0;
    clearedMeanwhile_ = false;
    current_ = std::move(queue_.front());
    queue_.pop_front();
    RequestData& data = *current_->Build(this);
    data.SetSendTime(GetUtils()->GetHelper()->GetCurrentTimeStampInMillis(false));
    sentAt_ = GetUtils()->GetHelper()->GetStableDeviceTime();

    AppendEvents(data);
    const auto& commands = data.GetCommands();
    if (std::find(commands.begin(), commands.end(), GetManager()->FindCommand<Commands::OpenSession>()) != commands.end()) {
        // The handshake carries the player's data anyway.
        playerData_.Clear();
        LogInfo("RequestSender::ClearPlayerData on open-session");
    }
    AppendData(data);
    AppendAdjustData(data);
    GetManagerListener()->OnBeforeSend(&data);
    if (GetConsole()) GetConsole()->OnBeforeSend(&data);

    LogTrace("<blue>>>></> Sending request <blue>>>></>");
    for (size_t i = 0; i < commands.size(); ++i)
        LogTrace("<blue>>>></> <blue>%s</> %s", commands[i]->GetName().c_str(), ToLogText(data.GetCCData()[i]).c_str());

    // If the application dies from here on, the server may have seen the batch.
    stateSaver_->Save(StateSaver::SaveType::Immediate);
    ChangeState(State::Sending);
    if (!GetSettings()->GetCheckInternetConnectionWithPinger()) GetUtils()->UpdateNetworkStatus(true);

    const Codec* codec = GetSettings()->GetCodec();
    auto body = codec->Encode(data.GetData());
    if (!body) return inbox_->Add({{}, Code::RequestCanceled, "Failed to compress request"});
    LogTrace("Codec::%s::size: %d", codec->GetName(), static_cast<int>(body->size()));
    request_->SetCodec(codec);
    request_->SetData(std::move(*body));
    transport_->PostRequest(request_.get());
}

void RequestSender::HandleOutcomes() {
    for (const Outcome& outcome : inbox_->Take()) {
        if (!current_) {
            LogTrace("<green><<<</> <red>Request sender currentBuilder is null</>");
            continue;
        }
        LogTrace("<green><<<</> Received response in %llums <green><<<</>",
                 static_cast<unsigned long long>(TimeSinceSending()));
        if (clearedMeanwhile_)
            AnswerInactive(outcome);
        else if (outcome.code == Code::None)
            Success(outcome.answer);
        else
            Failed(outcome.code, outcome.message);
    }
}

// It belongs to a player who may be gone: listeners hear of it, but nothing may be applied.
void RequestSender::AnswerInactive(const Outcome& outcome) {
    auto response = std::make_unique<ResponseBuilder>(this);
    if (TextOf(outcome.answer, "status") == "ok") ConfirmAttachments();
    if (outcome.code == Code::None)
        response->Build(*current_->GetData(), outcome.answer);
    else
        response->Build(*current_->GetData(), outcome.code, outcome.message);
    response->SetActive(false);
    GetSession()->AddResponseBuilder(std::move(response));
    current_.reset();
    Finish();
}

void RequestSender::ConfirmAttachments() {
    events_.Confirm(eventsSent_);
    playerData_.Confirm(playerDataSent_);
    adjustData_.Confirm(adjustDataSent_);
}

void RequestSender::Success(const Json& answer) {
    const std::uint64_t duration = TimeSinceSending();
    averageDuration_ = (averageDuration_ * successCount_ + duration) / (successCount_ + 1);
    ++successCount_;
    LogInfo("RequestSender::OnRequestSuccess('<green>Request duration and average request duration</>', '<green>%llu</> "
            "ms', '<green>%llu</> ms')",
            static_cast<unsigned long long>(duration), static_cast<unsigned long long>(averageDuration_));

    if (TextOf(answer, "status") == "ok") {
        ConfirmAttachments();
        failWait_.Clear();
    } else {
        failWait_.Next();
    }

    RequestData& request = *current_->GetData();
    const Json& results = MemberOf(answer["data"], "ccrd");
    if (results.is_array() && results.size() == request.GetCommands().size())
        for (size_t i = 0; i < results.size(); ++i)
            LogTrace("<green><<<</> <green>%s</> %s", request.GetCommands()[i]->GetName().c_str(),
                     ToLogText(results[i]).c_str());
    else
        LogTrace("<green><<<</> %s", ToLogText(answer["data"]).c_str());

    const Context::Error refusal(this, MemberOf(answer["data"], "error"));
    const bool restoring = GetSession()->GetState() == SessionState::Restoring;
    if (!restoring && (IsMaintenance(refusal) || IsSessionOver(refusal) || IsForcedUpdate(refusal)))
        stateSaver_->Keep(*current_, !IsForcedUpdate(refusal));

    // The number first: a batch that is found again under an old one is known to the server.
    GetSession()->GetSessionData()->IncIndex();
    if (restoring) {
        if (IsForNow(refusal)) {
            auto response = std::make_unique<ResponseBuilder>(this);
            response->Build(request, answer);
            Postpone(std::move(response));
            return Finish();
        }
        current_.reset();
        stateSaver_->GetCallback()();
        return Finish();
    }
    repeatCount_ = 0;
    auto response = std::make_unique<ResponseBuilder>(this);
    response->Build(request, answer);
    GetSession()->AddResponseBuilder(std::move(response));
    current_.reset();
    stateSaver_->Save(StateSaver::SaveType::Immediate);
    Finish();
}

void RequestSender::Failed(Code code, const std::string& message) {
    if (noConnectionInPause_) return LogTrace("RequestSender::Failed propagation skipped");
    LogTrace("<green><<<</> Code '<red>%d</>', Message '<red>%s</>'", static_cast<int>(code), message.c_str());
    failWait_.Next();
    if (GetSettings()->ShouldCollectVXNDiagnostics()) RememberFailure(code, message);

    if (GetSession()->GetState() == SessionState::Restoring) {
        FailedRestoring(code, message);
        return Finish();
    }
    GetUtils()->UpdateNetworkStatus(false);
    LogTrace("RequestSender::Failed: has Internet? %d", GetUtils()->GetHelper()->IsConnectedToInternet());
    const int limit = GetSettings()->GetAutoRetryCount();
    const Context::Error error(this, Domains::Internal, code, message);
    if (error.IsRepeatable() && (limit < 0 || repeatCount_ < limit))
        Repeat(code, message);
    else
        GiveUp(code, message);
    Finish();
}

void RequestSender::Repeat(Code code, const std::string& message) {
    LogTrace("RequestSender::Failed('<yellow>Repeating request</>', '<red>%d</>, '<red>%d/%d</>')",
             static_cast<int>(code), repeatCount_, GetSettings()->GetAutoRetryCount());
    ++repeatCount_;
    const float delay = std::min(current_->GetDelay() + RequestRetryDelayStep, MaximumRequestRetryDelay);
    current_->SetDelay(pausedAt_ ? 0 : delay);
    current_->Repeat(code);

    auto response = std::make_unique<ResponseBuilder>(this);
    response->Build(*current_->GetData(), code, message);
    response->Retry(true);
    GetSession()->AddResponseBuilder(std::move(response));
    queue_.push_front(std::move(current_));
}

void RequestSender::GiveUp(Code code, const std::string& message) {
    LogTrace("RequestSender::Failed('<red>No more repeat</>', '<red>%d</>')", static_cast<int>(code));
    repeatCount_ = 0;
    // The session has to hear of the failure before the clearing silences it, or it would never open again.
    // The game may be paused, when only tasks run.
    RunOnMainThread([](Object* manager) { manager->GetSession()->ExecuteResponseBuilders(); });
    GetSession()->Clear();
    stateSaver_->Keep(*current_);
    GetSession()->GetSessionData()->IncIndex();
    auto response = std::make_unique<ResponseBuilder>(this);
    response->Build(*current_->GetData(), code, message);
    GetSession()->AddResponseBuilder(std::move(response));
    current_.reset();
    stateSaver_->Save(StateSaver::SaveType::Immediate);
}

// Nobody but the session waits for a batch of an earlier run. It fails, and sends the batch when it opens again.
void RequestSender::Postpone(std::unique_ptr<ResponseBuilder> response) {
    GetSession()->AddResponseBuilder(std::move(response));
    current_.reset();
}

void RequestSender::FailedRestoring(Code code, const std::string& message) {
    const auto& decide = stateSaver_->GetOnFailCallback();
    if (!decide && stateSaver_->Postpones(code)) {
        auto response = std::make_unique<ResponseBuilder>(this);
        response->Build(*current_->GetData(), code, message);
        return Postpone(std::move(response));
    }

    current_->SetDelay(StateSaver::DefaultRetryDelay);
    if (decide && decide(current_.get(), code, Domains::Internal) == StateSaver::RestoreJob::Retry) {
        LogTrace("RequestSender::Failed('<yellow>StateSaver::RestoreJob::Retry</>')");
        queue_.push_front(std::move(current_));
        return;
    }
    LogTrace("RequestSender::Failed('<yellow>StateSaver::RestoreJob::Done</>')");
    GetSession()->GetSessionData()->IncIndex();
    current_.reset();
    stateSaver_->GetCallback()();
}

void RequestSender::Finish() {
    ChangeState(queue_.empty() ? State::Idle : State::Pending);
}

void RequestSender::Keep(std::unique_ptr<RequestBuilder> builder) {
    auto response = std::make_unique<ResponseBuilder>(this);
    response->Build(*builder->GetData(), Code::RequestCanceled, "Request canceled");
    response->SetActive(false); // says nothing about the session, which may be opening
    GetSession()->AddResponseBuilder(std::move(response));
    stateSaver_->Keep(*builder, !GetSession()->IsSuspended(), true); // a suspended one goes on in the next frame
    stateSaver_->Save(StateSaver::SaveType::Immediate);
}

void RequestSender::ClearRequestBuilders() {
    clearedMeanwhile_ = current_ != nullptr;
    if (current_) stateSaver_->Keep(*current_); // its answer may never come
    for (auto& builder : std::exchange(queue_, {})) Keep(std::move(builder));
    stateSaver_->Save(StateSaver::SaveType::Immediate);
}

void RequestSender::Suspend() {
    LogInfo("RequestSender::Suspend()");
    suspended_ = true;
}

void RequestSender::Resume() {
    LogInfo("RequestSender::Resume()");
    suspended_ = false;
    transportWaitingSince_ = 0;
}

void RequestSender::CancelCurrentRequest() {
    if (current_) request_->Cancel();
}

void RequestSender::StopTransport() {
    LogInfo("RequestSender::StopTransport: %p", static_cast<void*>(transport_));
    if (!transport_) return;
    if (!transport_->Stop()) return LogInfo("RequestSender::StopTransport Execute not performed stop, return");

    constexpr int limit = 20;
    for (int i = 0; !transport_->IsStopped() && GetManager()->IsPaused(); ++i) {
        if (i == limit)
            return LogWarning("RequestSender::StopTransport. Execute. Too many iterations. Interrupting.");
        LogInfo("RequestSender::StopTransport. Execute. Stopping: %d", i);
        GetManager()->GetOnPausedUpdateDispatcher().Invoke(0.05f);
        GetManager()->GetPausedTasksDispatcher().Invoke(this);
        std::this_thread::sleep_for(std::chrono::milliseconds(50));
    }
}

void RequestSender::CleanupAfterBackgroundTask() {
    LogInfo("RequestSender::CleanupAfterBackgroundTask");
    if (GetSettings()->ShouldUseWebSocket() || !current_) return;
    LogInfo("RequestSender::CleanupAfterBackgroundTask is still sending request. Cancelled? %d", request_->Cancel());
}

void RequestSender::OnInternetChange(bool connected) {
    if (connected) {
        failWait_.Clear(); // the pauses were for a way that wasn't there
        if (!queue_.empty()) queue_.front()->SetDelay(0);
    }
    if (!GetManager()->IsPaused()) return;
    LogInfo("RequestSender::OnInternetChange on internet changed when paused: %d", connected);
    if (connected || !GetSettings()->ShouldUseWebSocket()) return;
    LogInfo("RequestSender::OnInternetChange set no connection is pause");
    noConnectionInPause_ = true;
}

void RequestSender::DisableExternalModule(const std::string& name) {
    auto& names = disabledExternalModules_;
    if (std::find(names.begin(), names.end(), name) == names.end()) names.push_back(name);
}

void RequestSender::EnableExternalModule(const std::string& name) {
    std::erase(disabledExternalModules_, name);
}

} // namespace VXN::Utils
