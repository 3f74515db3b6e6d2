#pragma once

#include "server-sdk/Object.h"
#include "server-sdk/network/WebSocket.h"

#include <map>
#include <string>

namespace VXN::Subscriptions {

class SubscriptionInstance;

// Brings the server's messages to the subscriptions that they are addressed to.
class SubscriptionManager : public Object {
public:
    static std::string GetId();
    void Add(const std::string& id, SubscriptionInstance* instance);
    void Remove(const std::string& id) { instances_.erase(id); }

private:
    std::map<std::string, Utils::Dispatcher<const Json&>::Registration> instances_;
};

} // namespace VXN::Subscriptions
