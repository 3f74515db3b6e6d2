#pragma once

#include "server-sdk/requests/RequestBuilder.h"

namespace VXN::Utils {

// A batch that an earlier run left, with its commands as they were saved. Nobody waits for its answer any more.
class RestorableRequestBuilder : public RequestBuilder {
public:
    RestorableRequestBuilder(const Object* parent, Json saved) : RequestBuilder(parent, 0), saved_(std::move(saved)) {}

    RequestData* Build(RequestSender* sender) override;

private:
    Json saved_;
};

} // namespace VXN::Utils
