/*
 * Queues metric events in two forms, classic ones with fixed fields and newer ones with free
 * fields, and passes both queues to the SDK's request sender in one go. Classic events leave
 * first, whatever order the two kinds were added in.
 */
#include "Classes/Metrics/VXNMetricsSender.h"

#include "server-sdk/context/Session.h"
#include "server-sdk/requests/RequestSender.h"

void VXNMetricsSender::addMetric(const std::string& type, const std::string& className, const std::string& object, const std::string& modifier,
                                 const std::string& action, int value) {
    if (receiving_) metrics_.push_back({type, className, object, modifier, action, value});
}

void VXNMetricsSender::addMetricV2(const std::map<std::string, BValue>& values) {
    if (receiving_) metricsV2_.push_back(values);
}

void VXNMetricsSender::sendCachedMetrics() {
    // Before init the queues are kept for a later call, but with an SDK that has no session,
    // server or sender they are emptied.
    if (!sdk_) return;
    const VXN::Context::Session* session = sdk_->GetSession();
    VXN::Utils::RequestSender* sender = session && session->GetServer() ? session->GetRequestSender() : nullptr;
    if (!sender) return clearCachedMEtrics();

    for (const sCachedMetric& metric : metrics_)
        sender->LogEvent(metric.type, metric.className, metric.object, metric.modifier, metric.action, metric.value);
    for (const auto& values : metricsV2_) {
        // A field of another type is left out, and the event still goes.
        VXN::Json event = VXN::Json::object();
        for (const auto& [name, value] : values) {
            if (value.checkType(BValue::INT)) event[name] = value.getInt();
            if (value.checkType(BValue::STRING)) event[name] = value.getString();
        }
        sender->LogEvent(event);
    }
    clearCachedMEtrics();
}

void VXNMetricsSender::clearCachedMEtrics() {
    metrics_.clear();
    metricsV2_.clear();
}
