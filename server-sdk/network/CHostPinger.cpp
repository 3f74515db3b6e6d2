#include "server-sdk/network/CHostPinger.h"

#include "server-sdk/Object.h"

#include <netdb.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <chrono>
#include <limits>
#include <memory>
#include <thread>

namespace VXN::Utils {

namespace {

std::uint64_t Now() {
    using namespace std::chrono;
    return static_cast<std::uint64_t>(duration_cast<milliseconds>(steady_clock::now().time_since_epoch()).count());
}

constexpr std::uint64_t UpdateInterval = 100;
constexpr std::uint64_t Unreached = std::numeric_limits<std::uint32_t>::max();

// Waits for one address to accept a connection.
bool Reach(const addrinfo& address, std::uint64_t milliseconds) {
    const int socket = ::socket(address.ai_family, address.ai_socktype | SOCK_NONBLOCK | SOCK_CLOEXEC, address.ai_protocol);
    if (socket < 0) return false;
    bool reached = ::connect(socket, address.ai_addr, address.ai_addrlen) == 0;
    if (!reached && errno == EINPROGRESS) {
        pollfd waiting = {socket, POLLOUT, 0};
        int error = 0;
        socklen_t size = sizeof error;
        reached = ::poll(&waiting, 1, static_cast<int>(milliseconds)) == 1 &&
                  ::getsockopt(socket, SOL_SOCKET, SO_ERROR, &error, &size) == 0 && error == 0;
    }
    ::close(socket);
    return reached;
}

} // namespace

// One probe. Its thread holds it and touches nothing else, so it may outlive the pinger.
struct CHostPinger::Pinger {
    Host host;
    std::uint64_t timeout;
    std::uint64_t start = Now();
    std::atomic<std::uint64_t> responseTime = 0;
    std::atomic<int> resolverError = 0;
    std::atomic<bool> finished = false;
    bool timedOut = false; // the pinger has stopped waiting for it

