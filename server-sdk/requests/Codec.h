#pragma once

#include "server-sdk/Json.h"
#include "server-sdk/Object.h"

#include <optional>
#include <string>
#include <string_view>

namespace VXN::Utils {

// Turns requests into bytes and answers back, compressed where the client options say so. Callable from any thread.
class Codec : public Object {
public:
    // What a compressed request and an inflated answer must fit into.
    static constexpr size_t Capacity = 1049741;

    using Object::Object;

    virtual const char* GetName() const = 0;
    // Nothing when the request doesn't fit.
    std::optional<std::string> Encode(const Json& value) const;
    // A discarded value for malformed bytes. The error is zlib's, 0 without compression.
    Json Decode(std::string_view bytes, int& error) const;

protected:
    virtual std::string Write(const Json& value) const = 0;
    virtual Json Read(std::string_view bytes) const = 0;
};

class JsonCodec : public Codec {
public:
    using Codec::Codec;
    const char* GetName() const override { return "json"; }

protected:
    std::string Write(const Json& value) const override;
    Json Read(std::string_view bytes) const override;
};

class MessagePackCodec : public Codec {
public:
    using Codec::Codec;
    const char* GetName() const override { return "msgpack"; }

protected:
    std::string Write(const Json& value) const override;
    Json Read(std::string_view bytes) const override;
};

// zlib in one go, with the same limit; a result other than 0 is zlib's error and leaves the output alone.
int Compress(std::string_view bytes, std::string& output);
int Uncompress(std::string_view bytes, std::string& output);

} // namespace VXN::Utils
