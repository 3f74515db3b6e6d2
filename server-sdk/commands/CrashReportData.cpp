#include "server-sdk/commands/CrashReportData.h"

#include "server-sdk/context/Blob.h"

namespace VXN::Commands {

CrashReportData::CrashReportData(const Object* parent, const std::string& message, const std::string& domain, int code)
    : Object(parent), report_{{"message", message}, {"domain", domain}, {"code", code}, {"fatal", false}} {}

CrashReportData::~CrashReportData() = default;

void CrashReportData::SetText(const char* key, const std::string& text) {
    report_.erase(key);
    if (!text.empty()) report_[key] = text;
}

Context::Blob* CrashReportData::AddBlob(const char* name, bool compressed, bool cached) {
    return blobs_.emplace_back(std::make_unique<Context::Blob>(this, name, compressed, cached)).get();
}

Json CrashReportData::Build() const {
    Json report = report_;
    if (blobs_.empty()) return report;
    report["data"] = Json::object();
    for (const auto& blob : blobs_)
        if (!blob->GetBuffer().empty()) report["data"][blob->GetName()] = blob->GetBuffer();
    return report;
}

} // namespace VXN::Commands
