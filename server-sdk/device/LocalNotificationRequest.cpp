/*
 * Collects a notification's buttons and turns the whole request into the JSON that
 * Utils::ScheduleLocalNotification hands to the device as text.
 */
#include "server-sdk/device/LocalNotificationRequest.h"

namespace VXN::Utils {

void LocalNotificationRequest::AddButton(const LocalNotificationButton& button) {
    // Copies only the base part, which is enough as long as the derived buttons add no fields of
    // their own.
    buttons_.push_back(std::make_shared<LocalNotificationButton>(button));
}

Json LocalNotificationRequest::GetJSON() const {
    // Starts as an array so that a request without buttons gives [] and not null.
    Json buttons = Json::array();
    for (const auto& button : buttons_)
        buttons.push_back({{"title", button->GetTitle()}, {"id", button->GetId()}, {"delay", button->GetDelay()}});
    return {
        {"title", title_},
        {"body", body_},
        {"action", action_},
        {"url", image_},
        {"message", message_},
        {"layout_priority", layoutPriority_ == 0 ? "auto" : layoutPriority_ == 1 ? "picture" : "text"},
        {"hide_content_icon", hideContentIcon_},
        {"btns", std::move(buttons)},
    };
}

} // namespace VXN::Utils
