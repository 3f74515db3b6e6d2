#pragma once

#include "server-sdk/Dispatcher.h"
#include "server-sdk/Json.h"
#include "server-sdk/Object.h"
#include "server-sdk/context/Error.h"
#include "server-sdk/requests/RequestTransport.h"

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <string_view>

namespace VXN::Utils {

class Resolver;

// The channel that carries requests and the server's own messages over one connection. It has no thread:
// the manager's tasks keep it going, also while the game is paused. While started, it connects again by itself.
class WebSocket : public Object, public RequestTransport {
public:
    WebSocket();
    ~WebSocket() override;

    void PostRequest(Request* request) override;
    void CancelRequest(Request* request) override;
    void Start() override;
    bool Stop() override;
    bool IsStopped() const override { return !started_ && !connection_; }
    bool IsReady() const override;

    Dispatcher<>& GetOnOpenDispatcher() { return onOpen_; }
    // The channel was open, or it gives up.
    Dispatcher<>& GetOnCloseDispatcher() { return onClose_; }
    // The server's own messages, by whom they are addressed to.
    Dispatcher<const Json&>& GetOnSubscriptionEventDispatcher(const std::string& id) { return onEvent_[id]; }
    Dispatcher<const std::string&, const Json&>& GetOnUnhandledSubscriptionEventDispatcher() {
        return onUnhandledEvent_;
    }

private:
    struct Connection;

    void Update();
    void Connect();
    void Pump();
    void Ended();
    void NotResolved();
    void OnOpen();
    void OnMessage(std::string_view message);
    void OnReply(std::string_view message);
    void OnPush(std::string_view message);
    void FailPendingRequests(Context::Error::Code code);
    std::uint64_t Now() const;

    std::unique_ptr<Connection> connection_;
    std::unique_ptr<Resolver> resolver_;
    std::map<std::string, std::weak_ptr<Request>, std::less<>> pendingRequests_; // by the id in their frame
    std::map<std::string, Dispatcher<const Json&>> onEvent_;
    Dispatcher<const std::string&, const Json&> onUnhandledEvent_;
    Dispatcher<> onOpen_, onClose_;
    Dispatcher<Object*>::Registration task_, pausedTask_;
    bool started_ = false;
    bool opened_ = false;
    bool updating_ = false;
    int unresolvedCount_ = 0;
    // In milliseconds of the clock that nobody can set.
    std::uint64_t nextConnectTime_ = 0;
    std::uint64_t deadline_ = 0; // for the server to open or close the channel; 0 for none
};

} // namespace VXN::Utils
