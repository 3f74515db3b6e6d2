#pragma once

#include "server-sdk/Object.h"
#include "server-sdk/utils/RequestTransport.h"

namespace VXN::Utils {

// The channel that carries requests and the server's own messages over one connection.
class WebSocket : public Object, public RequestTransport {
public:
    void PostRequest(Request* request) override;
    void CancelRequest(Request* request) override {}
    bool IsReady() const override { return false; }
};

} // namespace VXN::Utils
