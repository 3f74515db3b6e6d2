#pragma once

#include "server-sdk/Object.h"

#include <memory>
#include <string>

namespace VXN::Subscriptions {

// A channel on which the server tells what happens, to whoever subscribes.
class BaseSubscription : public Object {
public:
    BaseSubscription(const Object* parent, const char* channel) : Object(parent), channel_(channel) {}

    const std::string& GetChannel() const { return channel_; }

private:
    std::string channel_;
};

// The channel together with the class that understands its events.
template <class Instance> class BaseSubscriptionTempl : public BaseSubscription {
public:
    using BaseSubscription::BaseSubscription;

    std::shared_ptr<Instance> Create() const { return std::make_shared<Instance>(this, GetChannel()); }
};

} // namespace VXN::Subscriptions
