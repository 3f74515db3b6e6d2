#pragma once

#include "server-sdk/subscriptions/BaseSubscription.h"
#include "server-sdk/subscriptions/ImpersonationStatusInstance.h"

namespace VXN::Subscriptions {

class ImpersonationStatus : public BaseSubscriptionTempl<ImpersonationStatusInstance> {
public:
    explicit ImpersonationStatus(const Object* parent) : BaseSubscriptionTempl(parent, "impersonation-status") {}
};

} // namespace VXN::Subscriptions
