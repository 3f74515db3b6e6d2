#pragma once

namespace VXN::Utils {

enum class InternetConnectionState { Undetermined = 0, Offline = 1, Online = 2 };
enum class InternetConnectionSpeed { None = 0, Slow = 1, Medium = 2, Fast = 3 };

class CNetworkStateListener {
public:
    virtual void OnInternetConnectionChecked(InternetConnectionState state) = 0;
    virtual void OnConnectionStateChanged(InternetConnectionState state) = 0;
    virtual void OnConnectionSpeedChanged(InternetConnectionSpeed speed) = 0;
    virtual ~CNetworkStateListener() = default;
};

} // namespace VXN::Utils
