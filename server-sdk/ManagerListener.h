#pragma once

#include <nlohmann/json_fwd.hpp>

namespace VXN {

using Json = nlohmann::json;

namespace Commands {
class BaseCommand;
}
namespace Context {
class DLC;
}
namespace Utils {
class RequestData;
class RequestSender;
} // namespace Utils

// What the game hears from the SDK. Every call comes on the main thread, from inside Manager::OnUpdate.
class ManagerListener {
public:
    virtual ~ManagerListener() = default;

    // The server sent the player's data with the answer to a command.
    virtual void OnDataUpdate(Commands::BaseCommand* command, const Json& data, bool newSession) = 0;
    // The same player is playing on another device.
    virtual void OnActiveAnotherPlayer() = 0;
    virtual void OnStart(Utils::RequestSender* sender) = 0;
    virtual void OnBeforeSend(Utils::RequestData* data) {}
    virtual void OnDLCUpdate(Context::DLC* dlc, bool fromCache) = 0;
    // The server asks for the game's logs.
    virtual void OnLogsRequest() {}
};

} // namespace VXN
