#pragma once

#include "server-sdk/Json.h"
#include "server-sdk/Object.h"
#include "server-sdk/context/Error.h"
#include "server-sdk/device/BackgroundTask.h"

#include <cstdint>
#include <string>

namespace VXN::Utils {
class RequestSender;
class ResponseData;
} // namespace VXN::Utils

namespace VXN::Context {

class Session;

// Keeps the session alive: opens it, refreshes it when it has been quiet, reopens it after failures,
// and closes it properly when the game goes to the background. Times are in milliseconds, countdowns in seconds.
class SessionConnection : public Object, public Utils::BackgroudTaskListener {
public:
    explicit SessionConnection(Session* session);
    ~SessionConnection() override;

    // The wait before a reopen after an ordinary failure.
    void SetAutoConnectTime(std::uint64_t milliseconds);
    void AutoConnectAfter(std::uint64_t milliseconds);
    void SetRefreshPeriod(std::uint64_t milliseconds);
    // New batches wait this long.
    void SetDelay(std::uint64_t milliseconds);
    void SetPlayerIdentifier(const std::string& identifier, bool keepAsLastConnected);
    // Sends what is waiting, or else a sign of life.
    void ContinueSession();

    std::int32_t GetLastErrorCode() const { return lastErrorCode_; }
    std::uint64_t GetDelay() const { return delay_; }
    std::uint64_t GetRefreshPeriod() const { return refreshPeriod_; }
    float GetRefreshPeriodLeftInSeconds() const { return refreshCountdown_; }
    const std::string& GetPlayerIdentifier() const { return playerIdentifier_; }
    // The player seen last on this device.
    const std::string& GetOldPlayerIdentifier() const { return oldPlayerIdentifier_; }
    Json GetDiagnosticsData() const;

    void OnExecute(std::function<void()> done) override;

private:
    void OnOpenSessionSuccess(Utils::ResponseData* response);
    void ApplyOpenSession(const Json& data, const Json& result);
    void OnStart(Utils::RequestSender* sender);
    void OnRequestSuccess(Utils::ResponseData* response);
    void OnRequestFail(Utils::ResponseData* response, Error* error);
    void OnActiveOtherPlayer(const Error& error);
    void ExecuteDefaultOnFail(const Error& error);
    void OnUpdate(float seconds);
    void OnPause();
    void OnResume();
    void OnInternetChanged(bool connected);
    void Drain();
    void SetAutoConnectCountdown(float seconds);
    float SettlingTimeLeft() const;

    Session* session_;
    std::uint64_t autoConnectTime_ = 120000;
    std::uint64_t lastRequestEnd_ = 0;
    std::uint64_t refreshPeriod_ = 120000;
    std::uint64_t delay_ = 0;
    float refreshCountdown_ = -1; // below 0: off
    float autoConnectCountdown_ = 120;
    std::int32_t lastErrorCode_ = 0;
    std::string playerIdentifier_, lastConnectedPlayer_, oldPlayerIdentifier_;
};

} // namespace VXN::Context
