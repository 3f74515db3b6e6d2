#pragma once

#include <cstdint>

namespace VXN::Context {
class DLCFile;
}

namespace VXN::Utils {

// Who hears of a content file's download, on the main thread.
class DownloadListener {
public:
    enum class Error {
        NoSpace = 0, // or the file can't be written
        NoInternetConnection = 1,
        Timeout = 2,
        CannotConnect = 3,
        UnresolvedHost = 4,
        Unknown = 5,
    };

    virtual ~DownloadListener() = default;
    virtual void OnFail(Context::DLCFile* file, Error error) = 0;
    virtual void OnProgress(Context::DLCFile* file, std::int64_t downloaded, std::int64_t total) = 0;
    virtual void OnFinish(Context::DLCFile* file) = 0;
};

// The same by the number that a download got when it started. May be called before that call has returned,
// and, for the platform's downloads, on any thread.
class DownloadListenerI {
public:
    virtual ~DownloadListenerI() = default;
    virtual void OnFail(std::int32_t download, DownloadListener::Error error) = 0;
    virtual void OnProgress(std::int32_t download, std::int64_t downloaded, std::int64_t total) {}
    virtual void OnFinish(std::int32_t download) = 0;
};

} // namespace VXN::Utils
