#include "server-sdk/formats/ZipArchive.h"

#include "server-sdk/formats/Text.h"

#include <unistd.h>
#include <zlib.h>

#include <algorithm>
#include <array>
#include <cstdio>
#include <limits>
#include <memory>
#include <optional>
#include <string_view>

namespace VXN::Utils {

using Result = ZipArchive::Result;

namespace {

using File = std::unique_ptr<std::FILE, int (*)(std::FILE*)>;

constexpr size_t BlockSize = 16384;
constexpr std::uint32_t SizesMark = 0x08074B50; // of the record behind an entry

// The beginning of a record; zeros beyond the end of the file.
class Record {
public:
    bool Read(std::FILE* file) {
        bytes_.fill(0);
        return std::fread(bytes_.data(), 1, bytes_.size(), file) > 0;
    }

    std::uint32_t Short(size_t offset) const { return bytes_[offset] | std::uint32_t(bytes_[offset + 1]) << 8; }
    std::uint32_t Long(size_t offset) const { return Short(offset) | Short(offset + 2) << 16; }
    // The name that begins at the offset; cut where it is too long for any file.
    std::string Text(size_t offset, size_t length) const {
        const auto* begin = reinterpret_cast<const char*>(bytes_.data()) + offset;
        return {begin, std::min(length, bytes_.size() - offset)};
    }

private:
    std::array<unsigned char, 1025> bytes_;
};

// Goes from record to record. Every step leads forward, whatever the records say.
class Unpacking {
public:
    Unpacking(const ZipArchive::Job& job, const std::atomic<bool>& stopped, std::FILE* zip, std::uint64_t size)
        : folder_(job.folder), stopped_(stopped), zip_(zip), size_(size),
          left_(job.maximum ? job.maximum : std::numeric_limits<std::uint64_t>::max()) {}

    // Ok at the end of the records, also when there were none.
    Result Run() {
        Result result = Result::Ok;
        while (result == Result::Ok && position_ < size_ && !atEnd_) result = Next();
        return result;
    }
    bool HasEntries() const { return hasEntries_; }

private:
    Result Next() {
        Record record;
        if (!Seek() || !record.Read(zip_)) return Result::ReadFailed;
        switch (record.Long(0)) {
        case 0x04034B50: return Extract(record);
        case SizesMark:
            position_ += 16;
            return Result::Ok;
        case 0x02014B50: // the directory
            position_ += 46 + record.Short(28) + record.Short(30) + record.Short(32);
            return Result::Ok;
        case 0x06054B50:
            atEnd_ = true;
            return Result::Ok;
        default: return Result::BadArchive;
        }
    }

    Result Extract(const Record& header) {
        const std::string name = header.Text(30, header.Short(26));
        if (!IsInnerPath(name)) return Result::BadArchive;
        position_ += 30 + header.Short(26) + header.Short(28);

        const std::string path = folder_ + '/' + name;
        unlink(path.c_str()); // whoever reads the file that it replaces goes on with that
        File out(std::fopen(path.c_str(), "wb"), std::fclose);
        if (!out) return Result::CreateFailed;
        Result result = Seek() ? Unpack(header, out.get()) : Result::ReadFailed;
        if (std::fclose(out.release()) != 0 && result == Result::Ok) result = Result::DiskFull;
        // Half a file only takes space that another attempt needs.
        if (result != Result::Ok) std::remove(path.c_str());
        hasEntries_ = true;
        return result;
    }

    Result Unpack(const Record& header, std::FILE* out) {
        constexpr std::uint32_t Encrypted = 1, Stored = 0, Deflated = 8;
        const std::uint32_t method = header.Short(8);
        if (header.Short(6) & Encrypted || (method != Stored && method != Deflated)) return Result::ExtractFailed;
        checksum_ = 0;
        const Result result = method == Stored ? Copy(header.Long(18), out) : Inflate(out);
        return result == Result::Ok && checksum_ != PromisedChecksum(header) ? Result::ExtractFailed : result;
    }

