#include "corvel/game/BCommonHelper.h"

#include "corvel/files/Aes.h"
#include "engine/core/Log.h"

#include <openssl/evp.h>
#include <zlib.h>

namespace {

constexpr size_t keyLength = 32, blockLength = 16, paddedTo = 32;

std::string padded(std::string bytes, size_t length) {
    bytes.resize((length + paddedTo - 1) / paddedTo * paddedTo);
    return bytes;
}

template <class Work> bool eachBlock(std::string& bytes, const std::string& key, Work&& work) {
    if (key.size() != keyLength) {
        engine::logError("[BCommonHelper::aes] a key must have %zu bytes, this one has %zu", keyLength, key.size());
        return false;
    }
    aes256_context context;
    aes256_init(&context, reinterpret_cast<const uint8_t*>(key.data()));
    for (size_t at = 0; at < bytes.size(); at += blockLength) work(&context, reinterpret_cast<uint8_t*>(bytes.data() + at));
    aes256_done(&context);
    return true;
}

std::string deflated(const std::string& bytes) {
    uLongf length = compressBound(bytes.size());
    std::string packed(length, '\0');
    compress2(reinterpret_cast<Bytef*>(packed.data()), &length, reinterpret_cast<const Bytef*>(bytes.data()), bytes.size(), 9);
    packed.resize(length);
    return packed;
}

// Empty where the bytes are no whole zlib stream.
std::string inflated(const std::string& packed) {
    z_stream stream{};
    if (inflateInit(&stream) != Z_OK) return {};
    stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(packed.data()));
    stream.avail_in = static_cast<uInt>(packed.size());
    std::string bytes;
    int state = Z_OK;
    while (state == Z_OK) {
        char part[1024];
        stream.next_out = reinterpret_cast<Bytef*>(part);
        stream.avail_out = sizeof part;
        state = inflate(&stream, Z_NO_FLUSH);
        bytes.append(part, sizeof part - stream.avail_out);
    }
    inflateEnd(&stream);
    return state == Z_STREAM_END ? bytes : std::string();
}

std::string toBase64(const std::string& bytes) {
    std::string text(4 * ((bytes.size() + 2) / 3) + 1, '\0');
    text.resize(static_cast<size_t>(EVP_EncodeBlock(reinterpret_cast<uint8_t*>(text.data()), reinterpret_cast<const uint8_t*>(bytes.data()),
                                                    static_cast<int>(bytes.size()))));
    return text;
}

// With up to two zero bytes at the end, where the text has padding.
std::string fromBase64(const std::string& text) {
    std::string bytes(text.size() + 3, '\0');
    const int length = EVP_DecodeBlock(reinterpret_cast<uint8_t*>(bytes.data()), reinterpret_cast<const uint8_t*>(text.data()), static_cast<int>(text.size()));
    bytes.resize(static_cast<size_t>(std::max(length, 0)));
    return bytes;
}

} // namespace

std::string BCommonHelper::aesEncrypt(const std::string& text, const std::string& key) {
    if (text.empty()) return text;
    std::string bytes = padded(text, text.size() + 1);
    return eachBlock(bytes, key, aes256_encrypt_ecb) ? toBase64(deflated(bytes)) : std::string();
}

std::string BCommonHelper::aesDecrypt(const std::string& text, const std::string& key) {
    if (text.empty()) return text;
    std::string bytes = inflated(fromBase64(text));
    bytes = padded(bytes, bytes.size());
    if (!eachBlock(bytes, key, aes256_decrypt_ecb)) return {};
    return bytes.substr(0, bytes.find('\0'));
}
