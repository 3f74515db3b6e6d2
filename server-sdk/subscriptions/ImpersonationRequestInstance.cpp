#include "server-sdk/subscriptions/ImpersonationRequestInstance.h"

namespace VXN::Subscriptions {

void ImpersonationRequestInstance::OnEvent(const Json& event) {
    const Data request = {TextOf(event, "requestId"), TextOf(event, "code")};
    if (request.requestId.empty() || request.code.empty())
        return LogWarning("ImpersonationRequestInstance::OnEvent('<red>skipped</>')");
    onRequest_.Invoke(request);
}

} // namespace VXN::Subscriptions
