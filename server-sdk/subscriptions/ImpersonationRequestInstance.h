#pragma once

#include "server-sdk/Dispatcher.h"
#include "server-sdk/subscriptions/SubscriptionInstance.h"

namespace VXN::Subscriptions {

// Hears when somebody asks to act as this player.
class ImpersonationRequestInstance : public SubscriptionInstance {
public:
    struct Data {
        std::string requestId;
        std::string code; // shown on both devices
    };

    using SubscriptionInstance::SubscriptionInstance;

    void OnEvent(const Json& event) override;

    Utils::Dispatcher<const Data&>& GetImpersonationRequestDispatcher() { return onRequest_; }

private:
    Utils::Dispatcher<const Data&> onRequest_;
};

} // namespace VXN::Subscriptions
