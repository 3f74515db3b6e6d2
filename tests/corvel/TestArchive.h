#pragma once

#include "corvel/files/ZipCipher.h"

#include <minizip/zip.h>

#include <string>

// Writes a zip file; names that end in "/" become folders.
class TestArchive {
public:
    explicit TestArchive(const std::string& path, std::string password = {}) : zip_(zipOpen64(path.c_str(), APPEND_STATUS_CREATE)), password_(std::move(password)) {}
    TestArchive(const TestArchive&) = delete;
    TestArchive& operator=(const TestArchive&) = delete;
    ~TestArchive() { zipClose(zip_, nullptr); }

    TestArchive& add(const std::string& name, const std::string& content = {}, bool packed = true) {
        const zip_fileinfo info{};
        const auto* bytes = reinterpret_cast<const Bytef*>(content.data());
        const uLong checksum = crc32(0, bytes, static_cast<uInt>(content.size()));
        std::string body = packed ? deflated(content) : content;
        const bool isProtected = !password_.empty() && !name.ends_with('/');
        if (isProtected) encipher(body, checksum);
        zipOpenNewFileInZip4(zip_, name.c_str(), &info, nullptr, 0, nullptr, 0, nullptr, packed ? Z_DEFLATED : 0, 6, 1, -MAX_WBITS, DEF_MEM_LEVEL,
                             Z_DEFAULT_STRATEGY, nullptr, 0, 20, isProtected);
        zipWriteInFileInZip(zip_, body.data(), static_cast<unsigned>(body.size()));
        zipCloseFileInZipRaw(zip_, content.size(), checksum);
        return *this;
    }

    // Without a zip around it, as it stands in one.
    static std::string deflated(const std::string& content) {
        z_stream stream{};
        deflateInit2(&stream, 6, Z_DEFLATED, -MAX_WBITS, DEF_MEM_LEVEL, Z_DEFAULT_STRATEGY);
        std::string packed(deflateBound(&stream, content.size()), '\0');
        stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(content.data()));
        stream.avail_in = static_cast<uInt>(content.size());
        stream.next_out = reinterpret_cast<Bytef*>(packed.data());
        stream.avail_out = static_cast<uInt>(packed.size());
        deflate(&stream, Z_FINISH);
        packed.resize(stream.total_out);
        deflateEnd(&stream);
        return packed;
    }

private:
    void encipher(std::string& body, uLong checksum) const {
        body.insert(0, 12, static_cast<char>(checksum >> 24));
        ZipCipher cipher(password_);
        for (char& byte : body) {
            const auto plain = static_cast<uint8_t>(byte);
            byte = static_cast<char>(plain ^ cipher.pad());
            cipher.moveOn(plain);
        }
    }

    zipFile zip_;
    std::string password_;
};
