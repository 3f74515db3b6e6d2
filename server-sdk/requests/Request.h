#pragma once

#include "server-sdk/Dispatcher.h"
#include "server-sdk/Object.h"
#include "server-sdk/context/Error.h"

#include <atomic>
#include <cstdint>
#include <memory>
#include <string>

namespace VXN::Context {
class Server;
}

namespace VXN::Utils {

class Codec;

// An encoded request for a transport. It is created with std::make_shared; a transport that works on another thread
// holds it until it has answered.
class Request : public Object, public std::enable_shared_from_this<Request> {
public:
    using OnSuccess = Dispatcher<const std::string& /* body */, const std::string& /* its keyed hash */>;
    using OnFail = Dispatcher<const std::string& /* body */, Context::Error::Code>;

    Request(const Object* parent, const Context::Server* server);

    void SetData(std::string body) { body_ = std::move(body); }
    const std::string& GetData() const { return body_; }
    size_t GetDataSize() const { return body_.size(); }
    void SetCodec(const Codec* codec) { codec_ = codec; }
    const Codec* GetCodec() const { return codec_; }
    const std::string& GetUrl() const { return url_; }
    std::string GetHash() const;
    // Tells a transport, when a transfer ends, whether anybody still waits for it.
    std::weak_ptr<Request> GetPtrMan() { return weak_from_this(); }

    // One of the two is called once for every post, on any thread.
    OnSuccess& GetOnSuccessDispatcher() { return onSuccess_; }
    OnFail& GetOnFailDispatcher() { return onFail_; }

    // Gives a transfer up before its answer has begun; that ends it with a time-out. False when it is too late.
    bool Cancel();

    // For the HTTP transport: a transfer begins or ends, and how many bytes of the answer have arrived.
    void BeginTransfer();
    void EndTransfer() { transferring_ = false; }
    bool MayContinue(std::uint64_t received);

private:
    std::string body_, url_;
    const Codec* codec_ = nullptr;
    std::atomic<bool> transferring_ = false;
    std::atomic<bool> cancelled_ = false;
    std::atomic<std::uint64_t> received_ = 0;
    OnSuccess onSuccess_;
    OnFail onFail_;
};

} // namespace VXN::Utils
