#pragma once

#include "server-sdk/Dispatcher.h"
#include "server-sdk/network/CHostPinger.h"

#include <atomic>
#include <cstdint>
#include <functional>
#include <memory>
#include <string>

namespace VXN::Utils {

class Utils;

// A clock that follows the server's time whatever the player does to the device's,
// and whether the device is online.
class UtilsHelper : public CNetworkStateListener {
public:
    explicit UtilsHelper(Utils* utils);
    ~UtilsHelper() override;

    void Init();

    // All in milliseconds.
    void UpdateServerTime(std::uint64_t serverTime);
    std::uint64_t GetLastServerStampInMillis() const { return serverStamp_; }
    // The server's time now; 0 while none is known.
    std::uint64_t GetCurrentServerTimeStampInMillis() const;
    // The server's time where it is known, else the device's.
    std::uint64_t GetCurrentTimeStampInMillis(bool deviceOnly) const;
    // Doesn't jump when the player sets the clock.
    std::uint64_t GetStableDeviceTime() const;
    std::int64_t GetDeviceTimeOffset() const;
    // 0 right, 1 off by more than a day, 2 not asked because the connection is secure, 3 no server, 4 no server time.
    int GetDeviceTimeState() const;
    static int GetUTCOffset(); // minutes
    void UpdateLastServerUpdateTime(std::uint64_t time);
    std::uint64_t GetLastServerUpdateStampInMillis() const { return lastServerUpdateStamp_; }

    // Numbers kept as text in the device's cache.
    std::int64_t LoadFromCachell(const std::string& key, std::int64_t otherwise = 0) const;
    std::int32_t LoadFromCachei(const std::string& key, std::int32_t otherwise = 0) const;
    long LoadFromCachel(const std::string& key, long otherwise = 0) const;

    bool IsConnectedToInternet() const { return connectionState_ == InternetConnectionState::Online; }
    // Asks the device, or the pinger if the settings say so. The callback is called once, on the main thread.
    void CheckInternetConnection(std::function<void(bool)> callback);
    void CheckInternetConnection();
    using PingerCallback = std::function<void(InternetConnectionState, InternetConnectionSpeed)>;
    void CheckInternetConnectionWithPinger(PingerCallback callback, std::uint32_t timeout = 5000,
                                           std::uint32_t fast = 300, std::uint32_t medium = 800);
    void CreatePinger();
    InternetConnectionState GetNetworkConnectionState() const;
    InternetConnectionSpeed GetNetworkConnectionSpeed() const;
    std::vector<CHostPinger::Host> GetLatestPingerSummary() const;

    // The state changes at once, on any thread; listeners hear of it on the main thread.
    void OnInternetConnected() { SetConnected(true); }
    void OnInternetDisconnected() { SetConnected(false); }

    void OnInternetConnectionChecked(InternetConnectionState state) override;
    void OnConnectionStateChanged(InternetConnectionState state) override;
    void OnConnectionSpeedChanged(InternetConnectionSpeed speed) override {}

    using OnPushAction = Dispatcher<const std::string&, const std::string&, bool /* local */>;
    using OnTimedPushAction = Dispatcher<const std::string&, const std::string&, bool, std::uint64_t>;
    Dispatcher<bool>& GetOnInternetChangeDispatcher() { return onInternetChange_; }
    OnPushAction& GetOnPushNotificationActionDispatcher() { return onPushNotificationAction_; }
    OnTimedPushAction& GetOnPushNotificationActionWithTimestampDispatcher() {
        return onPushNotificationActionWithTimestamp_;
    }

private:
    void SetConnected(bool connected);
    void AnnounceConnection(bool connected);

    Utils* utils_;
    std::atomic<InternetConnectionState> connectionState_ = InternetConnectionState::Undetermined;
    InternetConnectionState announcedState_ = InternetConnectionState::Undetermined;
    std::atomic<bool> checkInProgress_ = false;
    Dispatcher<bool> onInternetChange_, reachabilityCallbacks_;
    Dispatcher<InternetConnectionState, InternetConnectionSpeed> pingerCallbacks_;
    OnPushAction onPushNotificationAction_;
    OnTimedPushAction onPushNotificationActionWithTimestamp_;
    std::atomic<std::uint64_t> serverStamp_ = 0;
    std::atomic<std::uint64_t> localStamp_ = 0;
    std::atomic<std::uint64_t> lastServerUpdateStamp_ = 0;
    std::unique_ptr<CHostPinger> pinger_;
};

} // namespace VXN::Utils