    void Run() {
        addrinfo hints = {}, *addresses = nullptr;
        hints.ai_flags = AI_ADDRCONFIG | AI_NUMERICSERV;
        hints.ai_socktype = SOCK_STREAM;
        resolverError = getaddrinfo(host.first.c_str(), std::to_string(host.second).c_str(), &hints, &addresses);
        for (const addrinfo* address = addresses; address; address = address->ai_next) {
            const std::uint64_t spent = Now() - start;
            if (spent >= timeout) break;
            if (!Reach(*address, timeout - spent)) continue;
            responseTime = std::max<std::uint64_t>(Now() - start, 1);
            break;
        }
        if (addresses) freeaddrinfo(addresses);
        finished = true;
    }
};

CHostPinger::CHostPinger(std::vector<Host> hosts, const Object* logger) : hosts_(std::move(hosts)), logger_(logger) {}
CHostPinger::~CHostPinger() = default;

bool CHostPinger::PingNow(const std::string& host, std::int32_t port) {
    if (port != -1 && !host.empty()) {
        const auto known = std::find_if(hosts_.begin(), hosts_.end(), [&](const Host& one) { return one.first == host; });
        if (known != hosts_.end())
            known->second = port;
        else
            hosts_.emplace_back(host, port);
    }
    if (pingers_.size() >= 10 * hosts_.size()) {
        logger_->LogInfo("CHostPinger::PingNow reached max number or pingers %d", static_cast<int>(pingers_.size()));
        return false;
    }
    if (awaitingResults_) {
        logger_->LogInfo("CHostPinger::PingNow already awaiting results");
        return false;
    }

    awaitingResults_ = true;
    lastReportedState_ = InternetConnectionState::Undetermined;
    for (const Host& target : hosts_) {
        pingers_.push_back(std::make_shared<Pinger>(target, timeout_));
        std::thread([pinger = pingers_.back()] { pinger->Run(); }).detach();
    }
    return true;
}

void CHostPinger::Update() {
    const std::uint64_t now = Now();
    if (now - lastUpdate_ < UpdateInterval) return;
    lastUpdate_ = now;
    Summary();
    if (!awaitingResults_) ClearFinishedPingers();
}

CHostPinger::Outcome CHostPinger::OutcomeOf(const Pinger& pinger) const {
    if (pinger.finished && pinger.responseTime && pinger.responseTime < timeout_) return Outcome::Succeeded;
    if (Now() - pinger.start > timeout_) return Outcome::TimedOut;
    return pinger.finished ? Outcome::Failed : Outcome::Active;
}

bool CHostPinger::Summary() {
    int counts[4] = {};
    for (const auto& pinger : pingers_)
        if (!pinger->timedOut) ++counts[static_cast<int>(OutcomeOf(*pinger))];
    const auto [active, succeeded, failed, timedOut] = counts;
    if (active) return false;
    if (!succeeded && !failed && !timedOut) {
        awaitingResults_ = false;
        return false;
    }

    state_ = succeeded ? InternetConnectionState::Online : InternetConnectionState::Offline;
    const std::uint64_t average = GetAvgResponseTime();
    logger_->LogInfo("Pinger Summary done from: succeeded %d, active %d, timedout %d, failed: %d, avg: %d", succeeded, 0,
                     timedOut, failed, average < timeout_ ? static_cast<int>(average) : -1);
    const InternetConnectionSpeed speed = average <= fastLimit_     ? InternetConnectionSpeed::Fast
                                          : average <= mediumLimit_ ? InternetConnectionSpeed::Medium
                                          : average <= timeout_     ? InternetConnectionSpeed::Slow
                                                                    : InternetConnectionSpeed::None;
    const bool stateChanged = std::exchange(lastReportedState_, state_) != state_;
    const bool speedChanged = std::exchange(speed_, speed) != speed;
    awaitingResults_ = false;
    for (auto& pinger : pingers_) pinger->timedOut = true; // counted once
    for (CNetworkStateListener* listener : std::vector(listeners_)) {
        listener->OnInternetConnectionChecked(state_);
        if (stateChanged) listener->OnConnectionStateChanged(state_);
        if (speedChanged) listener->OnConnectionSpeedChanged(speed_);
    }
    return true;
}

std::uint64_t CHostPinger::GetAvgResponseTime() {
    latestSummary_.clear();
    std::uint64_t sum = 0, count = 0;
    bool anyReached = false;
    for (const auto& pinger : pingers_) {
        if (!pinger->finished || pinger->timedOut) continue;
        const bool reached = OutcomeOf(*pinger) == Outcome::Succeeded;
        latestSummary_.emplace_back(pinger->host.first, reached ? static_cast<std::int32_t>(pinger->responseTime) : -1);
        if (reached) sum += pinger->responseTime;
        anyReached = anyReached || reached;
        ++count;
    }
    return anyReached ? sum / count : Unreached;
}

void CHostPinger::ClearFinishedPingers() {
    const size_t cleaned = std::erase_if(pingers_, [this](const auto& pinger) {
        if (pinger->finished && pinger->resolverError)
            logger_->LogInfo("Pinger getaddrinfo returned error: %d", pinger->resolverError.load());
        return pinger->finished.load();
    });
    if (cleaned)
        logger_->LogInfo("CHostPinger::CleanupFinishedPingers cleaned: %d, left: %d", static_cast<int>(cleaned),
                         static_cast<int>(pingers_.size()));
}

void CHostPinger::AddListener(CNetworkStateListener* listener) {
    if (std::find(listeners_.begin(), listeners_.end(), listener) == listeners_.end()) listeners_.push_back(listener);
}

void CHostPinger::RemoveListener(CNetworkStateListener* listener) {
    std::erase(listeners_, listener);
}

// The last report says nothing about what comes after a pause.
void CHostPinger::Pause() {
    lastReportedState_ = InternetConnectionState::Undetermined;
}

void CHostPinger::Resume() {
    lastReportedState_ = InternetConnectionState::Undetermined;
}

} // namespace VXN::Utils
