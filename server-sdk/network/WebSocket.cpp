#include "server-sdk/network/WebSocket.h"

#include "server-sdk/Manager.h"
#include "server-sdk/context/Server.h"
#include "server-sdk/context/Settings.h"
#include "server-sdk/device/Utils.h"
#include "server-sdk/device/UtilsHelper.h"
#include "server-sdk/network/RawHttpConnection.h"
#include "server-sdk/network/Resolver.h"
#include "server-sdk/network/WebSocketClient.h"
#include "server-sdk/requests/Request.h"

#include <atomic>
#include <cstdio>
#include <utility>

namespace VXN::Utils {

using Code = Context::Error::Code;

namespace {

// Milliseconds.
constexpr std::uint64_t OpenTimeout = 15000;
constexpr std::uint64_t CloseTimeout = 5000;
constexpr std::uint64_t PauseAfterFailure = 3000;
constexpr std::uint64_t PauseAfterPolicyViolation = 60000;
constexpr int MaxUnresolved = 3;

constexpr int GoingAway = 1001;
constexpr int PolicyViolation = 1008;

// Every message begins with its kind. A request and its reply go on with 16 digits that connect the two,
// and the body's keyed hash in 40 characters.
constexpr size_t KindLength = 4;
constexpr size_t IdLength = 16;
constexpr size_t HashLength = 40;

std::string NextId() {
    static std::atomic<std::size_t> counter = 0;
    char id[IdLength + 8];
    std::snprintf(id, sizeof id, "%016zu", ++counter);
    return id;
}

} // namespace

struct WebSocket::Connection {
    Connection(const RawHttpConnection::Target& target, WebSocket& owner)
        : stream(target),
          protocol(target.address, {
                                       [this](std::string_view bytes) { stream.Write(bytes); },
                                       [&owner] { owner.OnOpen(); },
                                       [&owner](const std::string& message) { owner.OnMessage(message); },
                                   }) {}

