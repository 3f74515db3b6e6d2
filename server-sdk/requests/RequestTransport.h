#pragma once

namespace VXN::Utils {

class Request;

// Carries requests to the server and reports through their dispatchers, once for each post.
class RequestTransport {
public:
    virtual void PostRequest(Request* request) = 0;
    // Forgets the request: nothing is reported for it any more.
    virtual void CancelRequest(Request* request) = 0;
    virtual void Start() {}
    // True when the transport has begun to stop; IsStopped tells when it has ended.
    virtual bool Stop() { return false; }
    virtual bool IsStopped() const { return true; }
    virtual bool IsReady() const = 0;
    virtual ~RequestTransport() = default;
};

} // namespace VXN::Utils
