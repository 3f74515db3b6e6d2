/*
 * Gives Utils a Device to own: Utils holds it through the base class and forwards its cache, file,
 * network and notification calls to the overrides here. The class declares no fields, so the
 * object itself remembers nothing between calls. Work that takes a callback may answer after the
 * call has returned, and for that reason Utils wraps those callbacks so that they do nothing once
 * it has shut down.
 */
#pragma once

#include "server-sdk/device/Device.h"

namespace VXN::Utils {

// The device as the app's Java class com.sablewright.vxn.Utils sees it.
class JavaDevice : public Device {
public:
    ~JavaDevice() override;

    void SaveCache(const std::string& key, const std::string& value) override;
    std::string LoadCache(const std::string& key) override;
    void RemoveCache(const std::string& key) override;

    std::string GetBundleIdentifier() override;
    std::string GetVersion() override;
    int GetBuild() override;
    std::string GetDeviceModel() override;
    std::string GetOSVersion() override;
    std::string GetDeviceRegion() override;
    std::string GetDeviceLanguage() override;
    std::string GetDeviceIdentifier() override;
    std::string GetAdvertiserID() override;
    std::string GetVendorID() override;
    std::string GetAndroidID() override;
    std::string GetAdjustAttribution() override;
    std::uint64_t GetUpTime() override;

    std::string GetDataHash(std::string_view bytes) override;
    std::string GetFileHash(const std::string& path) override;
    void GetFileHashAsync(const std::string& path, std::function<void(const std::string&)> callback) override;
    std::string GetPathToRootFolder() override;
    std::uint64_t GetFreeSpaceOnDevice() override;
    bool MakeDir(const std::string& path) override;
    // Utils::DownloadFile has already drawn the number in download and returns the same one to its
    // caller, so that reports to the listener can be matched with it.
    void DownloadFile(DownloadListenerI* listener, const std::string& url, const std::string& localPath,
                      const std::string& player, std::uint32_t size, std::int32_t download) override;

    bool IsConnectedToInternet() override;
    int GetNetworkType() override;
    void CheckInternetConnection(const std::vector<std::string>& pages, std::function<void(bool)> callback) override;

    void PostRunnable(std::uint32_t milliseconds, std::function<void()> task) override;
    void RemoveRunnable() override;

    // Here the request is the JSON text from LocalNotificationRequest::GetJSON, so a member
    // renamed there must be renamed for its reader too.
    void ScheduleLocalNotification(const std::string& request, std::uint64_t time) override;
    void ScheduleLocalNotification(const std::string& title, const std::string& body, const std::string& action,
                                   std::uint64_t time, const std::string& data) override;
    void DismissAllLocalNotifications() override;
    void CheckPushNotificationActions() override;
};

} // namespace VXN::Utils
