#pragma once

#include "corvel/value/BValue.h"

#include <atomic>
#include <functional>
#include <map>
#include <mutex>
#include <string>
#include <vector>

enum eSystemValue : int { SV_DEVICE_ID, SV_DEVICE_NAME, SV_OS_VERSION, SV_OS_NAME_VERSION, SV_PLATFORM, SV_DEVICE_BRAND };
enum eSystemDirectory { SD_DOCUMENTS, SD_CACHE };

// What the device offers beside the engine: folders of the app package, alerts, facts about itself. Java does the work.
class BSystem {
public:
    // Each is called on the thread that Java reports on.
    class BSystemListener {
    public:
        virtual void onSystemVideoFinished() {}
        virtual void onSystemVideoSkipped() {}
        virtual void onAlertWindowButtonClicked(int tag, int button) = 0;
        virtual void onAlertWindowDismissedWithButtonIndex(int tag, int button) {}
        virtual ~BSystemListener() = default;
    };
    static BSystem* getInstance();

    void addBSystemListener(BSystemListener* listener);
    // Once it returns, the listener isn't called any more.
    void delBSystemListener(BSystemListener* listener);

    // --- Folders. False stops the listing; the last answer is the result.
    using FolderCallback = std::function<bool(const std::string& name, bool isFolder)>;
    static bool enumerateFolder(const std::string& base, const std::string& folder, const FolderCallback& callback) { return enumerateFolderPlatform(base, folder, callback); }
    static void enumerateFolderBySearchPaths(const std::string& folder, const FolderCallback& callback);
    static bool enumerateFolderPlatform(const std::string& base, const std::string& folder, const FolderCallback& callback);
    static std::string getFileExtension(const std::string& path);

    // --- Alerts: "title", "message", "btn0" to "btn2" and "tag". One with a tag that is still open isn't shown.
    using AlertParams = std::map<std::string, std::string>;
    void showSystemAlertWindow(const AlertParams& params);
    bool isDidPresentedAlertWindowByTag(int tag) const;
    void deleteAlertWindows() {}

    // "skip_text", "pos_x" and "pos_y".
    void playVideo(const std::string& path, const std::map<std::string, BValue>& params);

    // --- The device
    std::string getSystemValue(eSystemValue value) const;
    void copyToClipboard(const BValue& value);
    BValue copyFromClipboard() const { return {}; }
    bool isPhoneDevice() const;
    float getDiagonalInInches();
    // In bytes.
    bool isEnoughSpace(int64_t size, eSystemDirectory directory) const;
    int getSafeInsetTop() const;
    int getSafeInsetBottom() const;
    int getSafeInsetLeft() const;
    int getSafeInsetRight() const;
    void openUrl(const std::string& url);
    bool systemRatingForceShow();
    void onBeforeLostFocus() {}
    void onAfterGainFocus() {}

    // For Java.
    void videoEnded();
    void alertAnswered(int tag, int button);

private:
    template <class Event> void tell(Event&& event);

    // Held while listeners are called, so that none goes meanwhile.
    mutable std::recursive_mutex lock_;
    std::vector<BSystemListener*> listeners_;
    std::vector<int> alerts_; // on the screen
    std::atomic<bool> reporting_ = false; // Java has been asked for something that it answers
    float inches_ = -1;
};

// The entries of a folder; those of folders end in "/".
std::vector<std::string> nativeEnumerate(const std::string& folder);
