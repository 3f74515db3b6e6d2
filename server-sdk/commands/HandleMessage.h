#pragma once

#include "server-sdk/commands/BaseCommand.h"

#include <string>

namespace VXN::Commands {

// Reports how the player answered a message in the game or a push notification.
class HandleMessage : public BaseCommand {
public:
    explicit HandleMessage(Object* parent = nullptr) : BaseCommand(parent, "handle-msg", false) {}

    // The button -1 closes the message.
    bool HandleInAppMessage(const std::string& messageId, int button);
    bool HandlePushNotificationMessage(const std::string& messageId, const std::string& action);

    const Json& BuildData() override;

private:
    static constexpr int NoButton = -2;

    std::string type_, messageId_, action_;
    int button_ = -1;
};

} // namespace VXN::Commands
