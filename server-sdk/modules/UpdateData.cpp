#include "server-sdk/modules/UpdateData.h"

#include "server-sdk/ManagerListener.h"
#include "server-sdk/context/Blob.h"
#include "server-sdk/context/SaveFlag.h"
#include "server-sdk/context/Session.h"
#include "server-sdk/context/SessionData.h"
#include "server-sdk/context/Settings.h"
#include "server-sdk/requests/ResponseData.h"

#include <utility>

namespace VXN::Modules {

void UpdateData::OnResponse(Utils::ResponseData* response) {
    for (int i = 0; i < static_cast<int>(response->GetCCRDataSize()); ++i) {
        const Json& update = MemberOf(response->GetCCRData(i), "ud");
        if (!update.is_object()) continue;
        if (const Json& blobs = MemberOf(update, "blobs"); blobs.is_object()) UpdateBlobs(blobs);

        Commands::BaseCommand* command = response->GetCCRCommand(i);
        for (const auto& flag : GetSettings()->GetFlags()) {
            const auto value = update.find(flag->GetName());
            if (value == update.end() || !flag->TestTypeMask(value->type())) continue;
            const bool changed = *value != flag->GetData();
            flag->SetData(*value);
            flag->GetOnDataUpdateDispatcher().Invoke(command, *value, changed);
        }

        const std::string& session = GetSession()->GetSessionData()->GetSessionIdentifier();
        const bool newSession = std::exchange(lastSession_, session) != session;
        GetManagerListener()->OnDataUpdate(command, update, newSession);
        LogInfo("Modules::UpdateData('<green>%s</>', '%s')", ToLogText(update).c_str(), newSession ? "TRUE" : "FALSE");
    }
}

// A blob that the server doesn't name is empty there.
void UpdateData::UpdateBlobs(const Json& contents) const {
    for (const auto& [name, blob] : GetSettings()->GetBlobs()) blob->Parse(MemberOf(contents, name.c_str()), false);
}

} // namespace VXN::Modules
