#pragma once

#include "server-sdk/Json.h"
#include "server-sdk/Object.h"
#include "server-sdk/context/Session.h"

#include <cstdint>
#include <string>

namespace VXN::Utils {
class ResponseData;
}

namespace VXN::Context {

// The session's identifier and counters; they outlive the application.
class SessionData : public Object {
public:
    explicit SessionData(Session* session);

    const std::string& GetSessionIdentifier() const { return sessionIdentifier_; }
    // How often the player came back from the background.
    std::int32_t GetPauses() const { return pauses_; }
    // Milliseconds played while connected.
    std::uint64_t GetPlayTime(bool save);
    // Number of requests answered in this session; the server knows a repeated request by it.
    std::uint64_t GetIndex() const { return index_; }
    void IncIndex();
    void ClearIndex();

    void Clear() override;
    void SaveActiveTime();
    void OnSuccess(Utils::ResponseData* response);
    Json GetDiagnosticsData();

private:
    void Save() const;
    void OnStateChanged(Session::State state);

    std::string sessionIdentifier_;
    std::int32_t pauses_ = 0;
    std::uint64_t activeTime_ = 0;
    std::uint64_t index_ = 0;
    float unsavedTime_ = 0;
};

} // namespace VXN::Context
