#include "server-sdk/commands/ReportLogs.h"

#include "server-sdk/Manager.h"
#include "server-sdk/context/Blob.h"
#include "server-sdk/context/Settings.h"
#include "server-sdk/device/Utils.h"
#include "server-sdk/device/UtilsHelper.h"
#include "server-sdk/requests/RequestSender.h"

namespace VXN::Commands {

ReportLogs::ReportLogs(Object* parent) : BaseCommand(parent, "report-logs", false) {}
ReportLogs::~ReportLogs() = default;

Context::Blob* ReportLogs::CreateBlob(const char* name, bool compressed, bool cached) {
    return blobs_.emplace_back(std::make_unique<Context::Blob>(this, name, compressed, cached)).get();
}

const Json& ReportLogs::BuildData() {
    data_ = Json::object();
    for (const auto& blob : blobs_) data_[blob->GetName()] = blob->GetBuffer();
    blobs_.clear();
    return data_;
}

bool ReportLogs::Send(const Json& data, void* userData, bool force) {
    if (!GetSettings()->ShouldCollectVXNDiagnostics()) {
        LogInfo("ReportLogs::Send VXN diagnostics is not attached. Perform Send.");
        return BaseCommand::Send(data, userData, force);
    }
    const auto send = [=, this](Utils::InternetConnectionState state, Utils::InternetConnectionSpeed speed) {
        Json diagnostics = Diagnostics();
        diagnostics["inet"] = {{"state", static_cast<int>(state)}, {"speed", static_cast<int>(speed)}};
        LogInfo("ReportLogs::Send VXN diagnostics data: %s", ToLogText(diagnostics).c_str());
        CreateBlob("vxn", true, false)->Update(ToText(diagnostics));
        BaseCommand::Send(data, userData, force);
    };
    GetUtils()->GetHelper()->CheckInternetConnectionWithPinger(send, 5000, 300, 800);
    return false;
}

Json ReportLogs::Diagnostics() const {
    Json diagnostics = {
        {"cv", Manager::Version},
        {"utils", GetUtils()->GetDiagnosticsData()},
        {"sets", GetSettings()->GetDiagnosticsData()},
        {"sess", GetSession()->GetDiagnosticsData()},
    };
    if (const auto* sender = GetSession()->GetRequestSender()) diagnostics["reqSender"] = sender->GetDiagnosticsData();
    return diagnostics;
}

} // namespace VXN::Commands
