#include "tools/game-server/Wire.h"

#include <openssl/evp.h>
#include <openssl/rand.h>
#include <openssl/sha.h>
#include <zlib.h>

#include <vector>

namespace gameserver {

namespace {

// Far above any honest request; stops a small one from filling the memory.
constexpr size_t LargestBody = 64 << 20;

std::optional<std::string> inflated(std::string_view bytes) {
    z_stream stream{};
    if (inflateInit(&stream) != Z_OK) return std::nullopt;
    stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(bytes.data()));
    stream.avail_in = static_cast<uInt>(bytes.size());

    std::string result;
    std::vector<char> block(1 << 16);
    int status = Z_OK;
    while (status == Z_OK && result.size() < LargestBody) {
        stream.next_out = reinterpret_cast<Bytef*>(block.data());
        stream.avail_out = static_cast<uInt>(block.size());
        status = inflate(&stream, Z_NO_FLUSH);
        result.append(block.data(), block.size() - stream.avail_out);
    }
    inflateEnd(&stream);
    if (status != Z_STREAM_END) return std::nullopt;
    return result;
}

std::string hexadecimal(const unsigned char* bytes, size_t size) {
    static const char digits[] = "0123456789abcdef";
    std::string result;
    for (size_t i = 0; i < size; ++i) {
        result += digits[bytes[i] >> 4];
        result += digits[bytes[i] & 15];
    }
    return result;
}

} // namespace

std::optional<Json> decode(std::string_view body, int encoding) {
    std::string plain;
    if (encoding & Compressed) {
        auto bytes = inflated(body);
        if (!bytes) return std::nullopt;
        plain = std::move(*bytes);
        body = plain;
    }
    Json value = encoding & MessagePack ? Json::from_msgpack(body, false, false) : Json::parse(body, nullptr, false);
    if (value.is_discarded()) return std::nullopt;
    return value;
}

std::string encode(const Json& value, int encoding) {
    std::string bytes;
    if (encoding & MessagePack) Json::to_msgpack(value, bytes);
    else bytes = value.dump(-1, ' ', false, Json::error_handler_t::replace);
    return compressed(std::move(bytes), encoding);
}

std::string compressed(std::string bytes, int encoding) {
    if (!(encoding & Compressed)) return bytes;
    uLongf size = compressBound(bytes.size());
    std::string result(size, '\0');
    const auto* source = reinterpret_cast<const Bytef*>(bytes.data());
    compress(reinterpret_cast<Bytef*>(result.data()), &size, source, bytes.size());
    result.resize(size);
    return result;
}

std::string fromBase64(std::string_view text) {
    std::string bytes(text.size() / 4 * 3 + 3, '\0');
    const int size = EVP_DecodeBlock(reinterpret_cast<unsigned char*>(bytes.data()), reinterpret_cast<const unsigned char*>(text.data()),
                                     static_cast<int>(text.size()));
    const int padding = text.ends_with("==") ? 2 : text.ends_with('=');
    bytes.resize(static_cast<size_t>(std::max(0, size - padding)));
    return bytes;
}

std::string digest(std::string_view bytes) {
    unsigned char sum[SHA_DIGEST_LENGTH];
    SHA1(reinterpret_cast<const unsigned char*>(bytes.data()), bytes.size(), sum);
    return hexadecimal(sum, sizeof sum);
}

std::string signature(std::string_view key, std::string_view body) {
    return digest(std::string(key).append(body));
}

std::string randomIdentifier() {
    unsigned char bytes[16];
    RAND_bytes(bytes, sizeof bytes);
    return hexadecimal(bytes, sizeof bytes);
}

} // namespace gameserver
