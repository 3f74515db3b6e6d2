#pragma once

#include "server-sdk/subscriptions/BaseSubscription.h"
#include "server-sdk/subscriptions/ImpersonationRequestInstance.h"

namespace VXN::Subscriptions {

class ImpersonationRequest : public BaseSubscriptionTempl<ImpersonationRequestInstance> {
public:
    explicit ImpersonationRequest(const Object* parent) : BaseSubscriptionTempl(parent, "impersonation-request") {}
};

} // namespace VXN::Subscriptions
