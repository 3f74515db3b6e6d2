#pragma once

#include "server-sdk/Json.h"
#include "server-sdk/Object.h"
#include "server-sdk/context/Error.h"

#include <memory>
#include <string>
#include <vector>

namespace VXN::Context {
class Blob;
}

namespace VXN::Utils {

class RequestData;
class RequestSender;
class ResponseData;

// An answer, or a failure in its place, on the way to everybody who waits for it.
class ResponseBuilder : public Object {
public:
    explicit ResponseBuilder(RequestSender* sender);
    ~ResponseBuilder() override;

    ResponseBuilder* Build(RequestData& request, const Json& answer);
    ResponseBuilder* Build(RequestData& request, Context::Error::Code code, const std::string& message);

    void Retry(bool willRetry) { willRetry_ = willRetry; }
    bool WillRetry() const { return willRetry_; }
    void SetActive(bool active) { active_ = active; }
    bool IsActive() const { return active_; }

    // Calls the listeners.
    void Execute();

private:
    void ParseRoot(const Json& data);
    void ParseUpdatedBlobs(const Json& names);
    void ParseCCRData(const Json& data);
    std::unique_ptr<Context::Error> FindError(const Json& data);

    RequestSender* sender_;
    std::unique_ptr<ResponseData> response_;
    std::vector<Context::Blob*> blobs_;
    bool active_ = true;
    bool willRetry_ = false;
};

} // namespace VXN::Utils
