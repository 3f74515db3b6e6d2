#pragma once

#include "server-sdk/Json.h"

#include <cstdint>
#include <vector>

namespace VXN::Commands {
class BaseCommand;
}
namespace VXN::Context {
class Blob;
}

namespace VXN::Utils {

class BaseConsole;

// What one request carries. Commands, their data and their user data are parallel lists.
class RequestData {
public:
    explicit RequestData(BaseConsole* console) : console_(console) {}
    virtual ~RequestData() = default;

    // Without an object as data the command builds its own. A Unique command replaces its earlier entry.
    void AddCommand(Commands::BaseCommand* command, const Json* data, void* userData);
    // Logs what would not survive the way to the server.
    void ValidateCcd(Commands::BaseCommand* command, const Json& data) const;
    void ValidateCcd() const;
    void RemoveUnserializableCommands();
    bool HasSerializableCommands() const;

    const std::vector<Commands::BaseCommand*>& GetCommands() const { return commands_; }
    const std::vector<void*>& GetUserData() const { return userData_; }
    Json& GetData() { return body_; }     // the whole request
    Json& GetCCData() { return ccData_; } // one object for each command
    const std::vector<Context::Blob*>& GetBlobs() const { return blobs_; }
    void SetBlobs(std::vector<Context::Blob*> blobs) { blobs_ = std::move(blobs); }
    std::uint64_t GetSendTime() const { return sendTime_; }
    void SetSendTime(std::uint64_t milliseconds) { sendTime_ = milliseconds; }

private:
    void Remove(size_t index);

    std::vector<Commands::BaseCommand*> commands_;
    std::vector<void*> userData_;
    std::vector<Context::Blob*> blobs_;
    Json body_ = Json::object();
    Json ccData_ = Json::array();
    BaseConsole* console_;
    std::uint64_t sendTime_ = 0;
};

} // namespace VXN::Utils
