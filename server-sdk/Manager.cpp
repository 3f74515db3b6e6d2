#include "server-sdk/Manager.h"

#include "server-sdk/Catalogue.h"
#include "server-sdk/ManagerListener.h"
#include "server-sdk/account/WebLogin.h"
#include "server-sdk/context/DLC.h"
#include "server-sdk/context/Settings.h"
#include "server-sdk/device/BaseConsole.h"
#include "server-sdk/device/JavaDevice.h"
#include "server-sdk/device/Utils.h"
#include "server-sdk/device/UtilsHelper.h"
#include "server-sdk/formats/Text.h"
#include "server-sdk/requests/RequestBuilder.h"
#include "server-sdk/requests/RequestBuildersHolder.h"
#include "server-sdk/requests/RequestSender.h"
#include "server-sdk/requests/ResponseData.h"
#include "server-sdk/requests/VXNUserData.h"
#include "server-sdk/subscriptions/SubscriptionManager.h"

#include <curl/curl.h>

namespace VXN {

using Context::Session;
using Utils::RequestBuilder;

Manager::Manager(ManagerListener* listener, std::unique_ptr<Utils::Device> device)
    : buildersHolder_(std::make_unique<Utils::RequestBuildersHolder>(nullptr)) {
    curl_global_init(CURL_GLOBAL_DEFAULT);

    if (!device) device = std::make_unique<Utils::JavaDevice>();
    settings_ = std::make_unique<Context::Settings>();
    dlc_ = std::make_unique<Context::DLC>();
    utils_ = std::make_unique<Utils::Utils>(std::move(device));
    session_ = std::make_unique<Session>(nullptr, buildersHolder_.get());
    subscriptionManager_ = std::make_unique<Subscriptions::SubscriptionManager>();
    console_ = std::make_unique<Utils::BaseConsole>(1);
    links_ = {this,         listener,       settings_.get(), session_.get(), dlc_.get(),
              utils_.get(), console_.get(), subscriptionManager_.get()};

    commands_ = CreateCommands();
    subscriptions_ = CreateSubscriptions(subscriptionManager_.get());
    modules_ = CreateModules();
    for (const auto& command : commands_) command->Setup(this);
    for (const auto& subscription : subscriptions_) subscription->Setup(this);
    for (const auto& module : modules_) module->Setup(this);
    buildersHolder_->Setup(this);
    settings_->Setup(this);
    dlc_->Setup(this);
    utils_->Setup(this);
    session_->Setup(this);
    console_->Setup(this);
    subscriptionManager_->Setup(this);

    session_->GetOnStateChangeDispatcher().Register([this](Session::State state) { OnSessionStateChanged(state); });
    onInit_.Register([this] { utils_->GetHelper()->Init(); });
    onInit_.Register([this] { settings_->Init(); });
    onInit_.Register([this] { dlc_->Init(); });
    onInit_.Register([this] {
        for (const auto& module : modules_) module->Init();
    });
    session_->GetOnStartDispatcher().Register([listener](Utils::RequestSender* sender) { listener->OnStart(sender); });
}

Manager::~Manager() {
    // The background task ends when the game is back, and nothing else may start from now on.
    paused_ = false;
    { const std::lock_guard driving(drivingLock_); }
    session_->Suspend(); // the game's own commands, which may wait there, can be gone already
    webLogin_.reset();
    utils_->KillUnfinishedThreads();
    // Commands that were never answered leave their waiting user data behind.
    while (!userDataSet_.empty()) delete *userDataSet_.begin();
    buildersHolder_.reset();
    session_.reset();
    utils_.reset();
    dlc_.reset();
    settings_.reset();
    console_.reset();
    subscriptionManager_.reset();
    links_ = {};
    curl_global_cleanup();
}

bool Manager::Init() {
    if (initialized_) return false;
    initialized_ = true;
    onInit_.Invoke();
    return true;
}

bool Manager::Start(Context::Server* server) {
    if (!server) {
        LogWarning("Manager::Start('<red>null</>') ");
        return false;
    }
    if (!Init() || !session_->Start(server)) {
        LogError("Manager::Start('<red>failed</>', 'Failed to initialize manager or start session')");
        return false;
    }
    console_->Log(Utils::BaseConsole::LogType::Console, "Manager::Start('<green>%s</>', '<green>%s</>')",
                  server->GetFullAddress().c_str(), Version);
    return true;
}

void Manager::OnUpdate(float seconds) {
    const std::unique_lock driving(drivingLock_, std::try_to_lock);
    if (!driving) return;
    if (!paused_) onUpdate_.Invoke(seconds);
    tasks_.Invoke(this);
    utils_->CleanFinishedThreads();
}

void Manager::OnPause() {
    if (paused_) return LogError("Manager::OnPause('<red>Manager::OnResume() not called</>')");
    const std::lock_guard driving(drivingLock_);
    LogInfo("Manager::OnPause()");
    paused_ = true;
    onPause_.Invoke();
    pauseStamp_ = utils_->GetHelper()->GetCurrentTimeStampInMillis(true);
}

void Manager::OnResume() {
    if (!paused_) return LogError("Manager::OnResume('<red>Manager::OnPause() not called</>')");
    LogInfo("Manager::OnResume()");
    paused_ = false;
    const std::lock_guard driving(drivingLock_); // the background task notices and ends
    onResume_.Invoke();

    const std::uint32_t idleTimeout = settings_->GetSessionIdleTimeout();
    if (idleTimeout == Context::Settings::Never || !pauseStamp_) return;
    const std::uint64_t elapsed =
        utils_->GetHelper()->GetCurrentTimeStampInMillis(true) - std::exchange(pauseStamp_, 0);
    if (elapsed < idleTimeout) return;
    LogInfo("Manager::OnResume('Triggering session reopen because of idle timeout')");
    session_->Reopen(false);
}

bool Manager::Send(Commands::BaseCommand* command, bool force) {
    return AppendCommand(command, nullptr, nullptr, force);
}

bool Manager::Send(Commands::BaseCommand* command, const Json& data, bool force) {
    return AppendCommand(command, data, nullptr, force);
}

bool Manager::Send(Commands::BaseCommand* command, void* userData, bool force) {
    return AppendCommand(command, nullptr, userData, force);
}

bool Manager::Send(Commands::BaseCommand* command, const Json& data, void* userData, bool force) {
    return AppendCommand(command, data, userData, force);
}

bool Manager::AppendCommand(Commands::BaseCommand* command, const Json& data, void* userData, bool force) {
    if (const auto batch = batchBuilders_.find(std::this_thread::get_id()); batch != batchBuilders_.end()) {
        batch->second.back()->Add(command, &data, userData);
        return false;
    }

    const char* name = command->GetName().c_str();
    LogInfo("Manager::Send('<green>%s</>', '<green>%s</>')", name, force ? "FORCE" : "DEFAULT");
    if (session_->IsReopenPending()) {
        LogError("Manager::Send('<red>Cannot send, reopen pending..</>')");
        return false;
    }

    if (command->IsPrivate() && session_->GetState() == Session::State::Connected) {
        auto own = std::make_unique<RequestBuilder>(this, 0.f);
        own->Add(command, &data, userData);
        return session_->Send(std::move(own));
    }

    bool sendNow = false;
    if (session_->GetState() == Session::State::Connected)
        sendNow = AppendToSession(command, data, userData, force);
    else if (!wasConnected_)
        AppendUntilConnected(command, data, userData);

    if (command->IsSerializable() && session_->GetRequestSender())
        session_->GetRequestSender()->GetStateSaver()->Save(Utils::StateSaver::SaveType::Immediate);
    if (!force && !sendNow) return false;
    return session_->Send(sendNow ? 0 : settings_->GetForceSendDelay());
}

bool Manager::TakesCommands() const {
    return !session_->IsReopenPending() && (session_->GetState() == Session::State::Connected || !wasConnected_);
}

void Manager::OnceCommandsAreTaken(std::function<void()> send) {
    if (TakesCommands()) return send();
    onCommandsTaken_.Register(std::move(send), true);
}

bool Manager::AppendToSession(Commands::BaseCommand* command, const Json& data, void* userData, bool force) {
    RequestBuilder* builder = session_->GetRequestBuilder();
    builder->Add(command, &data, userData);
    if (command->GetName() == "close-session") return true;

    const auto maximum = static_cast<int>(settings_->GetMaxCommandsInBatch());
    if (force || !maximum || builder->GetCommandsCount() < maximum) return false;
    LogTrace("Manager::Send('<red>Reached maximum commands in request. Force sending.</>', '<green>%d</>')", maximum);
    return true;
}

void Manager::AppendUntilConnected(Commands::BaseCommand* command, const Json& data, void* userData) {
    LogInfo("Manager::Send('<green>%s</>', '<yellow>will be sent after session connection</>')",
            command->GetName().c_str());
    if (!pendingBuilder_ || command->IsPrivate()) {
        auto builder = std::make_unique<RequestBuilder>(this, 0.f);
        pendingBuilder_ = builder.get();
        buildersHolder_->AddBuilder(std::move(builder));
    }
    pendingBuilder_->Add(command, &data, userData);
    const auto maximum = static_cast<int>(settings_->GetMaxCommandsInBatch());
    if (command->IsPrivate() || (maximum && pendingBuilder_->GetCommandsCount() >= maximum)) pendingBuilder_ = nullptr;
}

void Manager::OnSessionStateChanged(Session::State state) {
    if (state != Session::State::Connected) return;
    wasConnected_ = true;
    pendingBuilder_ = nullptr;
    for (auto& builder : buildersHolder_->PopBuilders(false)) {
        LogInfo("Manager::OnSessionStateChanged('<green>Sending %d commands after session connection..</>')",
                builder->GetCommandsCount());
        session_->GetRequestSender()->Send(std::move(builder));
    }
    if (TakesCommands()) onCommandsTaken_.Invoke(); // another reopening may be waiting already
}

void Manager::PrepareBatch(RequestBuilder* builder, const std::function<void()>& function) {
    const auto thread = std::this_thread::get_id();
    batchBuilders_[thread].push_back(builder);
    function();
    auto& builders = batchBuilders_[thread];
    builders.pop_back();
    if (builders.empty()) batchBuilders_.erase(thread);
}

void Manager::RunOnMainThread(Task task) {
    tasks_.Register(std::move(task), true);
}

std::string Manager::GetSupportURL(int gameId, const std::map<std::string, std::string>& parameters) {
    struct Platform {
        int code;
        const char* os;
        const char* id;
        bool mobile;
    };
    static constexpr Platform platforms[] = {
        {1, "Android", "9", true}, {2, "", "", true},        {3, "Mac OS", "3", false}, {4, "Windows Store", "10", false},
        {5, "Windows Phone", "21", true}, {6, "Amazon", "11", true}, {8, "PC", "1", false},
    };
    Platform platform = {0, "", "", false};
    for (const Platform& known : platforms)
        if (known.code == settings_->GetPlatform()) platform = known;
    if (platform.code == 1 && settings_->GetStore() == "huawei") platform.id = "13";

    std::string url = "https://support.sablewright.example/";
    url += platform.mobile ? "m/support?" : "support?";
    const auto add = [&url](const std::string& key, const std::string& value) {
        url += (url.back() == '?' ? "" : "&") + key + '=' + uriEncodeComponent(value);
    };
    add("version_id", settings_->GetGameVersion() + '(' + std::to_string(settings_->GetGameBuild()) + ')');
    add("device", settings_->GetDeviceModel());
    add("os", std::string(platform.os) + ' ' + settings_->GetOSVersion());
    add("game_id", std::to_string(gameId));
    add("device_id", settings_->GetDeviceIdentifier());
    add("platform_id", platform.id);

    const std::pair<const char*, std::string> identifiers[] = {
        {"sablewright_id", settings_->GetSablewrightIdentifier()},
        {"facebook_id", settings_->GetFacebookIdentifier()},
        {"googleplay_id", settings_->GetGooglePlayIdentifier()},
        {"huawei_id", settings_->GetHuaweiIdentifier()},
        {"player_id", session_->GetPlayerIdentifier(true)},
    };
    for (const auto& [key, value] : identifiers)
        if (!value.empty()) add(key, value);
    for (const auto& [key, value] : parameters) add(key, value);
    return url;
}

bool Manager::Adsystem(const std::string& name, const char* data, AdsystemCallback callback, bool force) {
    Commands::BaseCommand* command = nullptr;
    for (const auto& known : commands_)
        if (known->GetName() == "ads-" + name) command = known.get();
    if (!command) return false;

    // Whichever comes first empties it; the other handler then has nothing to call.
    const auto waiting = std::make_shared<AdsystemCallback>(std::move(callback));
    const auto answer = [waiting](const char* error, const char* response) {
        if (const auto call = std::exchange(*waiting, nullptr)) call(error, response);
    };
    command->GetOnSuccessDispatcher().Register(
        [answer](Utils::ResponseData* response) { answer(nullptr, ToText(response->GetData()).c_str()); }, true);
    const auto failed = [command, answer](const auto& self) -> void {
        command->GetOnFailDispatcher().Register(
            [self, answer](Utils::ResponseData* response, Context::Error* error) {
                if (response->WillRetry()) return self(self);
                answer(error->GetMsg().c_str(), nullptr);
            },
            true);
    };
    failed(failed);
    Json parameters = data ? FromText(data) : Json::object();
    if (!parameters.is_object()) parameters = {{"data", data}};
    return AppendCommand(command, parameters, nullptr, force);
}

// The pointer may be anything that a caller chose as user data.
bool Manager::IsVXNUserData(void* pointer) const {
    return userDataSet_.contains(static_cast<Utils::VXNUserData*>(pointer));
}

Utils::WebLogin* Manager::GetWebLoginManager() {
    if (!webLogin_) webLogin_ = std::make_unique<Utils::WebLogin>(this);
    return webLogin_.get();
}

} // namespace VXN
