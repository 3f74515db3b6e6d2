#pragma once

#include <atomic>
#include <cstdint>
#include <string>

namespace VXN::Utils {

// Unpacks zip files as they come from the network.
class ZipArchive {
public:
    enum class Result {
        Ok = 0,
        OpenFailed = 1,
        RemoveFailed = 2, // unpacked, but the zip file is still there
        ExtractFailed = 3,
        BadArchive = 4,
        ReadFailed = 5,
        CreateFailed = 6,
        DiskFull = 7,
    };

    struct Job {
        std::string zip;           // full paths
        std::string folder;        // no other is created
        bool removeZip = false;    // once everything is unpacked
        std::uint64_t maximum = 0; // bytes that may come out; 0 for any number
    };

    // Can be stopped from another thread.
    static Result UnzipFile(const Job& job, const std::atomic<bool>& stopped);
};

} // namespace VXN::Utils
