/*
 * Describes a local notification and its buttons before it goes to the device. A caller builds the
 * request from its texts, adds buttons and optional layout settings, and passes it to Utils, which
 * sends the result of GetJSON. The button types differ only in what their constructors put into
 * the shared id and delay, so the reader of the JSON tells them apart by these values alone.
 */
#pragma once

#include "server-sdk/Json.h"

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace VXN::Utils {

class LocalNotificationButton {
public:
    // The default delay of -1 stands for a button without one, and GetJSON writes it out like any
    // other value.
    LocalNotificationButton(std::string title, std::string id, std::int64_t delay = -1)
        : title_(std::move(title)), id_(std::move(id)), delay_(delay) {}
    virtual ~LocalNotificationButton() = default;

    const std::string& GetTitle() const { return title_; }
    const std::string& GetId() const { return id_; }
    std::int64_t GetDelay() const { return delay_; }

private:
    std::string title_, id_;
    std::int64_t delay_;
};

// The address travels in the id, as the JSON has no separate member for it.
struct LocalNotificationButtonWithURL : LocalNotificationButton {
    LocalNotificationButtonWithURL(std::string title, std::string url)
        : LocalNotificationButton(std::move(title), std::move(url)) {}
};
struct LocalNotificationButtonWithAction : LocalNotificationButton {
    LocalNotificationButtonWithAction(std::string title, std::string action)
        : LocalNotificationButton(std::move(title), std::move(action)) {}
};
// The id "close" is a fixed word, so an action button with that same id would look identical in
// the JSON.
struct LocalNotificationButtonClose : LocalNotificationButton {
    explicit LocalNotificationButtonClose(std::string title) : LocalNotificationButton(std::move(title), "close") {}
};
// Only this type sets a delay: a delay of 600 gives the id "snooze" and "delay": 600.
struct LocalNotificationButtonSnooze : LocalNotificationButton {
    LocalNotificationButtonSnooze(std::string title, std::int64_t delay)
        : LocalNotificationButton(std::move(title), "snooze", delay) {}
};

// A notification that the device shows at a given time.
class LocalNotificationRequest {
public:
    LocalNotificationRequest(std::string title, std::string body, std::string action, std::string message)
        : title_(std::move(title)), body_(std::move(body)), action_(std::move(action)), message_(std::move(message)) {}

    void AddButton(const LocalNotificationButton& button);
    void SetImageDescriptor(const std::string& image) { image_ = image; }
    // No range check is made, and GetJSON writes a value other than 0 and 1 as "text".
    void SetAndroidLayoutPriority(std::int32_t priority) { layoutPriority_ = priority; } // 0 automatic, 1 picture, 2 text
    void SetAndroidHideContentIcon(bool hide) { hideContentIcon_ = hide; }

    const std::string& GetTitle() const { return title_; }
    const std::string& GetBody() const { return body_; }
    const std::string& GetAction() const { return action_; }
    const std::string& GetMessage() const { return message_; }
    const std::string& GetImageDescriptor() const { return image_; }
    const std::vector<std::shared_ptr<LocalNotificationButton>>& GetButtons() const { return buttons_; }

    Json GetJSON() const;

private:
    std::string title_, body_, action_, message_, image_;
    // Copies of a request share these button objects, while each copy has its own list.
    std::vector<std::shared_ptr<LocalNotificationButton>> buttons_;
    std::int32_t layoutPriority_ = 0;
    bool hideContentIcon_ = false;
};

} // namespace VXN::Utils
