#pragma once

#include "server-sdk/Object.h"
#include "server-sdk/context/Error.h"
#include "server-sdk/requests/RequestData.h"
#include "server-sdk/requests/StateSaver.h"

#include <map>
#include <memory>
#include <string>

namespace VXN::Utils {

class RequestSender;

// One batch of commands on its way into a request.
class RequestBuilder : public Object {
public:
    // The batch waits this many seconds at the head of the queue.
    RequestBuilder(const Object* parent, float delay);

    void SetDelay(float seconds) { delay_ = remainingDelay_ = seconds; }
    void AddDelay(float seconds) { remainingDelay_ += seconds; }
    float GetDelay() const { return delay_; }
    void OnUpdate(float seconds);
    bool IsReady() const { return remainingDelay_ <= 0; }

    void Add(Commands::BaseCommand* command, const Json* data, void* userData);
    int GetCommandsCount() const { return static_cast<int>(data_->GetCommands().size()); }
    RequestData* GetData() const { return data_.get(); }

    // Writes the request anew from what holds at this moment.
    virtual RequestData* Build(RequestSender* sender);

    void SetPlayerIdentifier(const std::string& identifier) { playerIdentifier_ = identifier; }
    const std::string& GetPlayerIdentifier() const { return playerIdentifier_; }

    // The batch failed and goes again.
    void Repeat(Context::Error::Code code);
    bool WillRepeat() const { return willRepeat_; }
    Context::Error::Code GetLastErrorCode() const { return lastErrorCode_; }

    void AddBlobUpdate(Context::Blob* blob, StateSaver::SaveType save);
    void RemoveBlobUpdate(Context::Blob* blob, StateSaver::SaveType save);
    const std::map<Context::Blob*, std::string>& GetBlobBuffers() const { return blobBuffers_; }

    void Clear() override;
    void SetForceEnabled() { force_ = true; }

private:
    void SaveState(StateSaver::SaveType save, const char* operation);

    std::map<Context::Blob*, std::string> blobBuffers_;
    std::unique_ptr<RequestData> data_;
    float delay_, remainingDelay_;
    bool willRepeat_ = false;
    bool force_ = false;
    Context::Error::Code lastErrorCode_ = Context::Error::Code::None;
    std::string playerIdentifier_;
};

} // namespace VXN::Utils
