#include "server-sdk/network/HttpClient.h"

#include "engine/host/HttpClient.h"
#include "server-sdk/context/Settings.h"
#include "server-sdk/formats/Text.h"
#include "server-sdk/requests/Request.h"

#include <curl/curl.h>

#include <algorithm>

namespace VXN::Utils {

namespace {

// An answer must come to an end: within so many times the time-out of a stalled one.
constexpr long LongestAnswer = 10;

size_t AppendText(char* data, size_t size, size_t count, void* to) {
    auto& text = *static_cast<std::string*>(to);
    if (text.size() + size * count > HttpClient::LargestBody) return 0;
    text.append(data, size * count);
    return size * count;
}

struct Headers {
    explicit Headers(const std::vector<std::string>& lines) {
        for (const std::string& line : lines) list = curl_slist_append(list, line.c_str());
    }
    Headers(const Headers&) = delete;
    Headers& operator=(const Headers&) = delete;
    ~Headers() { curl_slist_free_all(list); }
    curl_slist* list = nullptr;
};

} // namespace

HttpClient::~HttpClient() {
    if (connection_) curl_easy_cleanup(connection_);
}

void HttpClient::Prepare(CURL* handle, const std::string& url, std::uint32_t stallSeconds) const {
    curl_easy_setopt(handle, CURLOPT_NOSIGNAL, 1L);
    curl_easy_setopt(handle, CURLOPT_URL, url.c_str());
    curl_easy_setopt(handle, CURLOPT_PROXY, engine::HttpClient::proxyFor(url));
    curl_easy_setopt(handle, CURLOPT_PROTOCOLS_STR, "http,https");
    curl_easy_setopt(handle, CURLOPT_SSL_VERIFYPEER, 1L);
    curl_easy_setopt(handle, CURLOPT_SSL_VERIFYHOST, 2L);
    const std::string& authorities = GetSettings()->GetCertificateAuthorities();
    if (!authorities.empty()) curl_easy_setopt(handle, CURLOPT_CAINFO, authorities.c_str());
    // However long a transfer takes, it must go on.
    curl_easy_setopt(handle, CURLOPT_LOW_SPEED_LIMIT, 1L);
    curl_easy_setopt(handle, CURLOPT_LOW_SPEED_TIME, static_cast<long>(std::max(stallSeconds, 1u)));
    curl_easy_setopt(handle, CURLOPT_NOPROGRESS, 0L);
}

PostResult HttpClient::Post(Request& request) {
    const std::lock_guard posting(posting_);
    if (!connection_) connection_ = curl_easy_init();

    struct Transfer {
        PostResult result;
        Request& request;
        const std::atomic<bool>& stopping;
    } transfer{{}, request, stopping_};
    PostResult& result = transfer.result;

    const Headers headers({"Accept:", "Content-type:", "Expect:", "CO: " + GetSettings()->GetClientOptions(),
                           "CH: " + request.GetHash(), "Connection: keep-alive"});
    Prepare(connection_, request.GetUrl(), GetSettings()->GetTimeout() / 1000);
    curl_easy_setopt(connection_, CURLOPT_TIMEOUT_MS, LongestAnswer * static_cast<long>(GetSettings()->GetTimeout()));
    curl_easy_setopt(connection_, CURLOPT_HTTPHEADER, headers.list);
    curl_easy_setopt(connection_, CURLOPT_XFERINFODATA, &transfer);
    curl_easy_setopt(connection_, CURLOPT_XFERINFOFUNCTION,
                     +[](void* data, curl_off_t, curl_off_t, curl_off_t, curl_off_t) {
                         const auto& current = *static_cast<Transfer*>(data);
                         const auto received = current.result.body.size() + current.result.headers.size();
                         return current.request.MayContinue(received) && !current.stopping ? 0 : 1;
                     });
    curl_easy_setopt(connection_, CURLOPT_WRITEFUNCTION, AppendText);
    curl_easy_setopt(connection_, CURLOPT_WRITEDATA, &result.body);
    curl_easy_setopt(connection_, CURLOPT_HEADERFUNCTION, AppendText);
    curl_easy_setopt(connection_, CURLOPT_HEADERDATA, &result.headers);
    curl_easy_setopt(connection_, CURLOPT_POST, 1L);
    curl_easy_setopt(connection_, CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(request.GetDataSize()));
    curl_easy_setopt(connection_, CURLOPT_POSTFIELDS, request.GetData().data());

    request.BeginTransfer();
    const CURLcode error = curl_easy_perform(connection_);
    request.EndTransfer();

    long status = 0;
    curl_easy_getinfo(connection_, CURLINFO_RESPONSE_CODE, &status);
    result.status = error == CURLE_OK ? static_cast<int>(status) : static_cast<int>(error);
    // Nothing came, or the sender has waited long enough.
    if (error == CURLE_GOT_NOTHING || error == CURLE_ABORTED_BY_CALLBACK) result.status = CURLE_OPERATION_TIMEDOUT;
    FindHash(result.headers, result.hash);
    return std::move(result);
}

FetchResult HttpClient::Get(const Fetch& fetch) const {
    const std::unique_ptr<CURL, void (*)(CURL*)> handle(curl_easy_init(), curl_easy_cleanup);
    FetchResult result;
    if (!handle) return {CURLE_OUT_OF_MEMORY, 0, {}};

    struct Transfer {
        const Fetch& fetch;
        const std::atomic<bool>& stopping;
    } transfer{fetch, stopping_};

    const Headers headers(fetch.headers);
    Prepare(handle.get(), fetch.url, fetch.stallSeconds);
    curl_easy_setopt(handle.get(), CURLOPT_HTTPHEADER, headers.list);
    curl_easy_setopt(handle.get(), CURLOPT_RESUME_FROM_LARGE, static_cast<curl_off_t>(fetch.resumeFrom));
    curl_easy_setopt(handle.get(), CURLOPT_FAILONERROR, fetch.failOnError ? 1L : 0L);
    if (fetch.compressed) curl_easy_setopt(handle.get(), CURLOPT_ACCEPT_ENCODING, "");
    curl_easy_setopt(handle.get(), CURLOPT_XFERINFODATA, &transfer);
    curl_easy_setopt(handle.get(), CURLOPT_XFERINFOFUNCTION,
                     +[](void* data, curl_off_t total, curl_off_t downloaded, curl_off_t, curl_off_t) {
                         const auto& current = *static_cast<Transfer*>(data);
                         if (current.fetch.onProgress && total > 0)
                             current.fetch.onProgress(static_cast<std::uint64_t>(downloaded),
                                                      static_cast<std::uint64_t>(total));
                         return current.stopping ? 1 : 0;
                     });
    curl_easy_setopt(handle.get(), CURLOPT_WRITEDATA, &transfer);
    curl_easy_setopt(handle.get(), CURLOPT_WRITEFUNCTION, +[](char* data, size_t size, size_t count, void* user) {
        const auto& current = *static_cast<Transfer*>(user);
        return current.fetch.onData({data, size * count}) ? size * count : size_t(0);
    });
    curl_easy_setopt(handle.get(), CURLOPT_HEADERFUNCTION, AppendText);
    curl_easy_setopt(handle.get(), CURLOPT_HEADERDATA, &result.headers);

    result.error = curl_easy_perform(handle.get());
    curl_easy_getinfo(handle.get(), CURLINFO_RESPONSE_CODE, &result.status);
    return result;
}

} // namespace VXN::Utils
