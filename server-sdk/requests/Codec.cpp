#include "server-sdk/requests/Codec.h"

#include "server-sdk/context/Settings.h"

#include <zlib.h>

namespace VXN::Utils {

namespace {

using Convert = int (*)(Bytef*, uLongf*, const Bytef*, uLong);

int Run(Convert convert, std::string_view bytes, std::string& output) {
    std::string result(Codec::Capacity, '\0');
    uLongf size = result.size();
    const int error = convert(reinterpret_cast<Bytef*>(result.data()), &size,
                              reinterpret_cast<const Bytef*>(bytes.data()), bytes.size());
    if (error != Z_OK) return error;
    result.resize(size);
    result.shrink_to_fit();
    output = std::move(result);
    return Z_OK;
}

} // namespace

int Compress(std::string_view bytes, std::string& output) {
    return Run(compress, bytes, output);
}

int Uncompress(std::string_view bytes, std::string& output) {
    return Run(uncompress, bytes, output);
}

std::optional<std::string> Codec::Encode(const Json& value) const {
    std::string bytes = Write(value);
    if (GetSettings()->IsCompressionEnabled() && Compress(bytes, bytes) != Z_OK) return {};
    return bytes;
}

Json Codec::Decode(std::string_view bytes, int& error) const {
    if (!GetSettings()->IsCompressionEnabled()) return Read(bytes);
    std::string plain;
    error = Uncompress(bytes, plain);
    return error == Z_OK ? Read(plain) : Json::object();
}

std::string JsonCodec::Write(const Json& value) const {
    return ToText(value);
}

Json JsonCodec::Read(std::string_view bytes) const {
    return FromText(bytes);
}

std::string MessagePackCodec::Write(const Json& value) const {
    std::string bytes;
    Json::to_msgpack(value, bytes);
    return bytes;
}

Json MessagePackCodec::Read(std::string_view bytes) const {
    return FromMessagePack(bytes);
}

} // namespace VXN::Utils
