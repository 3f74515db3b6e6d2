#include "server-sdk/modules/DLC.h"

#include "server-sdk/commands/OpenSession.h"
#include "server-sdk/requests/ResponseData.h"

#include <utility>

namespace VXN::Modules {

void DLC::OnResponse(Utils::ResponseData* response) {
    Context::DLC* list = GetDLC();
    const Json& offered = MemberOf(response->GetData(), "dlc");
    const std::string identifier = TextOf(offered, "cid");
    if (!identifier.empty() && identifier != list->GetContentIdentifier() && list->ParseDLC(offered, false)) {
        announced_ = identifier;
        return;
    }

    // Opening a session is when the server compares the lists.
    if (response->GetCCRDataSize() == 1 && dynamic_cast<Commands::OpenSession*>(response->GetCCRCommand(0)))
        return onUpToDate_.Invoke(list);

    const std::string current = TextOf(response->GetData(), "cid");
    if (!current.empty() && std::exchange(announced_, current) != current) onUpdateAvailable_.Invoke(list);
}

} // namespace VXN::Modules
