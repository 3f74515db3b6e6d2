#pragma once

#include "server-sdk/Json.h"

#include <cstdint>
#include <vector>

namespace VXN {
class Manager;
}
namespace VXN::Commands {
class BaseCommand;
}

namespace VXN::Utils {

class RequestData;
class ResponseBuilder;

// An answer beside the request it belongs to. While a command's listeners are called,
// the current index (-1 in the calls below) is that command's.
class ResponseData {
public:
    ResponseData(ResponseBuilder* builder, bool success, Json data, RequestData& request);
    virtual ~ResponseData() = default;

    const Json& GetData() const { return data_; }
    // The server's result for a command; null where it sent none.
    const Json& GetCCRData(int index = -1) const { return ObjectAt(results_, index); }
    size_t GetCCRDataSize() const { return results_.is_array() ? results_.size() : 0; }
    // What was sent with the command.
    const Json& GetCCData(int index = -1) const { return ObjectAt(commandData_, index); }
    void* GetUserData(int index = -1) const;
    Commands::BaseCommand* GetCCRCommand(int index = -1) const;
    const std::vector<Commands::BaseCommand*>& GetCommands() const { return commands_; }
    std::uint64_t GetRequestTime() const { return requestTime_; }

    bool IsSuccess() const { return success_; }
    bool IsFail() const { return !success_; }
    // False for what a clearing session flushes: nothing in it may be applied.
    bool IsActive() const;
    // The same commands go again; only later is the outcome known.
    bool WillRetry() const;

    void SetCCRDataIndex(std::uint32_t index) { index_ = index; }
    // Settles waiting VXNUserData and puts the callers' own user data in its place.
    void HandleUserData(bool success, const Manager& manager);

private:
    const Json& ObjectAt(const Json& list, int index) const;
    size_t Position(int index) const { return index < 0 ? index_ : static_cast<size_t>(index); }

    Json data_, results_, commandData_;
    std::vector<Commands::BaseCommand*> commands_;
    std::vector<void*> userData_;
    std::uint64_t requestTime_;
    std::uint32_t index_ = 0;
    bool success_;
    ResponseBuilder* builder_;
};

} // namespace VXN::Utils
