#pragma once

#include "server-sdk/Dispatcher.h"
#include "server-sdk/subscriptions/SubscriptionInstance.h"

#include <variant>

namespace VXN::Subscriptions {

// Hears what becomes of the requests to act as another player.
class ImpersonationStatusInstance : public SubscriptionInstance {
public:
    // The channel is there; answers to requests come to this id.
    struct InitEvent {
        std::string id;
    };
    struct ReplyEvent {
        std::string requestId;
        std::string token; // only when allowed
        bool allowed;
    };
    class BaseEvent {
    public:
        enum class Type { Init = 0, Reply = 2 };

        explicit BaseEvent(std::variant<InitEvent, ReplyEvent> event) : event_(std::move(event)) {}

        Type GetType() const { return std::holds_alternative<InitEvent>(event_) ? Type::Init : Type::Reply; }
        // Throw when it is the other kind.
        const InitEvent& GetInitEvent() const { return std::get<InitEvent>(event_); }
        const ReplyEvent& GetReplyEvent() const { return std::get<ReplyEvent>(event_); }

    private:
        std::variant<InitEvent, ReplyEvent> event_;
    };

    using SubscriptionInstance::SubscriptionInstance;

    void OnEvent(const Json& event) override;

    Utils::Dispatcher<const BaseEvent&>& GetImpersonationStatusDispatcher() { return onStatus_; }

private:
    Utils::Dispatcher<const BaseEvent&> onStatus_;
};

} // namespace VXN::Subscriptions
