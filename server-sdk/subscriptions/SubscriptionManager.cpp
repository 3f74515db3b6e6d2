#include "server-sdk/subscriptions/SubscriptionManager.h"

#include "server-sdk/context/Session.h"
#include "server-sdk/formats/UUID.h"
#include "server-sdk/subscriptions/SubscriptionInstance.h"

namespace VXN::Subscriptions {

std::string SubscriptionManager::GetId() {
    return Utils::UUID::Generate();
}

void SubscriptionManager::Add(const std::string& id, SubscriptionInstance* instance) {
    auto& events = GetSession()->GetWebSocket()->GetOnSubscriptionEventDispatcher(id);
    instances_[id] = events.RegisterSafe([instance](const Json& event) {
        const auto kept = instance->weak_from_this().lock(); // whoever hears of the event may end the subscription
        instance->OnEvent(event);
    });
}

} // namespace VXN::Subscriptions
