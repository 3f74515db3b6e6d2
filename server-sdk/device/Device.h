#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace VXN::Utils {

class DownloadListenerI;

// What the SDK needs of the device. In the game that is the app's Java class (JavaDevice);
// a program without Java, such as a test, brings its own. Callable from any thread.
class Device {
public:
    virtual ~Device() = default;

    // Texts that outlive the application; an empty one for a key that was never saved.
    virtual void SaveCache(const std::string& key, const std::string& value) = 0;
    virtual std::string LoadCache(const std::string& key) = 0;
    virtual void RemoveCache(const std::string& key) = 0;

    virtual std::string GetBundleIdentifier() = 0;
    virtual std::string GetVersion() = 0;
    virtual int GetBuild() = 0;
    virtual std::string GetDeviceModel() = 0;
    virtual std::string GetOSVersion() = 0;
    virtual std::string GetDeviceRegion() = 0;
    virtual std::string GetDeviceLanguage() = 0;
    virtual std::string GetDeviceIdentifier() = 0;
    virtual std::string GetAdvertiserID() = 0;
    virtual std::string GetVendorID() = 0;
    virtual std::string GetAndroidID() = 0;
    virtual std::string GetAdjustAttribution() = 0;
    // Milliseconds of a clock that nobody can set; 0 when there is none.
    virtual std::uint64_t GetUpTime() = 0;

    // Digests are 40 characters: SHA-1 in lower-case hexadecimal. A missing file has none.
    virtual std::string GetDataHash(std::string_view bytes) = 0;
    virtual std::string GetFileHash(const std::string& path) = 0;
    // The answer comes on another thread.
    virtual void GetFileHashAsync(const std::string& path, std::function<void(const std::string&)> callback) = 0;
    // Ends with "/"; paths of files above are relative to it.
    virtual std::string GetPathToRootFolder() = 0;
    virtual std::uint64_t GetFreeSpaceOnDevice() = 0;
    virtual bool MakeDir(const std::string& path) = 0;
    virtual void DownloadFile(DownloadListenerI* listener, const std::string& url, const std::string& localPath,
                              const std::string& player, std::uint32_t size, std::int32_t download) = 0;

    virtual bool IsConnectedToInternet() = 0;
    virtual int GetNetworkType() = 0;
    // Tries to reach one of the pages. A later call replaces an earlier one that has not been answered.
    virtual void CheckInternetConnection(const std::vector<std::string>& pages, std::function<void(bool)> callback) = 0;

    // Runs the task once after a while, on a thread of the platform and also while the game stands still.
    virtual void PostRunnable(std::uint32_t milliseconds, std::function<void()> task) = 0;
    virtual void RemoveRunnable() = 0;

    virtual void ScheduleLocalNotification(const std::string& request, std::uint64_t time) = 0;
    virtual void ScheduleLocalNotification(const std::string& title, const std::string& body, const std::string& action,
                                           std::uint64_t time, const std::string& data) = 0;
    virtual void DismissAllLocalNotifications() = 0;
    // Asks for what the player did with notifications while the game was closed.
    virtual void CheckPushNotificationActions() = 0;
};

} // namespace VXN::Utils
