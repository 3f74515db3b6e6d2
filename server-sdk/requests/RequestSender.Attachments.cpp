#include "server-sdk/context/Blob.h"
#include "server-sdk/context/Settings.h"
#include "server-sdk/device/Utils.h"
#include "server-sdk/device/UtilsHelper.h"
#include "server-sdk/formats/Text.h"
#include "server-sdk/requests/RequestData.h"
#include "server-sdk/requests/RequestSender.h"

#include <algorithm>
#include <iterator>

// What rides along with the commands: events, the player's data, where the player came from, and past failures.
namespace VXN::Utils {

namespace {

constexpr const char* FailuresKey = "vxne";
constexpr const char* AttributionKey = "adjust";

// The text must leave room for the commands in a compressed request.
constexpr size_t MaxEventsText = 512 * 1024;

} // namespace

void RequestSender::PushEvent(const std::string& first, const std::string& second, const std::string& third,
                              const std::string& fourth, const std::string& fifth, std::int32_t value) {
    AddEvent({first, second, third, fourth, fifth, value});
}

void RequestSender::LogEvent(const std::string& first, const std::string& second, const std::string& third,
                             const std::string& fourth, const std::string& fifth, std::int32_t value) {
    PushEvent(first, second, third, fourth, fifth, value);
}

void RequestSender::LogEvent(const Json& event) {
    if (GetSettings()->GetEventsVersion() < 2)
        return LogError("RequestSender::LogEvent('<red>You cannot send V2 events. Set "
                        "manager.GetSettings().SetEventsVersion(2) and read documentation.</>')");
    AddEvent(Json::array({event}));
}

void RequestSender::AddEvent(const Json& event) {
    const std::uint64_t now = GetUtils()->GetHelper()->GetCurrentTimeStampInMillis(false);
    Json record = Json::array({now, GetSettings()->GetGameVersion()});
    record.insert(record.end(), event.begin(), event.end());
    LogInfo("RequestSender::LogEvent('<green>%s</>')", ToLogText(record).c_str());
    events_.Add(std::to_string(now), ToText(record));
}

void RequestSender::UpdatePlayerData(const std::string& key, const std::string& value) {
    playerData_.Add(key, value);
}

void RequestSender::AppendEvents(RequestData& data) {
    const Json records = events_.Get();
    Json texts = Json::array();
    for (const Json& record : records) {
        const std::string key = TextOf(record, "key"), value = TextOf(record, "val");
        texts.push_back(value.starts_with('[') ? value : key + ',' + value);
    }
    // As many of the oldest as fit; the others follow.
    while (!texts.empty() && !(eventsBlob_->Update(ToText(texts)) && eventsBlob_->GetBuffer().size() <= MaxEventsText))
        texts.erase(texts.begin() + static_cast<std::ptrdiff_t>(texts.size() / 2), texts.end());

    // One that doesn't even fit alone is dropped.
    eventsSent_ = std::max(texts.size(), std::min<size_t>(records.size(), 1));
    if (texts.empty()) return;
    LogInfo("RequestSender::SendEvents('<green>%d</>')", static_cast<int>(eventsSent_));
    data.GetData()["data"]["evnt"] = eventsBlob_->GetBuffer();
}

void RequestSender::AppendData(RequestData& data) {
    const Json records = playerData_.Get();
    playerDataSent_ = records.size();
    if (records.empty()) return;
    Json update = Json::object();
    for (const Json& record : records) update[TextOf(record, "key")] = TextOf(record, "val");
    LogInfo("RequestSender::UpdatePlayerData('<green>%s</>')", ToLogText(update).c_str());
    data.GetData()["data"]["upd"] = std::move(update);
}

void RequestSender::AppendAdjustData(RequestData& data) {
    const std::string current = GetUtils()->GetAdjustAttribution(), stored = GetUtils()->LoadCache(AttributionKey);
    if (!current.empty() && current != stored) {
        adjustData_.Add("data", current);
        GetUtils()->SaveCache(AttributionKey, current);
    }
    adjustDataSent_ = adjustData_.Get().size();
    if (!adjustDataSent_) return;

    constexpr const char* names[] = {"trackerToken", nullptr,      "network", "campaign", "adgroup", "creative",
                                     "clickLabel",   "adid",       nullptr,   nullptr,    nullptr};
    const auto fields = split(current.empty() ? stored : current, ",");
    if (fields.size() != std::size(names)) return;
    Json attribution = Json::object();
    for (size_t i = 0; i < fields.size(); ++i)
        if (names[i] && !fields[i].empty()) attribution[names[i]] = fields[i];
    data.GetData()["data"]["adjust"] = std::move(attribution);
}

void RequestSender::RememberFailure(Context::Error::Code code, const std::string& message) const {
    Json failures = FromText(GetUtils()->LoadCache(FailuresKey));
    if (!failures.is_array()) failures = Json::array();
    if (failures.size() > MaxVXNErrors) failures.erase(size_t(0));
    failures.push_back({{"error", message},
                        {"code", static_cast<int>(code)},
                        {"ts", GetUtils()->GetHelper()->GetCurrentTimeStampInMillis(false)}});
    GetUtils()->SaveCache(FailuresKey, ToText(failures));
}

Json RequestSender::GetDiagnosticsData() const {
    Json data = {{"avgrd", averageDuration_}};
    const std::string stored = GetUtils()->LoadCache(FailuresKey);
    if (stored.empty()) return data;
    const Json failures = FromText(stored);
    if (failures.is_array())
        data["errors"] = failures;
    else
        LogWarning("RequestSender::Send VXN errors is not array. Not attaching errors.");
    return data;
}

} // namespace VXN::Utils