    RawHttpConnection stream;
    WebSocketClient protocol;
};

WebSocket::WebSocket() = default;
WebSocket::~WebSocket() = default;

std::uint64_t WebSocket::Now() const {
    return GetUtils()->GetHelper()->GetStableDeviceTime();
}

bool WebSocket::IsReady() const {
    return connection_ && connection_->protocol.IsOpen();
}

void WebSocket::Start() {
    if (std::exchange(started_, true)) return;
    unresolvedCount_ = 0;
    task_ = GetManager()->GetTasksDispatcher().RegisterSafe([this](Object*) { Update(); });
    pausedTask_ = GetManager()->GetPausedTasksDispatcher().RegisterSafe([this](Object*) { Update(); });
    if (resolver_) resolver_->Wakeup();
}

bool WebSocket::Stop() {
    if (!std::exchange(started_, false)) return false;
    if (!connection_) return true;
    connection_->protocol.Close(GoingAway);
    deadline_ = Now() + (opened_ ? CloseTimeout : 0);
    return true;
}

void WebSocket::Update() {
    if (std::exchange(updating_, true)) return;
    if (connection_)
        Pump();
    else if (started_ && Now() >= nextConnectTime_)
        Connect();
    if (!started_ && !connection_) task_ = pausedTask_ = nullptr;
    updating_ = false;
}

void WebSocket::Connect() {
    const std::string address = GetSession()->GetServer()->GetFullAddress() + "/ws";
    const std::string host = RawHttpConnection::HostOf(address);
    if (resolver_ && resolver_->GetHostName() != host) {
        LogInfo("WebSocket::Update host name has changed from %s to %s", resolver_->GetHostName().c_str(),
                host.c_str());
        resolver_.reset();
    }
    if (!resolver_) resolver_ = std::make_unique<Resolver>(this, host, 60);
    const auto& hostAddresses = resolver_->GetAddresses();
    if (resolver_->IsBusy()) return;
    if (hostAddresses.empty()) return NotResolved();

    unresolvedCount_ = 0;
    deadline_ = Now() + OpenTimeout;
    const RawHttpConnection::Target target = {address, hostAddresses, GetSettings()->GetCertificateAuthorities()};
    connection_ = std::make_unique<Connection>(target, *this);
}

void WebSocket::NotResolved() {
    if (unresolvedCount_ < MaxUnresolved) {
        LogInfo("WebSocket::Update no host resolved retry in 3 sec: %d", ++unresolvedCount_);
        nextConnectTime_ = Now() + PauseAfterFailure;
        return;
    }
    LogInfo("WebSocket::Update retried to resolve %d times. No success. Dispatch 'no internet'", unresolvedCount_);
    Stop();
    onClose_.Invoke();
    FailPendingRequests(Code::NoInternetConnection);
}

void WebSocket::Pump() {
    auto& [stream, protocol] = *connection_;
    if (const std::string bytes = stream.Update(); !bytes.empty()) protocol.Read(bytes);
    if (stream.HasEnded()) protocol.End();
    if (protocol.HasEnded() || (deadline_ && Now() >= deadline_)) Ended();
}

void WebSocket::Ended() {
    const bool wasOpen = std::exchange(opened_, false);
    if (connection_->protocol.GetCloseCode() == PolicyViolation)
        nextConnectTime_ = Now() + PauseAfterPolicyViolation;
    else if (!wasOpen)
        nextConnectTime_ = Now() + PauseAfterFailure;
    connection_.reset();
    LogInfo(wasOpen ? "WebSocket connection closed" : "WebSocket connection failed");
    if (wasOpen) onClose_.Invoke();
    FailPendingRequests(Code::WebSocketClosed);
}

void WebSocket::OnOpen() {
    LogInfo("WebSocket connected");
    if (started_) deadline_ = 0; // a channel that was stopped as it opened still has to close
    opened_ = true;
    onOpen_.Invoke();
}

void WebSocket::PostRequest(Request* request) {
    const std::string id = NextId();
    if (IsReady() && connection_->protocol.Send("req " + id + request->GetHash() + GetSettings()->GetClientOptions() +
                                                request->GetData())) {
        pendingRequests_[id] = request->GetPtrMan();
        return;
    }
    request->GetOnFailDispatcher().Invoke("", connection_ ? Code::Unknown : Code::NoInternetConnection);
}

void WebSocket::CancelRequest(Request* request) {
    const size_t cancelled = std::erase_if(
        pendingRequests_, [request](const auto& pending) { return pending.second.lock().get() == request; });
    // Nobody answers on this connection any more; another may do better.
    if (cancelled && connection_) deadline_ = Now();
}

void WebSocket::FailPendingRequests(Code code) {
    for (const auto& [id, pending] : std::exchange(pendingRequests_, {}))
        if (const auto request = pending.lock()) request->GetOnFailDispatcher().Invoke("", code);
}

void WebSocket::OnMessage(std::string_view message) {
    const std::string_view kind = message.substr(0, KindLength);
    if (kind == "resp") OnReply(message.substr(KindLength));
    if (kind == "push") OnPush(message.substr(KindLength));
}

void WebSocket::OnReply(std::string_view message) {
    if (message.size() < IdLength + HashLength) return;
    const auto found = pendingRequests_.find(message.substr(0, IdLength));
    if (found == pendingRequests_.end()) return;
    const auto request = found->second.lock();
    pendingRequests_.erase(found);
    const std::string hash(message.substr(IdLength, HashLength)), body(message.substr(IdLength + HashLength));
    if (request) request->GetOnSuccessDispatcher().Invoke(body, hash);
}

// The length of an id in one byte, the id, and what is meant for it.
void WebSocket::OnPush(std::string_view message) {
    const size_t length = message.empty() ? 0 : static_cast<unsigned char>(message[0]);
    if (message.size() < 1 + length) return;
    const std::string id(message.substr(1, length));
    const Json event = FromText(message.substr(1 + length));
    if (event.is_discarded()) return LogWarning("WebSocket::OnPush('<red>json parse error</>', '%s')", id.c_str());

    if (const auto known = onEvent_.find(id); known != onEvent_.end())
        known->second.Invoke(event);
    else
        onUnhandledEvent_.Invoke(id, event);
}

} // namespace VXN::Utils
