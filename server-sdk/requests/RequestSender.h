#pragma once

#include "server-sdk/Dispatcher.h"
#include "server-sdk/Json.h"
#include "server-sdk/Object.h"
#include "server-sdk/context/Error.h"
#include "server-sdk/requests/PendingData.h"
#include "server-sdk/requests/ResponseListener.h"

#include <cstdint>
#include <list>
#include <map>
#include <memory>
#include <string>
#include <vector>

namespace VXN::Context {
class Blob;
class Server;
} // namespace VXN::Context

namespace VXN::Utils {

class Request;
class RequestBuilder;
class RequestBuildersHolder;
class RequestData;
class RequestTransport;
class ResponseBuilder;
class StateSaver;

// The pause before the next request after failures, longer with each.
struct FailIntervalLimitData {
    int count = 0;
    float remaining = 0;
    float interval = 0;

    void Next();
    bool IsLimited(float seconds);
    void Clear() { *this = {}; }
};

// Sends one batch of commands at a time, repeats what failed on the way and hands the answers to the session.
// As a listener it hears the outcome of every batch.
class RequestSender : public Object, public ResponseListener {
public:
    enum class State { Idle = 0, Pending = 1, Sending = 2 };

    struct Domains {
        static constexpr const char* Basic = "basic";
        static constexpr const char* Validation = "validation";
        static constexpr const char* Reward = "reward";
        static constexpr const char* Session = "session";
        static constexpr const char* Player = "player";
        static constexpr const char* Leaderboard = "leaderboard";
        static constexpr const char* Report = "report";
        static constexpr const char* Internal = "internal";
    };

    static constexpr float RequestRetryDelayStep = 5;
    static constexpr float MaximumRequestRetryDelay = 20;
    static constexpr size_t MaxVXNErrors = 5;

    RequestSender(const Object* parent, Context::Server* server, RequestTransport* transport,
                  RequestBuildersHolder* holder);
    ~RequestSender() override;

    bool Send(std::unique_ptr<RequestBuilder> builder);
    void OnUpdate(float seconds);
    void OnPausedUpdate(float seconds);

    State GetState() const { return state_; }
    bool IsSendingRequest() const { return current_ != nullptr; }
    bool HasPendingRequests() const { return !queue_.empty(); }
    // Everything that has not been answered, the batch on its way first.
    std::vector<RequestBuilder*> GetRequestBuilders() const;
    RequestBuilder* GetCurrentRequestBuilder() const { return current_.get(); }
    StateSaver* GetStateSaver() const { return stateSaver_.get(); }
    std::uint64_t GetAverageRequestsDurationMs() const { return averageDuration_; }

    using OnStateChange = Dispatcher<State>;
    using OnError = Dispatcher<ResponseData*, Context::Error*>;
    OnStateChange& GetOnStateChangeDispatcher() { return onStateChange_; }
    OnError& GetOnServerNotRespondingDispatcher() { return onServerNotResponding_; }
    OnError& GetOnErrorDispatcher(Context::Error::Code code, const std::string& domain);

    void Suspend();
    void Resume();
    // The batch fails as cancelled, and stays on the device until its senders send it anew, or for the next start.
    void Keep(std::unique_ptr<RequestBuilder> builder);
    // So does every waiting one.
    void ClearRequestBuilders();
    void CancelCurrentRequest();
    void StopTransport();
    void CleanupAfterBackgroundTask();

    // Modules of the server that this player's requests must not reach.
    void DisableExternalModule(const std::string& name);
    void EnableExternalModule(const std::string& name);
    const std::vector<std::string>& GetExternalDisabledModules() const { return disabledExternalModules_; }

    // Analytics and the player's data: they go along with the next requests. Callable from any thread.
    void PushEvent(const std::string& first, const std::string& second, const std::string& third,
                   const std::string& fourth, const std::string& fifth, std::int32_t value);
    void LogEvent(const std::string& first, const std::string& second, const std::string& third,
                  const std::string& fourth, const std::string& fifth, std::int32_t value);
    void LogEvent(const Json& event); // needs events version 2
    void UpdatePlayerData(const std::string& key, const std::string& value);

    Json GetDiagnosticsData() const;

private:
    struct Outcome;
    struct Inbox;

    static Outcome Read(const Request& request, const std::string& body, const std::string& hash);
    void ChangeState(State state);
    void CreateRequest();
    void CheckPendingRequests(float seconds);
    void CheckTimeout();
    void AskPingerAfterTimeout();
    bool IsTransportReady();
    void SendFirst();
    void HandleOutcomes();
    void AnswerInactive(const Outcome& outcome);
    void ConfirmAttachments();
    void Success(const Json& answer);
    void Failed(Context::Error::Code code, const std::string& message);
    void FailedRestoring(Context::Error::Code code, const std::string& message);
    void Postpone(std::unique_ptr<ResponseBuilder> response);
    void Repeat(Context::Error::Code code, const std::string& message);
    void GiveUp(Context::Error::Code code, const std::string& message);
    void Finish();
    void RememberFailure(Context::Error::Code code, const std::string& message) const;
    void AppendEvents(RequestData& data);
    void AppendData(RequestData& data);
    void AppendAdjustData(RequestData& data);
    void OnInternetChange(bool connected);
    void AddEvent(const Json& event);
    std::uint64_t TimeSinceSending() const;

    // What rides along with every request, and how much of it the one on its way carries.
    PendingData events_, playerData_, adjustData_;
    size_t eventsSent_ = 0, playerDataSent_ = 0, adjustDataSent_ = 0;
    Context::Server* server_;
    RequestTransport* transport_;
    std::list<std::unique_ptr<RequestBuilder>> queue_;
    std::unique_ptr<RequestBuilder> current_; // on its way
    std::shared_ptr<Request> request_;
    std::shared_ptr<Inbox> inbox_; // outcomes from the transport's threads
    std::vector<std::string> disabledExternalModules_;
    OnStateChange onStateChange_;
    OnError onServerNotResponding_;
    std::map<std::string, std::map<Context::Error::Code, std::unique_ptr<OnError>>> errorDispatchers_;
    std::vector<std::shared_ptr<void>> registrations_;
    std::unique_ptr<Context::Blob> eventsBlob_;
    std::unique_ptr<StateSaver> stateSaver_;
    State state_ = State::Idle;
    bool suspended_ = false;
    bool clearedMeanwhile_ = false; // the session let go of the player while the batch was on its way
    bool noConnectionInPause_ = false;
    FailIntervalLimitData failWait_;
    int repeatCount_ = 0;
    // Milliseconds of the clock that nobody can set.
    std::uint64_t sentAt_ = 0;
    std::uint64_t pausedAt_ = 0;
    std::uint64_t transportWaitingSince_ = 0;
    std::uint64_t averageDuration_ = 0;
    std::uint64_t successCount_ = 0;
};

} // namespace VXN::Utils
