#include "server-sdk/commands/HandleMessage.h"

namespace VXN::Commands {

bool HandleMessage::HandleInAppMessage(const std::string& messageId, int button) {
    type_ = "in-app";
    messageId_ = messageId;
    action_.clear();
    button_ = button;
    return Send(true);
}

bool HandleMessage::HandlePushNotificationMessage(const std::string& messageId, const std::string& action) {
    type_ = "push";
    messageId_ = messageId;
    action_ = action;
    button_ = NoButton;
    return Send(true);
}

const Json& HandleMessage::BuildData() {
    data_ = {{"mid", messageId_}, {"type", type_}};
    if (button_ != NoButton) data_["btn"] = button_;
    if (!action_.empty()) data_["action"] = action_;
    return data_;
}

} // namespace VXN::Commands
