#pragma once

#include "server-sdk/Json.h"
#include "server-sdk/Object.h"
#include "server-sdk/device/Device.h"
#include "server-sdk/device/WorkerThreads.h"
#include "server-sdk/requests/RequestTransport.h"

#include <atomic>
#include <cstdint>
#include <cstdio>
#include <functional>
#include <map>
#include <memory>
#include <shared_mutex>
#include <string>
#include <string_view>

namespace VXN::Utils {

class BackgroundTask;
class DownloadListenerI;
class HttpClient;
class LocalNotificationRequest;
class UtilsHelper;
struct PostResult;

// The SDK's door to the device and the network. It is also the HTTP transport of the requests.
class Utils : public RequestTransport, public Object {
public:
    explicit Utils(std::unique_ptr<Device> device);
    ~Utils() override;
    void Setup(Object* source) override;

    UtilsHelper* GetHelper() const { return helper_.get(); }

    // Persistent texts; an empty one means that nothing is stored.
    void SaveCache(const std::string& key, const std::string& value) const { device_->SaveCache(key, value); }
    std::string LoadCache(const std::string& key) const { return device_->LoadCache(key); }
    void RemoveCache(const std::string& key) const { device_->RemoveCache(key); }

    std::string GetBundleIdentifier() const { return device_->GetBundleIdentifier(); }
    std::string GetVersion() const { return device_->GetVersion(); }
    int GetBuild() const { return device_->GetBuild(); }
    std::string GetDeviceModel() const { return device_->GetDeviceModel(); }
    std::string GetOSVersion() const { return device_->GetOSVersion(); }
    std::string GetDeviceRegion() const { return device_->GetDeviceRegion(); }
    std::string GetDeviceLanguage() const { return device_->GetDeviceLanguage(); }
    std::string GetDeviceIdentifier() const { return device_->GetDeviceIdentifier(); }
    std::string GetAdvertiserID() const { return device_->GetAdvertiserID(); }
    std::string GetVendorID() const { return device_->GetVendorID(); }
    std::string GetAndroidID() const { return device_->GetAndroidID(); }
    std::string GetAdjustAttribution() const { return device_->GetAdjustAttribution(); }
    std::uint64_t GetUpTime() const { return device_->GetUpTime(); }
    int GetNetworkType() const { return device_->GetNetworkType(); }

    // 40 characters, see Device.
    std::string GetDataHash(std::string_view bytes) const { return device_->GetDataHash(bytes); }
    // Signs a request, or checks an answer, with the settings' secret key.
    std::string GetHashWithSecret(std::string_view bytes) const;
    std::string GetFileHash(const std::string& path) const { return device_->GetFileHash(path); }
    // Answers on another thread.
    void GetFileHashAsync(const std::string& path, std::function<void(const std::string&)> callback) const;
    std::string GetPathToRootFolder() const { return device_->GetPathToRootFolder(); }
    std::uint64_t GetFreeSpaceOnDevice() const { return device_->GetFreeSpaceOnDevice(); }
    bool MakeDir(const std::string& path) const { return device_->MakeDir(path); }
    static std::FILE* OpenFile(const std::string& path, const char* mode) { return std::fopen(path.c_str(), mode); }
    static int RemoveFile(const std::string& path) { return std::remove(path.c_str()); }
    static void Print(const std::string& text);

    // Both start a download into the root folder and return its number.
    std::int32_t DownloadFile(DownloadListenerI* listener, const std::string& url, const std::string& localPath,
                              std::uint32_t size);
    std::int32_t DownloadFileCurl(DownloadListenerI* listener, const std::string& url, const std::string& localPath,
                                  std::uint32_t size);

    // A document from a content network, from the cache while it is fresh. The error is null on success.
    using CDNCallback = std::function<void(const char* error, const Json& data)>;
    void GetCDNData(const std::string& cdn, const Json& parameters, CDNCallback callback);
    void GetCDNData(const std::string& cdn, const Json& parameters, bool forceFresh, CDNCallback callback);

    // Sets the helper's connection state: from what the device says, or from the pinger if the settings ask for it.
    void UpdateNetworkStatus(bool askPlatform);
    void CheckInternetConnection(std::function<void(bool)> callback) const;

    bool ExecuteBackgroundTask(BackgroundTask* task);
    bool CloseBackgroundTask(BackgroundTask* task);

    void ScheduleLocalNotification(const LocalNotificationRequest& request, std::uint64_t time) const;
    void ScheduleLocalNotification(const std::string& title, const std::string& body, const std::string& action,
                                   std::uint64_t time, const std::string& data) const {
        device_->ScheduleLocalNotification(title, body, action, time, data);
    }
    void DismissAllLocalNotifications() const { device_->DismissAllLocalNotifications(); }
    void CheckPushNotificationActions() const { device_->CheckPushNotificationActions(); }

    void PostRequest(Request* request) override;
    void CancelRequest(Request* request) override {}
    bool IsReady() const override { return true; }

    void CleanFinishedThreads() { threads_.CleanFinishedThreads(); }
    // Ends transfers and returns when no worker runs any more. Parts of downloads stay for another time.
    void KillUnfinishedThreads();

    Json GetDiagnosticsData() const;

    // For calls that the device makes on its own account and on its own threads: nothing happens
    // where there is no SDK (any more), and the SDK stays while the call runs.
    static void WithCurrent(const std::function<void(Utils&)>& call);
    // The device has new data about where the player came from.
    void OnAdjustDataReceived();

private:
    // Keeps calls from the device and the end of the SDK apart.
    struct Gate {
        std::shared_mutex lock;
        Utils* utils = nullptr; // null from the end on
    };
    static std::shared_ptr<Gate> currentGate_;

    template <class... Arguments>
    std::function<void(Arguments...)> Guarded(std::function<void(Arguments...)> callback) const {
        return [gate = gate_, callback = std::move(callback)](Arguments... arguments) {
            const std::shared_lock calling(gate->lock);
            if (gate->utils && callback) callback(arguments...);
        };
    }

    void Report(const std::shared_ptr<Request>& request, const PostResult& result);
    int Download(const std::string& url, const std::string& path, std::uint32_t size, std::int32_t download,
                 const std::string& player) const;

    // What is known about a content network's cached documents.
    Json& CDNIndex(const std::string& cdn);
    void CleanupCDN(const std::string& cdn, const std::string& replacedId);
    Json CachedCDNData(const std::string& cdn, const std::string& id);
    void HandleCDNResponse(const CDNCallback& callback, const std::string& headers, const std::string& body,
                           const std::string& cdn, const std::string& id);

    std::shared_ptr<Gate> gate_ = std::make_shared<Gate>();
    std::unique_ptr<Device> device_;
    std::unique_ptr<HttpClient> client_;
    std::unique_ptr<UtilsHelper> helper_;
    static inline std::atomic<std::int32_t> downloadCounter_ = 0; // an earlier SDK's downloads may still report
    std::map<std::string, Json> cdnIndex_;
    WorkerThreads threads_;
};

} // namespace VXN::Utils
