#include "server-sdk/subscriptions/ImpersonationStatusInstance.h"

namespace VXN::Subscriptions {

void ImpersonationStatusInstance::OnEvent(const Json& event) {
    const std::string type = TextOf(event, "type");
    const std::string id = TextOf(event, "id"), requestId = TextOf(event, "requestId");
    if (type == "init" && !id.empty()) return onStatus_.Invoke(BaseEvent(InitEvent{id}));
    if (type == "reply" && !requestId.empty()) {
        const bool allowed = BoolOf(event, "allowed");
        return onStatus_.Invoke(BaseEvent(ReplyEvent{requestId, allowed ? TextOf(event, "token") : "", allowed}));
    }
    LogInfo("ImpersonationStatusInstance::OnEvent('<yellow>skipped</>', '%s')", ToLogText(event).c_str());
}

} // namespace VXN::Subscriptions
