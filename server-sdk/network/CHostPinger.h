#pragma once

#include "server-sdk/network/CNetworkStateListener.h"

#include <atomic>
#include <cstdint>
#include <memory>
#include <string>
#include <thread>
#include <utility>
#include <vector>

namespace VXN {
class Object;
}

namespace VXN::Utils {

// Finds out whether the internet can be reached, and how fast, by timing connections to a few hosts.
// Milliseconds throughout.
class CHostPinger {
public:
    using Host = std::pair<std::string, std::int32_t>;

    CHostPinger(std::vector<Host> hosts, const Object* logger);
    ~CHostPinger();

    // Starts a round of probes, with one more host unless the port is -1. False while another round runs.
    bool PingNow(const std::string& host, std::int32_t port);
    // Sums up a round that has ended and tells the listeners.
    void Update();
    bool Summary();
    void ClearFinishedPingers();
    // Over all finished probes; beyond any time-out when none has reached its host.
    std::uint64_t GetAvgResponseTime();

    InternetConnectionState GetConnectionState() const { return state_; }
    InternetConnectionSpeed GetConnectionSpeed() const { return speed_; }
    // Each host's response time, -1 where there was none.
    std::vector<Host> GetLatestSummary() const { return latestSummary_; }

    void SetTimeout(std::uint64_t milliseconds) { timeout_ = milliseconds; }
    void SetFastConnectionSpeedCriteria(std::uint64_t milliseconds) { fastLimit_ = milliseconds; }
    void SetMediumConnectionSpeedCriteria(std::uint64_t milliseconds) { mediumLimit_ = milliseconds; }

    void AddListener(CNetworkStateListener* listener);
    void RemoveListener(CNetworkStateListener* listener);
    void Pause();
    void Resume();

private:
    struct Pinger;
    enum class Outcome { Active, Succeeded, Failed, TimedOut };
    Outcome OutcomeOf(const Pinger& pinger) const;

    std::vector<Host> hosts_, latestSummary_;
    std::vector<std::shared_ptr<Pinger>> pingers_; // shared with their threads, which may outlive this
    std::vector<CNetworkStateListener*> listeners_;
    const Object* logger_;
    bool awaitingResults_ = false;
    InternetConnectionState state_ = InternetConnectionState::Undetermined;
    InternetConnectionState lastReportedState_ = InternetConnectionState::Undetermined;
    InternetConnectionSpeed speed_ = InternetConnectionSpeed::None;
    std::uint64_t timeout_ = 5000;
    std::uint64_t fastLimit_ = 300;
    std::uint64_t mediumLimit_ = 800;
    std::uint64_t lastUpdate_ = 0;
};

} // namespace VXN::Utils
