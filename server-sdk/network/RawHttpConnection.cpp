#include "server-sdk/network/RawHttpConnection.h"

#include "engine/host/HttpClient.h"

#include <curl/curl.h>

#include <array>
#include <memory>

namespace VXN::Utils {

namespace {

// Enough for any frame; the rest waits for the next.
constexpr size_t MaxReceived = 1 << 20;

std::string PartOf(CURLU* address, CURLUPart part) {
    char* text = nullptr;
    if (curl_url_get(address, part, &text, CURLU_DEFAULT_PORT) != CURLUE_OK) return {};
    const std::unique_ptr<char, void (*)(void*)> owned(text, curl_free);
    return text;
}

class Address {
public:
    explicit Address(const std::string& text) : parts_(curl_url(), curl_url_cleanup) {
        curl_url_set(parts_.get(), CURLUPART_URL, text.c_str(), 0);
    }
    std::string Host() const { return PartOf(parts_.get(), CURLUPART_HOST); }
    std::string Port() const { return PartOf(parts_.get(), CURLUPART_PORT); }
    std::string Origin() const { return PartOf(parts_.get(), CURLUPART_SCHEME) + "://" + Host() + ':' + Port(); }

private:
    std::unique_ptr<CURLU, void (*)(CURLU*)> parts_;
};

} // namespace

std::string RawHttpConnection::HostOf(const std::string& address) {
    return Address(address).Host();
}

RawHttpConnection::RawHttpConnection(const Target& target)
    : transfers_(curl_multi_init()), connection_(curl_easy_init()) {
    const Address address(target.address);
    std::string resolved;
    for (const std::string& one : target.hostAddresses) resolved += (resolved.empty() ? "" : ",") + one;
    resolved_ = curl_slist_append(nullptr, (address.Host() + ':' + address.Port() + ':' + resolved).c_str());

    curl_easy_setopt(connection_, CURLOPT_URL, address.Origin().c_str());
    curl_easy_setopt(connection_, CURLOPT_PROXY, engine::HttpClient::proxyFor(address.Origin()));
    if (!resolved.empty()) curl_easy_setopt(connection_, CURLOPT_RESOLVE, resolved_);
    curl_easy_setopt(connection_, CURLOPT_CONNECT_ONLY, 1L);
    curl_easy_setopt(connection_, CURLOPT_FRESH_CONNECT, 1L);
    curl_easy_setopt(connection_, CURLOPT_NOSIGNAL, 1L);
    // The channel begins with a request that later versions don't know.
    curl_easy_setopt(connection_, CURLOPT_HTTP_VERSION, static_cast<long>(CURL_HTTP_VERSION_1_1));
    if (!target.authorities.empty()) curl_easy_setopt(connection_, CURLOPT_CAINFO, target.authorities.c_str());
    if (curl_multi_add_handle(transfers_, connection_) != CURLM_OK) state_ = State::Ended;
}

RawHttpConnection::~RawHttpConnection() {
    curl_multi_remove_handle(transfers_, connection_);
    curl_easy_cleanup(connection_);
    curl_multi_cleanup(transfers_);
    curl_slist_free_all(resolved_);
}

std::string RawHttpConnection::Update() {
    if (state_ == State::Connecting) Connect();
    if (state_ == State::Connected) Send();
    return state_ == State::Connected ? Receive() : std::string();
}

void RawHttpConnection::Connect() {
    int running = 0;
    if (curl_multi_perform(transfers_, &running) != CURLM_OK) state_ = State::Ended;
    while (const CURLMsg* message = curl_multi_info_read(transfers_, &running))
        if (message->msg == CURLMSG_DONE)
            state_ = message->data.result == CURLE_OK ? State::Connected : State::Ended;
}

void RawHttpConnection::Send() {
    while (!unsent_.empty()) {
        size_t sent = 0;
        const CURLcode result = curl_easy_send(connection_, unsent_.data(), unsent_.size(), &sent);
        unsent_.erase(0, sent);
        if (result == CURLE_AGAIN) return;
        if (result != CURLE_OK) state_ = State::Ended;
        if (result != CURLE_OK || !sent) return;
    }
}

std::string RawHttpConnection::Receive() {
    std::string received;
    std::array<char, 16384> block;
    while (received.size() < MaxReceived) {
        size_t size = 0;
        const CURLcode result = curl_easy_recv(connection_, block.data(), block.size(), &size);
        if (result == CURLE_AGAIN) break;
        if (result != CURLE_OK || !size) {
            state_ = State::Ended;
            break;
        }
        received.append(block.data(), size);
    }
    return received;
}

} // namespace VXN::Utils
