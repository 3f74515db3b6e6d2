#pragma once

#include "server-sdk/Object.h"

#include <atomic>
#include <cstdint>
#include <functional>
#include <memory>
#include <mutex>
#include <string>
#include <string_view>
#include <vector>

using CURL = void;

namespace VXN::Utils {

class Request;

// How a transfer ended.
struct PostResult {
    int status = 0; // 200, another HTTP status, or the transfer library's error
    std::string body;
    std::string headers;
    std::string hash; // the answer's integrity header
};

// A file or document to fetch.
struct Fetch {
    std::string url;
    std::vector<std::string> headers;
    std::uint64_t resumeFrom = 0;
    std::uint32_t stallSeconds = 60;
    bool compressed = false;
    bool failOnError = false; // an HTTP error's page is not what was asked for
    std::function<bool(std::string_view)> onData;
    std::function<void(std::uint64_t downloaded, std::uint64_t total)> onProgress;
};

struct FetchResult {
    int error = 0; // the transfer library's
    long status = 0;
    std::string headers;
};

// Speaks HTTP. Transfers block, so they run on worker threads; Stop ends them all.
class HttpClient : public Object {
public:
    static constexpr size_t LargestBody = 64 << 20; // of what is kept in memory

    HttpClient() = default;
    ~HttpClient() override;

    // One at a time: they share a connection, which stays open.
    PostResult Post(Request& request);
    FetchResult Get(const Fetch& fetch) const;

    void Stop() { stopping_ = true; }

private:
    void Prepare(CURL* handle, const std::string& url, std::uint32_t stallSeconds) const;

    CURL* connection_ = nullptr;
    std::mutex posting_;
    std::atomic<bool> stopping_ = false;
};

} // namespace VXN::Utils
