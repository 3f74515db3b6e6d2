#pragma once

#include "server-sdk/Object.h"

namespace VXN::Subscriptions {

class BaseSubscription : public Object {
public:
    using Object::Object;
};

} // namespace VXN::Subscriptions
