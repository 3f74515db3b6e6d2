#include "engine/host/HttpClient.h"

#include "engine/core/Log.h"
#include "engine/scene/Scheduler.h"
#include "engine/scene/Stage.h"

#include <curl/curl.h>

#include <memory>

namespace engine {

namespace {

constexpr size_t largestBody = 64 << 20;

size_t append(char* data, size_t size, size_t count, void* to) {
    auto& body = *static_cast<std::string*>(to);
    if (body.size() + size * count > largestBody) return 0;
    body.append(data, size * count);
    return size * count;
}

// Anything but 0 ends the transfer.
int isStopped(void* token, curl_off_t, curl_off_t, curl_off_t, curl_off_t) {
    return static_cast<const std::stop_token*>(token)->stop_requested();
}

void fetch(const std::string& url, std::stop_token stop, HttpResponse& response) {
    const std::unique_ptr<CURL, decltype(&curl_easy_cleanup)> request(curl_easy_init(), curl_easy_cleanup);
    char error[CURL_ERROR_SIZE] = "";
    curl_easy_setopt(request.get(), CURLOPT_URL, url.c_str());
    curl_easy_setopt(request.get(), CURLOPT_PROXY, HttpClient::proxyFor(url));
    curl_easy_setopt(request.get(), CURLOPT_PROTOCOLS_STR, "http,https");
    curl_easy_setopt(request.get(), CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
    curl_easy_setopt(request.get(), CURLOPT_FOLLOWLOCATION, 1L);
    curl_easy_setopt(request.get(), CURLOPT_MAXREDIRS, 5L);
    curl_easy_setopt(request.get(), CURLOPT_CONNECTTIMEOUT, 15L);
    curl_easy_setopt(request.get(), CURLOPT_TIMEOUT, 60L);
    curl_easy_setopt(request.get(), CURLOPT_NOSIGNAL, 1L);
    curl_easy_setopt(request.get(), CURLOPT_ERRORBUFFER, error);
    curl_easy_setopt(request.get(), CURLOPT_WRITEFUNCTION, append);
    curl_easy_setopt(request.get(), CURLOPT_WRITEDATA, &response.body);
    curl_easy_setopt(request.get(), CURLOPT_NOPROGRESS, 0L);
    curl_easy_setopt(request.get(), CURLOPT_XFERINFOFUNCTION, isStopped);
    curl_easy_setopt(request.get(), CURLOPT_XFERINFODATA, &stop);

    if (curl_easy_perform(request.get()) == CURLE_OK) {
        curl_easy_getinfo(request.get(), CURLINFO_RESPONSE_CODE, &response.code);
    } else if (!stop.stop_requested()) {
        response.body.clear();
        log("[HttpClient] %s", error);
    }
}

std::string hostOf(const std::string& url) {
    const std::unique_ptr<CURLU, decltype(&curl_url_cleanup)> parts(curl_url(), curl_url_cleanup);
    char* host = nullptr;
    if (curl_url_set(parts.get(), CURLUPART_URL, url.c_str(), 0) != CURLUE_OK || curl_url_get(parts.get(), CURLUPART_HOST, &host, 0) != CURLUE_OK) return {};
    const std::unique_ptr<char, decltype(&curl_free)> owned(host, curl_free);
    return host;
}

} // namespace

const char* HttpClient::proxyFor(const std::string& url) {
    const std::string host = hostOf(url);
    return host == "localhost" || host.starts_with("127.") || host == "[::1]" ? "" : nullptr;
}

HttpClient::HttpClient() { curl_global_init(CURL_GLOBAL_DEFAULT); }

HttpClient::~HttpClient() {
    for (Request& request : requests_) request.worker.request_stop();
    requests_.clear();
    curl_global_cleanup();
}

void HttpClient::get(const std::string& url, const std::string& tag, Handler handler) {
    Request& request = requests_.emplace_back();
    request.handler = std::move(handler);
    Scheduler& mainThread = Stage::get().scheduler();
    request.worker = std::jthread([this, &request, &mainThread, url, tag](std::stop_token stop) {
        HttpResponse response{tag, 0, {}};
        fetch(url, stop, response);
        if (stop.stop_requested()) return;
        mainThread.post([this, &request, response = std::move(response)] { finish(request, response); });
    });
}

void HttpClient::finish(Request& request, const HttpResponse& response) {
    const Handler handler = std::move(request.handler);
    requests_.remove_if([&](const Request& r) { return &r == &request; });
    if (handler) handler(response);
}

} // namespace engine
