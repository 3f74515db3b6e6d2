#pragma once

#include "server-sdk/device/Device.h"

#include <atomic>
#include <filesystem>
#include <list>
#include <map>
#include <memory>
#include <mutex>
#include <string>
#include <thread>

// A phone without Java. What it remembers outlives the SDK that runs on it, as on a real one.
struct Phone {
    Phone();
    ~Phone();

    std::string Load(const std::string& key);
    void Save(const std::string& key, const std::string& value);

    // The game is killed after so many more writes: nothing it does from then on is kept or believed.
    void KillAfter(int writes) { writesLeft = writes; }
    bool IsKilled() const { return writesLeft == 0; }

    std::mutex lock;
    std::atomic<int> writesLeft = -1; // below 0 without end
    std::map<std::string, std::string> cache;
    std::vector<std::string> everSaved;
    std::string folder; // with a "/" at the end
    std::atomic<bool> online = true;
    std::atomic<std::uint64_t> upTime = 100000; // moved on by the test
    std::atomic<std::uint64_t> freeSpace = 1 << 30;
    std::string attribution;
    std::string identifier = "device-1";
};

class TestDevice : public VXN::Utils::Device {
public:
    explicit TestDevice(Phone& phone);
    ~TestDevice() override;

    void SaveCache(const std::string& key, const std::string& value) override { phone_.Save(key, value); }
    std::string LoadCache(const std::string& key) override { return phone_.Load(key); }
    void RemoveCache(const std::string& key) override { phone_.Save(key, ""); }

    std::string GetBundleIdentifier() override { return "com.sablewright.tollmere"; }
    std::string GetVersion() override { return "1.2.3"; }
    int GetBuild() override { return 45; }
    std::string GetDeviceModel() override { return "Test phone"; }
    std::string GetOSVersion() override { return "13"; }
    std::string GetDeviceRegion() override { return "CZ"; }
    std::string GetDeviceLanguage() override { return "cs"; }
    std::string GetDeviceIdentifier() override { return phone_.identifier; }
    std::string GetAdvertiserID() override { return "0000-0000"; }
    std::string GetVendorID() override { return "vendor-1"; }
    std::string GetAndroidID() override { return "android-1"; }
    std::string GetAdjustAttribution() override { return phone_.attribution; }
    std::uint64_t GetUpTime() override { return phone_.upTime; }

    std::string GetDataHash(std::string_view bytes) override;
    std::string GetFileHash(const std::string& path) override;
    void GetFileHashAsync(const std::string& path, std::function<void(const std::string&)> callback) override;
    std::string GetPathToRootFolder() override { return phone_.folder; }
    std::uint64_t GetFreeSpaceOnDevice() override { return phone_.freeSpace; }
    bool MakeDir(const std::string& path) override { return std::filesystem::create_directories(path); }
    // On a thread of its own, going on where an earlier attempt ended.
    void DownloadFile(VXN::Utils::DownloadListenerI* listener, const std::string& url, const std::string& localPath,
                      const std::string& player, std::uint32_t size, std::int32_t download) override;

    bool IsConnectedToInternet() override { return phone_.online; }
    int GetNetworkType() override { return 1; }
    void CheckInternetConnection(const std::vector<std::string>&, std::function<void(bool)> callback) override {
        callback(phone_.online);
    }

    // Runs at once, on a thread of its own.
    void PostRunnable(std::uint32_t milliseconds, std::function<void()> task) override;
    void RemoveRunnable() override {}

    void ScheduleLocalNotification(const std::string&, std::uint64_t) override {}
    void ScheduleLocalNotification(const std::string&, const std::string&, const std::string&, std::uint64_t,
                                   const std::string&) override {}
    void DismissAllLocalNotifications() override {}
    void CheckPushNotificationActions() override {}

private:
    struct Download;

    Phone& phone_;
    std::thread runnable_;
    std::list<std::unique_ptr<Download>> downloads_;
};

std::string Sha1(std::string_view bytes);
