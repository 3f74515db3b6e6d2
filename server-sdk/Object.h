#pragma once

#include <functional>
#include <string>

namespace VXN {

class Manager;
class ManagerListener;
class Object;
namespace Context {
class DLC;
class Session;
class Settings;
} // namespace Context
namespace Subscriptions {
class SubscriptionManager;
}
namespace Utils {
class BaseConsole;
class Utils;
} // namespace Utils

using Task = std::function<void(Object*)>;

// Base of everything in the SDK: the way to the shared objects, which belong to the manager and may be missing.
class Object {
public:
    Object() = default;
    explicit Object(const Object* parent);
    Object(const Object&) = delete;
    Object& operator=(const Object&) = delete;
    virtual ~Object() = default;

    virtual Manager* GetManager() const { return links_.manager; }
    virtual ManagerListener* GetManagerListener() const { return links_.listener; }
    virtual Context::Settings* GetSettings() const { return links_.settings; }
    virtual Context::Session* GetSession() const { return links_.session; }
    virtual Context::DLC* GetDLC() const { return links_.dlc; }
    virtual Utils::Utils* GetUtils() const { return links_.utils; }
    virtual Utils::BaseConsole* GetConsole() const { return links_.console; }
    virtual Subscriptions::SubscriptionManager* GetSubscriptionManager() const { return links_.subscriptions; }

    // Runs the task once, on the main thread, in the manager's next update. Callable from any thread.
    virtual void RunOnMainThread(Task task);

    virtual void Setup(Object* source);
    virtual void Clear();

    // Features that the server switches on for this player, by number.
    static bool IsFeatureEnabled(int feature);
    static void UpdateFeatures(const Object* logger, const std::string& bits);

    // One line in the SDK's console, if there is one. Colour tags are welcome: "<green>%s</>".
    [[gnu::format(printf, 2, 3)]] void LogTrace(const char* format, ...) const;
    [[gnu::format(printf, 2, 3)]] void LogInfo(const char* format, ...) const;
    [[gnu::format(printf, 2, 3)]] void LogWarning(const char* format, ...) const;
    [[gnu::format(printf, 2, 3)]] void LogError(const char* format, ...) const;

protected:
    struct Links {
        Manager* manager = nullptr;
        ManagerListener* listener = nullptr;
        Context::Settings* settings = nullptr;
        Context::Session* session = nullptr;
        Context::DLC* dlc = nullptr;
        Utils::Utils* utils = nullptr;
        Utils::BaseConsole* console = nullptr;
        Subscriptions::SubscriptionManager* subscriptions = nullptr;
    };
    Links links_;
};

} // namespace VXN