    // It stands in the header, or behind the entry where that was written as a stream.
    std::optional<std::uint32_t> PromisedChecksum(const Record& header) {
        constexpr std::uint32_t SizesFollow = 8;
        if (!(header.Short(6) & SizesFollow)) return header.Long(14);
        Record sizes;
        if (!Seek() || !sizes.Read(zip_) || sizes.Long(0) != SizesMark) return std::nullopt;
        return sizes.Long(4);
    }

    Result Copy(std::uint32_t size, std::FILE* out) {
        std::array<char, BlockSize> block;
        while (size > 0) {
            const size_t read = std::fread(block.data(), 1, std::min<size_t>(size, block.size()), zip_);
            if (!read) return Result::ExtractFailed;
            if (const Result result = Write({block.data(), read}, out); result != Result::Ok) return result;
            position_ += read;
            size -= static_cast<std::uint32_t>(read);
        }
        return Result::Ok;
    }

    Result Inflate(std::FILE* out) {
        z_stream stream = {};
        if (inflateInit2(&stream, -MAX_WBITS) != Z_OK) return Result::ExtractFailed;
        const std::unique_ptr<z_stream, int (*)(z_stream*)> ending(&stream, inflateEnd);

        std::array<unsigned char, BlockSize> input, output;
        bool hasMore = false; // than fitted into the output
        for (int state = Z_OK; state != Z_STREAM_END;) {
            if (!stream.avail_in && !hasMore) {
                stream.avail_in = static_cast<uInt>(std::fread(input.data(), 1, input.size(), zip_));
                stream.next_in = input.data();
                position_ += stream.avail_in;
                if (!stream.avail_in) return Result::ExtractFailed;
            }
            stream.next_out = output.data();
            stream.avail_out = static_cast<uInt>(output.size());
            state = inflate(&stream, Z_NO_FLUSH);
            if (state != Z_OK && state != Z_STREAM_END && state != Z_BUF_ERROR) return Result::ExtractFailed;
            hasMore = !stream.avail_out;
            const std::string_view made(reinterpret_cast<char*>(output.data()), output.size() - stream.avail_out);
            if (const Result result = Write(made, out); result != Result::Ok) return result;
        }
        position_ -= stream.avail_in; // belongs to the next record
        return Result::Ok;
    }

    Result Write(std::string_view bytes, std::FILE* out) {
        if (bytes.size() > left_ || stopped_) return Result::ExtractFailed;
        left_ -= bytes.size();
        checksum_ = crc32(checksum_, reinterpret_cast<const Bytef*>(bytes.data()), static_cast<uInt>(bytes.size()));
        return std::fwrite(bytes.data(), 1, bytes.size(), out) == bytes.size() ? Result::Ok : Result::DiskFull;
    }

    bool Seek() { return fseeko(zip_, static_cast<off_t>(position_), SEEK_SET) == 0; }

    const std::string& folder_;
    const std::atomic<bool>& stopped_;
    std::FILE* zip_;
    std::uint64_t size_, position_ = 0;
    std::uint64_t left_; // what may still come out
    uLong checksum_ = 0; // of the entry so far
    bool hasEntries_ = false, atEnd_ = false;
};

} // namespace

Result ZipArchive::UnzipFile(const Job& job, const std::atomic<bool>& stopped) {
    File zip(std::fopen(job.zip.c_str(), "rb"), std::fclose);
    if (!zip || fseeko(zip.get(), 0, SEEK_END) != 0) return Result::OpenFailed;
    const off_t size = ftello(zip.get());
    if (size < 0) return Result::OpenFailed;

    Unpacking unpacking(job, stopped, zip.get(), static_cast<std::uint64_t>(size));
    if (const Result result = unpacking.Run(); result != Result::Ok) return result;
    zip.reset();
    if (job.removeZip && std::remove(job.zip.c_str()) != 0) return Result::RemoveFailed;
    return unpacking.HasEntries() ? Result::Ok : Result::BadArchive;
}

} // namespace VXN::Utils
