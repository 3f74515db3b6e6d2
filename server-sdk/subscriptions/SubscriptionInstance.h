#pragma once

#include "server-sdk/Json.h"
#include "server-sdk/Object.h"

#include <future>
#include <memory>
#include <string>

namespace VXN::Subscriptions {

// Listens to a channel from Update on for as long as it lives.
class SubscriptionInstance : public Object, public std::enable_shared_from_this<SubscriptionInstance> {
public:
    SubscriptionInstance(const Object* parent, std::string channel);
    ~SubscriptionInstance() override;

    // Subscribes, or changes the arguments. Tells whether the server agreed.
    std::future<bool> Update(const Json& arguments, bool force, void* userData);
    std::future<bool> Start() { return Update(Json::object(), true, nullptr); }

    const std::string& GetChannel() const { return channel_; }
    virtual void OnEvent(const Json& event) = 0;

private:
    std::string channel_, id_;
};

} // namespace VXN::Subscriptions
