#pragma once

#include "server-sdk/Dispatcher.h"
#include "server-sdk/Json.h"
#include "server-sdk/Object.h"
#include "server-sdk/context/Server.h"

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace VXN::Utils {
class BackgroundTask;
class RequestBuilder;
class RequestBuildersHolder;
class RequestSender;
class ResponseBuilder;
class WebSocket;
} // namespace VXN::Utils

namespace VXN::Context {

class SessionConnection;
class SessionData;

// The player's session with the game server: whether it is open, the commands waiting to be sent,
// and the answers on their way back.
class Session : public Object {
public:
    enum class State {
        Idle = 0,
        Restoring = 1, // sends what an earlier run left
        Connecting = 2,
        Connected = 3,
        Failed = 4, // reopens after a while
        ClearPending = 5,
        Cleared = 6, // the player's data is gone; another may follow
    };
    enum class PlayerIdentifierState { NewPlayer = 0, SamePlayer = 1, OtherPlayer = 2 };

    // Batches in the attached holder are saved with the session's own.
    Session(const Object* parent, Utils::RequestBuildersHolder* attached);
    ~Session() override;
    void Setup(Object* parent) override;

    bool Start(Server* server);
    bool Stop();
    // Opens the session again; with clear as if for another player.
    bool Reopen(bool clear);
    void Clear() override;

    void Suspend();
    void Resume();
    bool IsSuspended() const { return suspended_; }
    bool IsReopenPending() const { return reopenPending_; }

    // Sends what has been collected, now or within the delay. False when nothing could be sent.
    bool Send(unsigned long long delayMs) { return SendWithArgs(delayMs, true); }
    bool SendWithArgs(unsigned long long delayMs, bool force);
    bool Send(std::unique_ptr<Utils::RequestBuilder> builder);
    bool ForceSend(bool force);
    // The batch that the next command goes into.
    Utils::RequestBuilder* GetRequestBuilder();

    void AddResponseBuilder(std::unique_ptr<Utils::ResponseBuilder> builder);
    void ExecuteResponseBuilders();
    bool HasPendingResponseBuilders() const { return !responseBuilders_.empty(); }

    void SetServerType(Server::Type type);
    // From the cache: also before the server has named the player in this run.
    std::string GetPlayerIdentifier(bool fromCache) const;

    State GetState() const { return state_; }
    Server* GetServer() const { return server_; }
    Utils::RequestSender* GetRequestSender() const { return requestSender_.get(); }
    SessionData* GetSessionData() const { return sessionData_.get(); }
    SessionConnection* GetSessionConnection() const { return sessionConnection_.get(); }
    Utils::BackgroundTask* GetBackgroundTask() const { return backgroundTask_.get(); }
    Utils::WebSocket* GetWebSocket() const { return webSocket_.get(); }
    float GetLeftSecondsUntilSend() const { return secondsUntilSend_; }
    Json GetDiagnosticsData() const;

    Utils::Dispatcher<State>& GetOnStateChangeDispatcher() { return onStateChange_; }
    using OnPlayerIdentifier = Utils::Dispatcher<PlayerIdentifierState, const std::string&>;
    OnPlayerIdentifier& GetOnPlayerIdentifierStateChangeDispatcher() { return onPlayerIdentifierStateChange_; }
    Utils::Dispatcher<Server::Type, Server::Type>& GetOnServerChangeDispatcher() { return onServerChange_; }
    Utils::Dispatcher<Utils::RequestSender*>& GetOnStartDispatcher() { return onStart_; }

private:
    friend class SessionConnection;
    void ChangeState(State state);
    void OnUpdate(float seconds);
    bool CanSend() const;
    bool SendNow(bool force);
    void Open();

    Utils::RequestBuilder* currentBuilder_ = nullptr; // in the holder
    std::unique_ptr<Utils::RequestBuildersHolder> buildersHolder_;
    std::unique_ptr<Utils::RequestSender> requestSender_;
    std::unique_ptr<SessionData> sessionData_;
    std::unique_ptr<Utils::BackgroundTask> backgroundTask_; // the connection closes it at its end
    std::unique_ptr<SessionConnection> sessionConnection_;
    std::unique_ptr<Utils::WebSocket> webSocket_;
    std::vector<std::unique_ptr<Utils::ResponseBuilder>> responseBuilders_;
    Server* server_ = nullptr;
    State state_ = State::Idle;
    float secondsUntilSend_ = 0;
    bool suspended_ = false;
    bool reopenPending_ = false;
    bool countsAnew_ = false; // its requests, once it opens
    Server::Type serverType_ = Server::NoType;
    Utils::Dispatcher<State> onStateChange_;
    OnPlayerIdentifier onPlayerIdentifierStateChange_;
    Utils::Dispatcher<Server::Type, Server::Type> onServerChange_;
    Utils::Dispatcher<Utils::RequestSender*> onStart_;
};

const char* NameOf(Session::State state);

} // namespace VXN::Context
