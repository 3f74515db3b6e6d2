#pragma once

#include "server-sdk/Dispatcher.h"
#include "server-sdk/Json.h"
#include "server-sdk/Object.h"
#include "server-sdk/context/Session.h"

#include <atomic>
#include <cstdint>
#include <map>
#include <memory>
#include <mutex>
#include <set>
#include <string>
#include <thread>
#include <vector>

namespace VXN {

namespace Commands {
class BaseCommand;
}
namespace Context {
class Server;
}
namespace Modules {
class BaseModule;
}
namespace Subscriptions {
class BaseSubscription;
}
namespace Utils {
class Device;
class RequestBuilder;
class RequestBuildersHolder;
class VXNUserData;
class WebLogin;
} // namespace Utils

// The SDK's central object. The game creates one, fills in the settings, starts it on a server,
// calls OnUpdate every frame and passes on the application's pause and resume.
// Everything belongs to the main thread, except RunOnMainThread and registering with a dispatcher.
class Manager : public Object {
public:
    static constexpr const char* Version = "2.35.0";

    // Without a device the SDK talks to the app's Java class.
    explicit Manager(ManagerListener* listener, std::unique_ptr<Utils::Device> device = nullptr);
    ~Manager() override;

    bool Start(Context::Server* server);
    // Everything that Start does before it opens a session; false if that has been done.
    bool Init();
    void OnUpdate(float seconds);
    // Between the two, the SDK may run on the platform's background thread for a few seconds.
    void OnPause();
    void OnResume();
    bool IsPaused() const { return paused_; }

    // True when this call started sending or set a time for it.
    bool Send(Commands::BaseCommand* command, bool force);
    bool Send(Commands::BaseCommand* command, const Json& data, bool force);
    bool Send(Commands::BaseCommand* command, void* userData, bool force);
    bool Send(Commands::BaseCommand* command, const Json& data, void* userData, bool force);
    bool AppendCommand(Commands::BaseCommand* command, const Json& data, void* userData, bool force);
    // Whether a command sent now will leave at all. While the session connects again, nothing is taken.
    bool TakesCommands() const;
    // Calls at once if commands are taken, else when the session has opened again.
    void OnceCommandsAreTaken(std::function<void()> send);
    // Commands that the function sends on this thread go into the builder.
    void PrepareBatch(Utils::RequestBuilder* builder, const std::function<void()>& function);

    void RunOnMainThread(Task task) override;

    const std::vector<std::unique_ptr<Commands::BaseCommand>>& GetCommands() const { return commands_; }
    const std::vector<std::unique_ptr<Modules::BaseModule>>& GetModules() const { return modules_; }
    const std::vector<std::unique_ptr<Subscriptions::BaseSubscription>>& GetSubscriptions() const {
        return subscriptions_;
    }
    // The one command (module, subscription) of a class; null where there is none.
    template <class Command> Command* FindCommand() const { return First<Command>(commands_); }
    template <class Module> Module* FindModule() const { return First<Module>(modules_); }
    template <class Subscription> Subscription* FindSubscription() const { return First<Subscription>(subscriptions_); }

    Utils::Dispatcher<float>& GetOnUpdateDispatcher() { return onUpdate_; }
    Utils::Dispatcher<float>& GetOnPausedUpdateDispatcher() { return onPausedUpdate_; }
    Utils::Dispatcher<>& GetOnPauseDispatcher() { return onPause_; }
    Utils::Dispatcher<>& GetOnResumeDispatcher() { return onResume_; }
    Utils::Dispatcher<>& GetOnInitDispatcher() { return onInit_; }
    Utils::Dispatcher<Object*>& GetTasksDispatcher() { return tasks_; }
    Utils::Dispatcher<Object*>& GetPausedTasksDispatcher() { return pausedTasks_; }

    std::string GetSupportURL(int gameId, const std::map<std::string, std::string>& parameters);
    // Relays a request of the ad SDK; the callback gets an error or the answer, once.
    // One of each name at a time: a second would get the first one's answer.
    using AdsystemCallback = std::function<void(const char* error, const char* response)>;
    bool Adsystem(const std::string& name, const char* data, AdsystemCallback callback, bool force);
    Utils::WebLogin* GetWebLoginManager();

    void AddVXNUserData(Utils::VXNUserData* userData) { userDataSet_.insert(userData); }
    void RemoveVXNUserData(Utils::VXNUserData* userData) { userDataSet_.erase(userData); }
    bool IsVXNUserData(void* pointer) const;

    // Held by whoever drives the SDK: the main thread's updates, or the background task while the game is paused.
    std::recursive_mutex& GetDrivingLock() { return drivingLock_; }

private:
    template <class Wanted, class Base> static Wanted* First(const std::vector<std::unique_ptr<Base>>& all) {
        for (const auto& one : all)
            if (auto* found = dynamic_cast<Wanted*>(one.get())) return found;
        return nullptr;
    }

    void OnSessionStateChanged(Context::Session::State state);
    bool AppendToSession(Commands::BaseCommand* command, const Json& data, void* userData, bool force);
    void AppendUntilConnected(Commands::BaseCommand* command, const Json& data, void* userData);

    std::unique_ptr<Context::Settings> settings_;
    std::unique_ptr<Context::DLC> dlc_;
    std::unique_ptr<Utils::Utils> utils_;
    std::unique_ptr<Context::Session> session_;
    std::unique_ptr<Utils::BaseConsole> console_;
    std::unique_ptr<Subscriptions::SubscriptionManager> subscriptionManager_;
    std::vector<std::unique_ptr<Commands::BaseCommand>> commands_;
    std::vector<std::unique_ptr<Modules::BaseModule>> modules_;
    std::vector<std::unique_ptr<Subscriptions::BaseSubscription>> subscriptions_;
    Utils::Dispatcher<Object*> tasks_, pausedTasks_;
    Utils::Dispatcher<float> onUpdate_, onPausedUpdate_;
    Utils::Dispatcher<> onPause_, onResume_, onInit_;
    Utils::Dispatcher<> onCommandsTaken_;
    std::unique_ptr<Utils::WebLogin> webLogin_;
    std::atomic<bool> paused_ = false;
    std::uint64_t pauseStamp_ = 0;
    bool initialized_ = false;
    bool wasConnected_ = false;
    std::map<std::thread::id, std::vector<Utils::RequestBuilder*>> batchBuilders_;
    std::unique_ptr<Utils::RequestBuildersHolder> buildersHolder_; // what waits for the first connection
    Utils::RequestBuilder* pendingBuilder_ = nullptr;              // the one of them that still takes commands
    std::set<Utils::VXNUserData*> userDataSet_;
    std::recursive_mutex drivingLock_;
};

} // namespace VXN
