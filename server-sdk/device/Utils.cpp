/*
 * Connects the SDK with the device and sends its requests over HTTP. PostRequest hands a request
 * to a worker thread, and Report then dispatches success or a failure code, after a connection
 * check with the pinger if the settings ask for one. Callbacks from the device's threads pass
 * through a gate that holds a pointer to the Utils. Shutdown clears that pointer first, then stops
 * the transfers and ends the workers, so late calls find nothing to act on.
 */
#include "server-sdk/device/Utils.h"

#include "engine/core/Log.h"
#include "server-sdk/Manager.h"
#include "server-sdk/commands/Refresh.h"
#include "server-sdk/context/Settings.h"
#include "server-sdk/device/BackgroundTask.h"
#include "server-sdk/device/LocalNotificationRequest.h"
#include "server-sdk/device/UtilsHelper.h"
#include "server-sdk/network/HttpClient.h"
#include "server-sdk/requests/Request.h"

#include <curl/curl.h>

#include <mutex>

namespace VXN::Utils {

using Code = Context::Error::Code;

namespace {

// Front pages that answer quickly; any of them proves a connection.
const std::vector<std::string> ProbePages = {"http://www.wikipedia.org/", "http://www.debian.org/",
                                             "http://www.mozilla.org/"};

// Guards only the pointer currentGate_; the lock inside the gate protects the Utils behind it.
std::mutex currentLock;

// The number is either a transfer error or an HTTP status, so both kinds share one switch: 503 and
// CURLE_COULDNT_CONNECT both give CannotConnect.
Code ErrorOf(int status) {
    switch (status) {
    case CURLE_COULDNT_RESOLVE_PROXY:
    case CURLE_COULDNT_RESOLVE_HOST: return Code::UnresolvedHost;
    case CURLE_COULDNT_CONNECT:
    case 502:
    case 503: return Code::CannotConnect;
    case CURLE_OPERATION_TIMEDOUT:
    case CURLE_GOT_NOTHING:
    case 504:
    case 522: return Code::Timeout;
    case CURLE_NO_CONNECTION_AVAILABLE: return Code::NoInternetConnection;
    default: return status < 100 ? Code::CannotConnect : Code::Unknown; // below, it never came to an HTTP answer
    }
}

} // namespace

std::shared_ptr<Utils::Gate> Utils::currentGate_;

Utils::Utils(std::unique_ptr<Device> device)
    : device_(std::move(device)), client_(std::make_unique<HttpClient>()), helper_(std::make_unique<UtilsHelper>(this)) {
    // The gate is filled before it is published, so WithCurrent can't pick up a new gate that is
    // still empty. A later Utils replaces the published gate, and the end of an older one then
    // clears only its own.
    gate_->utils = this;
    const std::lock_guard publishing(currentLock);
    currentGate_ = gate_;
}

Utils::~Utils() {
    // Workers use the client, the helper and other members, so they have to end before the members
    // are destroyed.
    KillUnfinishedThreads();
}

void Utils::Setup(Object* source) {
    Object::Setup(source);
    client_->Setup(source);
}

void Utils::KillUnfinishedThreads() {
    {
        // Device calls hold this lock shared, so the exclusive lock waits for those in progress,
        // and later ones find null. Calling this method from inside such a call would therefore
        // make it wait for itself.
        const std::lock_guard closing(gate_->lock);
        gate_->utils = nullptr;
    }
    // Stopping the client first ends running transfers, so that the wait for the workers doesn't
    // last as long as a download.
    client_->Stop();
    threads_.KillUnfinishedThreads();
}

void Utils::WithCurrent(const std::function<void(Utils&)>& call) {
    std::shared_ptr<Gate> gate;
    {
        const std::lock_guard asking(currentLock);
        // The copied pointer keeps the gate alive even if its Utils is destroyed right after, and
        // currentLock is free again before the call runs.
        gate = currentGate_;
    }
    if (!gate) return;
    const std::shared_lock calling(gate->lock);
    if (gate->utils) call(*gate->utils);
}

void Utils::Print(const std::string& text) {
    engine::systemLog(engine::LogPriority::Debug, "VXN", text);
}

std::string Utils::GetHashWithSecret(std::string_view bytes) const {
    return GetDataHash(GetSettings()->GetSecretKey() + std::string(bytes));
}

void Utils::GetFileHashAsync(const std::string& path, std::function<void(const std::string&)> callback) const {
    device_->GetFileHashAsync(path, Guarded(std::move(callback)));
}

void Utils::UpdateNetworkStatus(bool askPlatform) {
    // The pinger is used only if the setting is on and the caller didn't insist on the platform's
    // answer.
    if (!askPlatform && GetSettings()->GetCheckInternetConnectionWithPinger()) return helper_->CheckInternetConnection();
    if (device_->IsConnectedToInternet())
        helper_->OnInternetConnected();
    else
        helper_->OnInternetDisconnected();
}

void Utils::CheckInternetConnection(std::function<void(bool)> callback) const {
    device_->CheckInternetConnection(ProbePages, Guarded(std::move(callback)));
}

bool Utils::ExecuteBackgroundTask(BackgroundTask* task) {
    // The task is held as a bare pointer and must outlive its wait, because the guard checks only
    // that the Utils still exists.
    device_->PostRunnable(static_cast<std::uint32_t>(task->GetWaitTime()), Guarded(std::function<void()>([task] {
                              if (task->GetListener()) task->GetListener()->OnExecute({});
                          })));
    return true;
}

bool Utils::CloseBackgroundTask(BackgroundTask*) {
    device_->RemoveRunnable();
    return true;
}

void Utils::ScheduleLocalNotification(const LocalNotificationRequest& request, std::uint64_t time) const {
    device_->ScheduleLocalNotification(ToText(request.GetJSON()), time);
}

void Utils::OnAdjustDataReceived() {
    // The command is looked up on the main thread and not on the thread from which the device
    // reports.
    RunOnMainThread([](Object* manager) {
        manager->GetManager()->FindCommand<Commands::Refresh>()->SendAfter(2000);
    });
}

void Utils::PostRequest(Request* request) {
    // The shared pointer is taken before the worker starts and keeps the request alive until its
    // answer is dispatched. The request must therefore still have a shared owner when it is
    // posted.
    threads_.Start([this, kept = request->GetPtrMan().lock()] { Report(kept, client_->Post(*kept)); });
}

// On the worker thread.
void Utils::Report(const std::shared_ptr<Request>& request, const PostResult& result) {
    // Success is dispatched directly on the worker thread, so its handlers must not expect the
    // main thread.
    if (result.status == 200) return request->GetOnSuccessDispatcher().Invoke(result.body, result.hash);

    // A known loss of connection outranks the result: a 503 while offline is reported as
    // NoInternetConnection.
    const Code code = helper_->IsConnectedToInternet() ? ErrorOf(result.status) : Code::NoInternetConnection;
    // The pinger is asked only when the setting is on and the cause isn't already known to be the
    // connection. Otherwise the failure goes out here, on the worker thread.
    if (code == Code::NoInternetConnection || !GetSettings()->GetCheckInternetConnectionWithPinger())
        return request->GetOnFailDispatcher().Invoke(result.body, code);

    LogInfo("Utils::PostRequest failed, check connection with pinger");
    // The body and the shared request are copied because the result doesn't outlive this call. A
    // 503 ends as CannotConnect if the pinger finds a connection, and as NoInternetConnection if
    // not.
    RunOnMainThread([this, request, body = result.body, code](Object*) {
        helper_->CheckInternetConnectionWithPinger([=, this](InternetConnectionState state, InternetConnectionSpeed) {
            const bool online = state == InternetConnectionState::Online;
            if (online)
                LogInfo("Utils::PostRequest connection checked with pinger. Dispatch error: %d", static_cast<int>(code));
            else
                LogInfo("Utils::PostRequest connection checked with pinger. No internet");
            request->GetOnFailDispatcher().Invoke(body, online ? code : Code::NoInternetConnection);
        });
    });
}

Json Utils::GetDiagnosticsData() const {
    return {{"fds", GetFreeSpaceOnDevice()}};
}

} // namespace VXN::Utils
