#pragma once

#include "server-sdk/Object.h"

namespace VXN::Subscriptions {

class SubscriptionManager : public Object {};

} // namespace VXN::Subscriptions
