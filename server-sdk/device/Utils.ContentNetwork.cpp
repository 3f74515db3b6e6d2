/*
 * Fetches JSON documents from content networks and caches them for as long as their headers allow.
 * GetCDNData hashes the full address into an id and answers from the cache if it can; otherwise a
 * worker thread fetches the body, and HandleCDNResponse parses, stores and delivers it on the main
 * thread. Each network has an index of records plus one cache entry per body. The index in
 * cdnIndex_ has no lock, so GetCDNData must be called on the main thread as well.
 */
#include "server-sdk/Manager.h"
#include "server-sdk/context/Settings.h"
#include "server-sdk/device/Utils.h"
#include "server-sdk/device/UtilsHelper.h"
#include "server-sdk/formats/Text.h"
#include "server-sdk/network/HttpClient.h"

#include <algorithm>
#include <charconv>

// Documents from the content networks. A record {"id", "s"} says until which second of the server's time
// the document of an address stays fresh; the oldest come first.
namespace VXN::Utils {

namespace {

std::string IndexKey(const std::string& cdn) {
    return "VXN::CDNCACHE::" + cdn;
}

// For the network "news" the index lies under "VXN::CDNCACHE::news" and the body of id "ab" under
// "VXN::CDNCACHE::news::ab".
std::string BodyKey(const std::string& cdn, const std::string& id) {
    return IndexKey(cdn) + "::" + id;
}

// Parameters {"a": "x", "b": "y"} turn "host/doc" into "host/doc?a=x&b=y", and "host/doc?v=1" into
// "host/doc?v=1&a=x&b=y". The cache id is the hash of this result, so a change in the parameters
// leads to another cache entry.
std::string AddressOf(std::string url, const Json& parameters) {
    char separator = url.find('?') == std::string::npos ? '?' : '&';
    for (const auto& [key, value] : parameters.items()) {
        url += separator + uriEncodeComponent(key) + '=' + uriEncodeComponent(TextOf(parameters, key.c_str()));
        separator = '&';
    }
    return url;
}

// "public, max-age=300" gives 300. A missing, non-numeric or overflowing number leaves 0, and
// HandleCDNResponse then stores nothing.
std::uint64_t MaxAgeOf(const std::string& headers) {
    const std::string control = FindHeaderValue(headers, "Cache-Control");
    constexpr std::string_view name = "max-age=";
    const size_t found = control.find(name);
    std::uint64_t seconds = 0;
    if (found != std::string::npos)
        std::from_chars(control.data() + found + name.size(), control.data() + control.size(), seconds);
    return seconds;
}

// A record with "s" of 1300 is fresh at second 1299 and stale at 1300.
bool IsFresh(const Json& record, std::uint64_t now) {
    return MemberOf(record, "id").is_string() && NumberOf<std::uint64_t>(record, "s") > now;
}

} // namespace

void Utils::GetCDNData(const std::string& cdn, const Json& parameters, CDNCallback callback) {
    GetCDNData(cdn, parameters, false, std::move(callback));
}

void Utils::GetCDNData(const std::string& cdn, const Json& parameters, bool forceFresh, CDNCallback callback) {
    const std::string url = AddressOf(GetSettings()->GetCDN(cdn), parameters);
    const std::string id = GetDataHash(url);
    LogInfo("Utils::GetCDNData request url: '%s'", url.c_str());
    LogInfo("Utils::GetCDNData JSON check records: '%s'", ToText(CDNIndex(cdn)).c_str());
    // Forcing skips only the reading: the new answer is still stored and replaces the old record.
    // A cached answer reaches the callback before GetCDNData returns.
    if (!forceFresh) {
        const Json cached = CachedCDNData(cdn, id);
        if (!cached.is_null()) return callback(nullptr, cached);
    }

    threads_.Start([this, url, cdn, id, callback = std::move(callback)] {
        std::string body;
        Fetch fetch;
        fetch.url = url;
        fetch.stallSeconds = GetSettings()->GetTimeout() / 1000;
        fetch.compressed = true;
        fetch.onData = [&body](std::string_view data) {
            body += data;
            return body.size() <= HttpClient::LargestBody;
        };
        const FetchResult result = client_->Get(fetch);
        // The status is looked at first, so a transfer that got no answer is also an "HTTP error";
        // the other text is left for a 200 that broke off. Both are literals, so the pointer stays
        // valid until the main thread uses it.
        const char* error = result.status != 200 ? "HTTP error" : result.error ? "Curl returned error" : nullptr;
        RunOnMainThread([=, this, headers = result.headers](Object*) {
            if (error)
                callback(error, Json::object());
            else
                HandleCDNResponse(callback, headers, body, cdn, id);
        });
    });
}

// The stored index is read while the one in memory is still null; after that the copy in memory
// leads. Anything without an array "r" is replaced by an empty index, so callers can always loop
// and append.
Json& Utils::CDNIndex(const std::string& cdn) {
    Json& index = cdnIndex_[cdn];
    if (index.is_null()) index = FromText(LoadCache(IndexKey(cdn)));
    if (!MemberOf(index, "r").is_array()) index = {{"r", Json::array()}};
    return index["r"];
}

// Null means a miss. A body that doesn't parse is removed, but its record stays in the index until
// CleanupCDN drops it.
Json Utils::CachedCDNData(const std::string& cdn, const std::string& id) {
    const std::uint64_t now = helper_->GetCurrentServerTimeStampInMillis() / 1000;
    for (const Json& record : CDNIndex(cdn)) {
        if (!IsFresh(record, now) || TextOf(record, "id") != id) continue;
        const std::string key = BodyKey(cdn, id), text = LoadCache(key);
        Json data = FromText(text);
        if (!data.is_discarded() && !data.is_null()) {
            LogInfo("Utils::GetCDNData JSON return cached: '%s'", key.c_str());
            return data;
        }
        if (!text.empty()) LogWarning("Utils::GetCDNData('<red>json parse error</>', '%s', '%s')", key.c_str(), text.c_str());
        RemoveCache(key);
    }
    return nullptr;
}

// Makes room for one more record.
void Utils::CleanupCDN(const std::string& cdn, const std::string& replacedId) {
    const std::uint64_t now = helper_->GetCurrentServerTimeStampInMillis() / 1000;
    const std::uint64_t limit = GetSettings()->GetCDNCacheLimit(cdn);
    Json& records = CDNIndex(cdn);
    // With a limit of 10 and 10 records, 11 - 10 = 1 has to go. The comparison before the
    // subtraction keeps the unsigned result from wrapping.
    std::uint64_t surplus = records.size() + 1 > limit ? records.size() + 1 - limit : 0;

    Json kept = Json::array();
    for (const Json& record : records) {
        const std::string id = TextOf(record, "id");
        // The surplus is taken from the front, where the oldest records are, even if they are
        // still fresh. Stale records and the one about to be replaced go too, along with their
        // bodies.
        const bool stays = !surplus && IsFresh(record, now) && id != replacedId;
        if (surplus) --surplus;
        if (stays)
            kept.push_back(record);
        else
            RemoveCache(BodyKey(cdn, id));
    }
    records = std::move(kept);
}

void Utils::HandleCDNResponse(const CDNCallback& callback, const std::string& headers, const std::string& body,
                              const std::string& cdn, const std::string& id) {
    const Json data = FromText(body);
    // Bad data returns before the cleanup, so it doesn't push out cached documents. The error text
    // lives only as long as the callback runs.
    if (data.is_discarded() || data.is_null())
        return callback(("Received invalid data: " + body).c_str(), Json::object());

    CleanupCDN(cdn, id);
    if (const std::uint64_t maxAge = MaxAgeOf(headers)) {
        // Appending keeps the oldest records in front, as CleanupCDN needs. A max-age of 300
        // received at second 1000 is stored as 1300.
        CDNIndex(cdn).push_back({{"id", id}, {"s", maxAge + helper_->GetCurrentServerTimeStampInMillis() / 1000}});
        // The body goes in before the index, so the stored index doesn't name this body before it
        // has been saved.
        SaveCache(BodyKey(cdn, id), body);
        SaveCache(IndexKey(cdn), ToText(cdnIndex_[cdn]));
    }
    callback(nullptr, data);
}

} // namespace VXN::Utils
