#include "server-sdk/modules/Warning.h"

#include "server-sdk/requests/ResponseData.h"

namespace VXN::Modules {

void Warning::OnResponse(Utils::ResponseData* response) {
    const Json& entries = MemberOf(response->GetData(), "warn");
    if (!entries.is_array()) return;
    for (const Json& entry : entries) {
        Context::Warning warning(this, entry);
        LogWarning("Modules::Warning('<red>%s</>')", warning.GetMsg().c_str());
        onWarning_.Invoke(&warning);
    }
}

} // namespace VXN::Modules
