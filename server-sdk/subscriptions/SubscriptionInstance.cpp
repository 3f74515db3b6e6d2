#include "server-sdk/subscriptions/SubscriptionInstance.h"

#include "server-sdk/Manager.h"
#include "server-sdk/commands/Subscribe.h"
#include "server-sdk/commands/Unsubscribe.h"
#include "server-sdk/requests/VXNUserData.h"
#include "server-sdk/subscriptions/SubscriptionManager.h"

namespace VXN::Subscriptions {

SubscriptionInstance::SubscriptionInstance(const Object* parent, std::string channel)
    : Object(parent), channel_(std::move(channel)), id_(SubscriptionManager::GetId()) {
    GetSubscriptionManager()->Add(id_, this);
}

SubscriptionInstance::~SubscriptionInstance() {
    GetManager()->FindCommand<Commands::Unsubscribe>()->SendWith(id_, channel_, true);
    GetSubscriptionManager()->Remove(id_);
}

std::future<bool> SubscriptionInstance::Update(const Json& arguments, bool force, void* userData) {
    auto* answer = new Utils::VXNUserData(this, userData);
    std::future<bool> agreed = answer->GetPromise().get_future();
    if (GetManager()->TakesCommands()) {
        GetManager()->FindCommand<Commands::Subscribe>()->SendWith(id_, channel_, arguments, answer, force);
    } else {
        answer->GetPromise().set_value(false);
        delete answer;
    }
    return agreed;
}

} // namespace VXN::Subscriptions
