#include "tools/game-server/ZipWriter.h"

#include <zlib.h>

namespace gameserver {

namespace {

void put(std::string& out, int bytes, size_t value) {
    for (; bytes > 0; --bytes, value >>= 8) out += static_cast<char>(value & 255);
}

std::string deflated(std::string_view content) {
    z_stream stream{};
    deflateInit2(&stream, Z_DEFAULT_COMPRESSION, Z_DEFLATED, -MAX_WBITS, 8, Z_DEFAULT_STRATEGY);
    std::string result(deflateBound(&stream, content.size()), '\0');
    stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(content.data()));
    stream.avail_in = static_cast<uInt>(content.size());
    stream.next_out = reinterpret_cast<Bytef*>(result.data());
    stream.avail_out = static_cast<uInt>(result.size());
    deflate(&stream, Z_FINISH);
    result.resize(stream.total_out);
    deflateEnd(&stream);
    return result;
}

} // namespace

void ZipWriter::add(std::string_view name, std::string_view content) {
    const std::string packed = deflated(content);
    const bool smaller = packed.size() < content.size();
    const std::string_view data = smaller ? packed : content;

    // What the entry's own header and its line in the directory have in common.
    std::string common;
    put(common, 2, 20);              // version needed
    put(common, 2, 1 << 11);         // names are UTF-8
    put(common, 2, smaller ? 8 : 0); // deflated or stored
    put(common, 4, 0x00210000);      // the first day of 1980
    put(common, 4, crc32(0, reinterpret_cast<const Bytef*>(content.data()), static_cast<uInt>(content.size())));
    put(common, 4, data.size());
    put(common, 4, content.size());
    put(common, 2, name.size());
    put(common, 2, 0); // extra field

    directory_.append("PK\1\2");
    put(directory_, 2, 20); // version made by
    directory_.append(common);
    put(directory_, 2 + 2 + 2 + 4, 0); // comment, disk, attributes
    put(directory_, 4, entries_.size());
    directory_.append(name);

    entries_.append("PK\3\4").append(common).append(name).append(data);
    ++count_;
}

std::string ZipWriter::finish() {
    std::string result = entries_ + directory_;
    result.append("PK\5\6");
    put(result, 4, 0); // disks
    put(result, 2, count_);
    put(result, 2, count_);
    put(result, 4, directory_.size());
    put(result, 4, entries_.size());
    put(result, 2, 0); // comment
    return result;
}

} // namespace gameserver
